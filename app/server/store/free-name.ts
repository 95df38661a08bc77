/** The prefix with the smallest whole number that gives a name not taken yet; `taken` holds lower-cased names. */
export function smallestFreeName(prefix: string, taken: ReadonlySet<string>, from = 1): string {
  let number = from;
  while (taken.has(`${prefix}${number}`.toLowerCase())) number += 1;
  return `${prefix}${number}`;
}
