// Small texts that outlive the page, in the browser. One that stores nothing must not stop a script.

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
    // Then the page starts as if for the first time.
  }
}
