import { randomUUID } from 'node:crypto';
import { extname } from 'node:path';

export const ALLOWED_VIDEO_EXTENSIONS: ReadonlySet<string> = new Set([
  '.mp4',
  '.webm',
  '.mov',
  '.m4v',
  '.mkv',
  '.ogv',
]);

export const ALLOWED_AUDIO_EXTENSIONS: ReadonlySet<string> = new Set([
  '.mp3',
  '.wav',
  '.ogg',
  '.m4a',
  '.aac',
  '.flac',
  '.opus',
]);

const KINDS = {
  video: { allowed: ALLOWED_VIDEO_EXTENSIONS, fallback: '.mp4' },
  audio: { allowed: ALLOWED_AUDIO_EXTENSIONS, fallback: '.mp3' },
};

/** Upload parsers hand over UTF-8 names read as Latin-1; a name that is correct already stays as it is. */
export function normalizeFilename(name: string): string {
  const bytes = Buffer.from(name, 'latin1');
  if (bytes.toString('latin1') !== name) return name;
  try {
    return new TextDecoder('utf-8', { fatal: true, ignoreBOM: true }).decode(bytes);
  } catch {
    return name;
  }
}

/** A fresh name in the uploads folder; only the extension comes from the user. */
export function storageName(originalName: string, kind: keyof typeof KINDS = 'video'): string {
  const { allowed, fallback } = KINDS[kind];
  const extension = extname(originalName).toLowerCase();
  return randomUUID() + (allowed.has(extension) ? extension : fallback);
}
