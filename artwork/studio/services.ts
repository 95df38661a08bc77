// What recipes cannot do in a browser. The other end is kit/studio.ts.
import { spawnSync } from 'node:child_process';
import { mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { dirname, join, resolve, sep } from 'node:path';
import sharp from 'sharp';

export const ARTWORK = resolve(import.meta.dirname, '..');
export const PUBLIC = resolve(ARTWORK, '../app/public');
export const SHEETS = resolve(ARTWORK, '../build/artwork');

interface EncodeOptions {
  format: string;
  width: number;
  height: number;
  palette?: boolean;
  quality?: number;
}

interface IconSet {
  width?: number;
  height?: number;
  icons: Record<string, { body: string; width?: number; height?: number }>;
}

function encode({ format, width, height, palette = false, quality = 88 }: EncodeOptions, pixels: Buffer) {
  // Raw pixels carry no size of their own: the buffer must hold width × height × 4 bytes, in RGBA
  // order.
  const image = sharp(pixels, { raw: { width, height, channels: 4 } });
  if (format === 'webp') return image.webp({ quality, smartSubsample: true }).toBuffer();
  if (format === 'jpg') return image.jpeg({ quality, chromaSubsampling: '4:4:4' }).toBuffer();
  if (format !== 'png') throw new Error(`Unknown format "${format}"`);
  // A palette PNG is reduced to at most 256 colours; the other way is lossless. The quality option
  // has no effect on either.
  return image
    .png(palette ? { palette, effort: 5 } : { compressionLevel: 9, adaptiveFiltering: true })
    .toBuffer();
}

function writeUnder(folder: string, path: string, content: Buffer): void {
  const file = join(folder, path);
  // The check follows join, which has resolved any "..". The separator matters: without it a
  // sibling such as app/public-old would pass as lying in app/public.
  if (!file.startsWith(folder + sep)) throw new Error(`${path} lies outside ${folder}`);
  mkdirSync(dirname(file), { recursive: true });
  writeFileSync(file, content);
}

function save({ path }: { path: string }, content: Buffer): void {
  writeUnder(PUBLIC, path, content);
  console.log(`${String(Math.ceil(content.length / 1024)).padStart(6)} KB  ${path}`);
}

function ffmpeg({ args, extension }: { args: string[]; extension: string }, input: Buffer): Buffer {
  const folder = mkdtempSync(join(tmpdir(), 'artwork-'));
  const output = join(folder, `output.${extension}`);
  try {
    // The output path comes last, and ffmpeg chooses the container by its extension.
    const { status, stderr, error } = spawnSync('ffmpeg', ['-v', 'error', ...args, output], { input });
    // If ffmpeg cannot be started, status and stderr are null, and the message comes from error
    // instead.
    if (status !== 0) throw new Error(String(stderr ?? error));
    return readFileSync(output);
  } finally {
    // The result is already in memory by now; the folder goes on failure too.
    rmSync(folder, { recursive: true });
  }
}

/**
 * The studio server makes a POST route of each key, with the options from the query and the
 * request body as second argument. A new entry here is thus reachable from the page at once.
 */
export const SERVICES = {
  encode,
  save,
  ffmpeg,
  sheet: ({ path }: { path: string }, content: Buffer) => writeUnder(SHEETS, path, content),
};

let emojis: IconSet | undefined;

export function emojiSvg(name: string): string {
  const file = join(ARTWORK, 'node_modules/@iconify-json/fluent-emoji/icons.json');
  // The large icon file is parsed on the first request only and kept for the life of the process.
  emojis ??= JSON.parse(readFileSync(file, 'utf8')) as IconSet;
  const icon = emojis.icons[name];
  if (!icon) throw new Error(`No emoji "${name}"`);
  // An icon without a size of its own takes that of the set.
  const viewBox = `0 0 ${icon.width ?? emojis.width} ${icon.height ?? emojis.height}`;
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="${viewBox}">${icon.body}</svg>`;
}
