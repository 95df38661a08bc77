/** The page globals that the rail uses where the page has them; some pages load only the icons. */
export const kit: Partial<Pick<typeof globalThis, 'thongBao' | 'hoiDialog'>> = globalThis;

/** Text that outlives the page. A browser that stores nothing must not stop the rail. */
export function docNho(key: string): string | null {
  try {
    return localStorage.getItem(key);
  } catch {
    return null;
  }
}

export function ghiNho(key: string, value: string): void {
  try {
    localStorage.setItem(key, value);
  } catch {
    // Then the notice may come once more.
  }
}
