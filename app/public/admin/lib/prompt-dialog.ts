import { askText } from '../../shared/lib/layers/question.ts';

/**
 * Asks for one line of text inside the page. Gives null when cancelled, and for an empty field as well unless
 * `choPhepRong` makes that an answer.
 */
export async function promptDialog(
  message: string,
  initial = '',
  okText = 'Thêm',
  choPhepRong = false,
): Promise<string | null> {
  const typed = await askText(message, initial, { dialog: 'w-[320px]', okText, ok: 'btn-primary' });
  if (typed === null) return null;
  return typed.trim() || (choPhepRong ? '' : null);
}
