// Patch packages as the publisher would make them, with a pair of keys of the tests' own.
import { generateKeyPairSync, sign } from 'node:crypto';
import { existsSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { bamGoc, type PatchFile, sha256 } from '../../app/desktop/patches/goi-va.ts';

const { publicKey, privateKey } = generateKeyPairSync('ed25519');

export const PUBLIC_KEY = String(publicKey.export({ type: 'spki', format: 'pem' })).trim();

/** An entry that fits the build in the folder. */
export function patchFile(appDir: string, duong: string, content: string): PatchFile {
  const base = join(appDir, duong);
  const goc = existsSync(base) ? bamGoc(readFileSync(base)) : null;
  return { duong, noiDung: Buffer.from(content).toString('base64'), sha256: sha256(content), goc };
}

export function signed(fields: object, key = privateKey): string {
  const bytes = Buffer.from(JSON.stringify({ dinhDang: 1, soVa: 1, tep: [], ...fields }));
  return JSON.stringify({ goi: bytes.toString('base64'), chuKy: sign(null, bytes, key).toString('base64') });
}
