import { createHash } from 'node:crypto';
import { createReadStream } from 'node:fs';
import { stat } from 'node:fs/promises';
import { join } from 'node:path';
import { pipeline } from 'node:stream/promises';
import type { LibraryVideo } from '../../types/rows.ts';
import { UPLOADS_DIR } from '../core/paths.ts';
import { videos } from './videos.ts';

/** Digests of library files by name, size and time of change: a replaced file gets a new key. */
const digests = new Map<string, string>();

/** Read as a stream: clips are large, and live events go on meanwhile. */
async function digestOf(path: string): Promise<string> {
  const hash = createHash('sha256');
  await pipeline(createReadStream(path), hash);
  return hash.digest('hex');
}

const statOrNull = (path: string) => stat(path).catch(() => null);

async function libraryDigest(filename: string): Promise<string | null> {
  const path = join(UPLOADS_DIR, filename);
  const file = await statOrNull(path);
  if (!file) return null;
  const key = `${filename}|${file.size}|${file.mtimeMs}`;
  const digest = digests.get(key) ?? (await digestOf(path).catch(() => null));
  if (digest) digests.set(key, digest);
  return digest;
}

async function videosOfSize(size: number, exceptFile: string | null): Promise<LibraryVideo[]> {
  const others = videos.list().filter(({ filename }) => filename !== exceptFile);
  const files = await Promise.all(others.map(({ filename }) => statOrNull(join(UPLOADS_DIR, filename))));
  return others.filter((_video, i) => files[i]?.size === size);
}

/** The clip, of whichever store, whose file has exactly the bytes of this one; `boQua` is its own stored name. */
export async function timVideoTrung(
  path: string,
  { boQua = null }: { boQua?: string | null } = {},
): Promise<LibraryVideo | null> {
  const file = await statOrNull(path);
  const candidates = file ? await videosOfSize(file.size, boQua) : [];
  if (candidates.length === 0) return null;
  const digest = await digestOf(path);
  for (const video of candidates) {
    if ((await libraryDigest(video.filename)) === digest) return video;
  }
  return null;
}
