// The stills of clips in the browser's database, shared by every window of the app. A failure of any kind
// reads as "nothing stored".

/** The largest width of a still is part of the name: stills of another size are never reused. */
const DATABASE = 'vzl-thumbs-360';
const DATABASE_BEFORE = 'vzl-thumbs';
const FRAMES = 'frames';

let opening: Promise<IDBDatabase | null> | undefined;

function open(): Promise<IDBDatabase | null> {
  return new Promise(resolve => {
    try {
      // Not waited for: another open page can hold the old database for ever.
      indexedDB.deleteDatabase(DATABASE_BEFORE);
      const request = indexedDB.open(DATABASE, 1);
      request.onupgradeneeded = () => {
        if (!request.result.objectStoreNames.contains(FRAMES)) request.result.createObjectStore(FRAMES);
      };
      request.onsuccess = () => resolve(request.result);
      request.onerror = () => resolve(null);
      request.onblocked = () => resolve(null);
    } catch {
      resolve(null);
    }
  });
}

async function ask<Result>(
  mode: IDBTransactionMode,
  run: (frames: IDBObjectStore) => IDBRequest<Result>,
): Promise<Result | null> {
  opening ??= open();
  const database = await opening;
  if (!database) {
    opening = undefined;
    return null;
  }
  return new Promise(resolve => {
    try {
      const request = run(database.transaction(FRAMES, mode).objectStore(FRAMES));
      request.onsuccess = () => resolve(request.result ?? null);
      request.onerror = () => resolve(null);
    } catch {
      resolve(null);
    }
  });
}

export const readFrame = (key: string) => ask<Blob>('readonly', frames => frames.get(key));

export const writeFrame = (key: string, frame: Blob) => ask('readwrite', frames => frames.put(frame, key));

export const deleteFrame = (key: string) => ask('readwrite', frames => frames.delete(key));

/** Reads the key alone, not the picture. */
export const hasFrame = async (key: string) => (await ask('readonly', frames => frames.getKey(key))) !== null;

/** Every key in ascending order. */
export async function frameKeys(): Promise<string[]> {
  return ((await ask('readonly', frames => frames.getAllKeys())) ?? []).map(String);
}
