// What a recipe asks of the studio, which runs in Node: encoding, writing files, ffmpeg.
import { cutEdges, type Picture, pixelsOf } from './canvas.ts';
import { show } from './sheet.ts';

/** The pieces of a family by name. Each recipe draws and saves one or more files. */
export type Family = Record<string, () => Promise<unknown>>;

export type Bytes = Uint8Array<ArrayBuffer>;

export interface Encoding {
  /** A PNG of 256 colours is a third of the size. Glows and glass need full colour. */
  palette?: boolean;
  /** Of WebP and JPEG, up to 100. */
  quality?: number;
}

export async function ask(action: string, options: object = {}, body?: BodyInit): Promise<Response> {
  const query = new URLSearchParams({ options: JSON.stringify(options) });
  const response = await fetch(`/${action}?${query}`, { method: 'POST', body: body ?? null });
  if (!response.ok) throw new Error(`${action}: ${await response.text()}`);
  return response;
}

const bytesOf = async (response: Response): Promise<Bytes> => new Uint8Array(await response.arrayBuffer());

/** `format` is png, webp or jpg. */
export async function encode(picture: Picture, format: string, encoding: Encoding = {}): Promise<Bytes> {
  const { data, width, height } = pixelsOf(picture);
  return bytesOf(await ask('encode', { format, width, height, ...encoding }, new Blob([data])));
}

/** Writes any file; `path` starts in `app/public`. */
export async function saveFile(path: string, content: Bytes | string): Promise<void> {
  await ask('save', { path }, new Blob([content]));
}

/** Writes a picture in the format that its name says, and puts it on the family's sheet. */
export async function save(path: string, picture: Picture, encoding: Encoding = {}): Promise<void> {
  await saveFile(path, await encode(picture, path.split('.').at(-1)!, encoding));
  show(path, picture);
  const edges = cutEdges(picture);
  if (edges.length > 0 && edges.length < 4) console.log(`           touches its edge: ${edges.join(', ')}`);
}

/** Runs ffmpeg with `input` on its standard input (`-i -`), and gives the file that it makes. */
export async function ffmpeg(args: readonly string[], input: Blob, extension: string): Promise<Bytes> {
  return bytesOf(await ask('ffmpeg', { args, extension }, input));
}
