// Small texts that outlive the page, in the browser. One that stores nothing must not stop a script.

type Memory = 'localStorage' | 'sessionStorage';

export function recall(key: string, memory: Memory = 'localStorage'): string | null {
  try {
    return globalThis[memory].getItem(key);
  } catch {
    return null;
  }
}

export function forget(key: string, memory: Memory = 'localStorage'): void {
  try {
    globalThis[memory].removeItem(key);
  } catch {
    // Then nothing was stored either.
  }
}

export function remember(key: string, value: string, memory: Memory = 'localStorage'): void {
  try {
    globalThis[memory].setItem(key, value);
  } catch {
    // Then the page starts as if for the first time.
  }
}
