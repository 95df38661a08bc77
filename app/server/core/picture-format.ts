// The format of a clip's picture, read from the few bytes of its file that name it.
import { open, stat } from 'node:fs/promises';
import { remembered } from '../../common/again.ts';
import { uploadPath } from './upload.ts';

const WEBM_MARK = 0x1a45dfa3;
/** Some programs leave room before the tracks of a WebM. */
const WEBM_HEAD = 2 ** 16;
/** More than the index of an MP4 or MOV takes, which may stand behind all pictures, and than the parts before it. */
const LARGEST_INDEX = 2 ** 23;
const MOST_PARTS = 64;

/** Behind the mark and the length of the name. */
function formatInWebm(head: Buffer): string {
  const [, length = '', name = ''] = /\x86([\x81-\x9f])(V_[\w/]+)/.exec(head.toString('latin1')) ?? [];
  return name.slice(0, length.charCodeAt(0) - 0x80);
}

/** The optional group keeps a search in vain from starting anew at each track. */
const formatInIndex = (index: Buffer): string =>
  /hdlr.{8}vide(?:.*?stsd.{12}(.{4}))?/s.exec(index.toString('latin1'))?.[1] ?? '';

/** Fails for a file that ends before its index. A file that has changed since is read anew. */
const readFormat = remembered(async (_version: string, path: string): Promise<string> => {
  const file = await open(path);
  const read = async (from: number, length: number) => {
    const { buffer, bytesRead } = await file.read(Buffer.alloc(length), 0, length, from);
    return buffer.subarray(0, bytesRead);
  };
  try {
    for (let at = 0, parts = 0; parts < MOST_PARTS; parts++) {
      const head = await read(at, 16);
      const shortSize = head.readUInt32BE();
      if (at === 0 && shortSize === WEBM_MARK) return formatInWebm(await read(0, WEBM_HEAD));
      const size = shortSize === 1 ? Number(head.readBigUInt64BE(8)) : shortSize;
      if (head.toString('latin1', 4, 8) === 'moov')
        return formatInIndex(await read(at, Math.min(size, LARGEST_INDEX)));
      at += size;
    }
    return '';
  } finally {
    await file.close();
  }
});

/** As the file itself names it: "avc1", "hvc1", "V_VP9". Empty when no picture is found in it. */
export function pictureFormat(filename: string): Promise<string> {
  const path = uploadPath(filename);
  const format = stat(path).then(({ size, mtimeMs }) => readFormat(`${path} ${size} ${mtimeMs}`, path));
  return format.catch(() => '');
}
