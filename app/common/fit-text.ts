const characters = new Intl.Segmenter('vi');

export interface TextRoom {
  width: number;
  /** Font sizes. */
  largest: number;
  smallest: number;
}

/** Shrinks a text, then shortens it by whole characters and "…" until it fits. Two characters are never cut. */
export function vietVua(
  text: string,
  { width, largest, smallest }: TextRoom,
  widthOf: (text: string, size: number) => number,
): { text: string; size: number } {
  const size = largest * Math.min(1, width / widthOf(text, largest));
  if (size >= smallest) return { text, size };
  const parts = Array.from(characters.segment(text), ({ segment }) => segment);
  if (parts.length <= 2) return { text, size: smallest };
  const shortened = (count: number) => `${parts.slice(0, count).join('').trimEnd()}…`;
  // By halving, since some callers fit their texts on every frame.
  let [fits, tooLong] = [1, parts.length];
  while (tooLong - fits > 1) {
    const count = Math.floor((fits + tooLong) / 2);
    if (widthOf(shortened(count), smallest) > width) tooLong = count;
    else fits = count;
  }
  return { text: shortened(fits), size: smallest };
}
