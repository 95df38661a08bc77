/*
 * Binds the shared yes/no and text questions to one deck-wide `dialog` value and fixed button
 * styles, passing their promised answers on unchanged.
 */
import { askText, askYesNo } from '../../shared/lib/layers/question.ts';

const dialog = 'deck-dialog';

export const confirmDialog = (message: string, okText = 'Xoá'): Promise<boolean> =>
  askYesNo(message, { dialog, okText, ok: 'btn-danger' });

/** The text as typed; null when cancelled. */
export const promptDialog = (message: string, initial = ''): Promise<string | null> =>
  askText(message, initial, { dialog, okText: 'Lưu', ok: 'btn-save' });
