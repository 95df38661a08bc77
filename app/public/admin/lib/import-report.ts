// What the user reads before and after a set-up is taken in, from a file or from a backup.
import type { ImportPreview, ImportResult, UsableCount } from '../../../types/settings-file.ts';

/**
 * Builds both texts as arrays of lines joined by newlines, where an optional line is a spread
 * array that may be empty. The question runs from the counts to the missing videos to the warning
 * about what gets replaced, while the report restates the counts of the result. Nothing is asked
 * or saved here; callers get plain strings.
 */
const MAX_NAMED = 8;

/**
 * Only null means that the part is absent: an empty part is still an object and reads "0/0 dùng
 * được".
 */
const usable = (part: UsableCount | null): string =>
  part ? `${part.dungDuoc}/${part.tong} dùng được` : 'giữ nguyên (bản này không có phần đó)';

/**
 * Padding lines up the colons; a label longer than `labelWidth` would push its own colon out of
 * line.
 */
const listed = (labelWidth: number, entries: Record<string, string | number>): string[] =>
  Object.entries(entries).map(([label, value]) => `  ${label.padEnd(labelWidth)}: ${value}`);

/**
 * Ten names give eight lines and "...và 2 video nữa"; exactly eight give no such extra line.
 */
function missing(names: readonly string[]): string[] {
  if (names.length === 0) return [];
  const more = names.length > MAX_NAMED ? [`  ...và ${names.length - MAX_NAMED} video nữa`] : [];
  return [
    '',
    `THIẾU ${names.length} video trên máy này:`,
    ...names.slice(0, MAX_NAMED).map(name => `  - ${name}`),
    ...more,
    '',
    'Chép các video đó vào rồi làm lại thì chúng sẽ tự nối vào đúng chỗ.',
  ];
}

/** A part that the file lacks stays as it is; one that it carries empty is cleared. */
export function importQuestion(preview: ImportPreview, title: string): string {
  const { overlayChannels, triggerRules, deckSlots, coLikeboard, videoThieu } = preview;
  const replaced = [...(triggerRules ? ['luật kích hoạt'] : []), ...(deckSlots ? ['ô Tapdesk'] : [])];
  return [
    title,
    '',
    ...listed(14, {
      Overlay: overlayChannels,
      'Luật kích hoạt': usable(triggerRules),
      'Ô Tapdesk': usable(deckSlots),
    }),
    ...(coLikeboard ? ['  Có kèm cấu hình bảng thả tim'] : []),
    ...missing(videoThieu),
    ...(replaced.length > 0 ? ['', `LƯU Ý: toàn bộ ${replaced.join(' và ')} đang có sẽ bị thay thế.`] : []),
  ].join('\n');
}

export function importReport({ kenh, luat, o, boQua }: ImportResult): string {
  return [
    'Đã nhập xong.',
    '',
    ...listed(16, { 'Overlay tạo mới': kenh, 'Luật kích hoạt': luat, 'Ô Tapdesk': o }),
    ...(boQua ? [`  Bỏ qua vì thiếu video: ${boQua}`] : []),
  ].join('\n');
}
