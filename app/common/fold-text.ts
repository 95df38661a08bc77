/** Whether a name holds what was typed. Marks count; a Mac writes them as letters of their own, a keyboard does not. */
export function holdsText(name: string, typed: string): boolean {
  const letters = (text: string) => text.normalize('NFC').toLowerCase();
  return letters(name).includes(letters(typed).trim());
}

/** Names compare without marks and letter case: "Hoa Hồng" becomes "hoa hong", "Đèn" becomes "den". */
export function boDau(text: unknown): string {
  return String(text ?? '')
    .normalize('NFD')
    .replace(/[\u0300-\u036f]/g, '')
    .replace(/[đĐ]/g, 'd')
    .toLowerCase();
}
