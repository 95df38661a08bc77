// What the designer accepts.

export const SLUG_RE = /^[a-z0-9_][a-z0-9_.-]{0,46}[a-z0-9_]$/;
/** The address that the cloud gives a new page. */
export const RANDOM_SLUG = /^vzl-[a-z0-9]{6,}$/;

export const normalizeSlug = (text: unknown): string =>
  String(text ?? '')
    .trim()
    .replace(/^@+/, '')
    .toLowerCase();

export const wordsIn = (text: string): string[] => [
  ...new Set(
    text
      .split(/[\n,]/)
      .map(word => word.trim())
      .filter(Boolean),
  ),
];

/**
 * Returns the slug unchanged, so callers must normalize first: capitals are refused here, not
 * lowered.
 */
export function checkSlug(slug: string): string {
  if (SLUG_RE.test(slug)) return slug;
  throw new Error(
    'ID TikTok chỉ gồm chữ thường không dấu, số, dấu chấm, gạch dưới hoặc gạch ngang (2–48 ký tự).',
  );
}

export function checkBlockedWords(text: string): string[] {
  const words = wordsIn(text);
  // Spreading a word counts code points, so an emoji stored as a surrogate pair counts once where
  // length would say two.
  if (words.length <= 100 && words.every(word => [...word].length <= 40)) return words;
  throw new Error('Từ cấm: tối đa 100 từ, mỗi từ tối đa 40 ký tự.');
}

const LARGEST_PICTURE_BYTES = 10 * 1024 * 1024;

export function checkPicture({ type, size }: Blob): void {
  if (!/^image\/(png|jpeg|webp)$/.test(type) || size > LARGEST_PICTURE_BYTES)
    throw new Error('Chọn ảnh PNG, JPG hoặc WebP dưới 10 MB.');
}
