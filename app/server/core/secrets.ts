// Secrets that must stay readable for the server (a password it has to present elsewhere) lie sealed in the database.
import { createCipheriv, createDecipheriv, createHash, randomBytes } from 'node:crypto';
import { config } from './config.ts';
import { type SecureStore, taiElectron } from './desktop-shell.ts';

const IV_BYTES = 12;
const TAG_BYTES = 16;

/** Changing this label makes every secret unreadable that was sealed before. */
const KEY_LABEL = 'velmora-sealing-v1';

const fallbackKey = () =>
  createHash('sha256')
    .update(KEY_LABEL + config.SESSION_SECRET)
    .digest();

/** The operating system's own store for this user, or null when the server runs without the desktop shell. */
function khoBiMat(): SecureStore | null {
  const store = taiElectron()?.safeStorage;
  return store?.isEncryptionAvailable() ? store : null;
}

function sealWithKey(text: string): Buffer {
  const iv = randomBytes(IV_BYTES);
  const cipher = createCipheriv('aes-256-gcm', fallbackKey(), iv);
  const sealed = Buffer.concat([cipher.update(text, 'utf8'), cipher.final()]);
  return Buffer.concat([iv, cipher.getAuthTag(), sealed]);
}

function openWithKey(bytes: Buffer): string {
  const tagEnd = IV_BYTES + TAG_BYTES;
  const options = { authTagLength: TAG_BYTES };
  const decipher = createDecipheriv('aes-256-gcm', fallbackKey(), bytes.subarray(0, IV_BYTES), options);
  decipher.setAuthTag(bytes.subarray(IV_BYTES, tagEnd));
  return Buffer.concat([decipher.update(bytes.subarray(tagEnd)), decipher.final()]).toString('utf8');
}

export function niemPhong(text: string): string {
  const store = khoBiMat();
  return store
    ? `dpapi:${store.encryptString(text).toString('base64')}`
    : `aes:${sealWithKey(text).toString('base64')}`;
}

/** "unavailable" may open another day, in the desktop shell or a later release; "damaged" never will. */
export type Unsealed = { state: 'opened'; text: string } | { state: 'unavailable' | 'damaged'; text: null };

const SEALED = /^(dpapi|aes):(.*)$/s;

/** Clears nothing: the caller decides what becomes of a value that cannot be read. */
export function moNiemPhong(stored: string): Unsealed {
  const [, kind, sealed = ''] = SEALED.exec(stored) ?? [];
  const bytes = Buffer.from(sealed, 'base64');
  try {
    if (kind === 'aes') return { state: 'opened', text: openWithKey(bytes) };
    const store = kind === 'dpapi' && khoBiMat();
    return store
      ? { state: 'opened', text: store.decryptString(bytes) }
      : { state: 'unavailable', text: null };
  } catch {
    return { state: 'damaged', text: null };
  }
}

/** For secrets that earlier releases stored as plain text. Null for a sealed one that cannot be opened here. */
export const readSealedOrPlain = (stored: string): string | null =>
  SEALED.test(stored) ? moNiemPhong(stored).text : stored;
