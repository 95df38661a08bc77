/** Names compare without marks and letter case: "Hoa Hồng" becomes "hoa hong", "Đèn" becomes "den". */
export function boDau(text: unknown): string {
  return String(text ?? '')
    .normalize('NFD')
    .replace(/[\u0300-\u036f]/g, '')
    .replace(/[đĐ]/g, 'd')
    .toLowerCase();
}
