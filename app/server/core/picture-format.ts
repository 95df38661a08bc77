// The format of a clip's picture, read from the few bytes of its file that name it.
import { type FileHandle, open } from 'node:fs/promises';
import { remembered } from '../../common/again.ts';
import { uploadPath } from './upload.ts';

/** More than the index of a clip takes, and than what stands before the pictures of a WebM. */
const LARGEST_INDEX = 2 ** 23;
const WEBM_HEAD = 2 ** 12;
const WEBM_MARK = 0x1a45dfa3;

async function read(file: FileHandle, from: number, length: number): Promise<Buffer> {
  const { buffer, bytesRead } = await file.read(Buffer.alloc(length), 0, length, from);
  return buffer.subarray(0, bytesRead);
}

/** The index of an MP4 or MOV, which may stand behind all pictures. */
async function indexOf(file: FileHandle): Promise<Buffer> {
  for (let at = 0; ; ) {
    const head = await read(file, at, 16);
    if (head.length < 16) return head;
    const shortSize = head.readUInt32BE();
    const size = shortSize === 1 ? Number(head.readBigUInt64BE(8)) : shortSize;
    if (head.toString('latin1', 4, 8) === 'moov') return read(file, at + 8, Math.min(size, LARGEST_INDEX));
    if (size < 8 || !Number.isSafeInteger(at + size)) return Buffer.alloc(0);
    at += size;
  }
}

/** What the boxes of that name hold, along a path of names. */
function boxes(within: Buffer, name: string, ...path: string[]): Buffer[] {
  const found: Buffer[] = [];
  for (let at = 0; at + 8 <= within.length; ) {
    const size = within.readUInt32BE(at);
    if (size < 8) break;
    if (within.toString('latin1', at + 4, at + 8) === name) found.push(within.subarray(at + 8, at + size));
    at += size;
  }
  const [next, ...rest] = path;
  return next ? found.flatMap(box => boxes(box, next, ...rest)) : found;
}

function formatInIndex(index: Buffer): string {
  const isPicture = (track: Buffer) => boxes(track, 'hdlr')[0]?.toString('latin1', 8, 12) === 'vide';
  const picture = boxes(index, 'trak', 'mdia').find(isPicture);
  return (picture && boxes(picture, 'minf', 'stbl', 'stsd')[0]?.toString('latin1', 12, 16)) ?? '';
}

const readFormat = remembered(async (filename: string): Promise<string> => {
  const file = await open(uploadPath(filename));
  try {
    const head = await read(file, 0, WEBM_HEAD);
    if (head.length < 4 || head.readUInt32BE() !== WEBM_MARK) return formatInIndex(await indexOf(file));
    return /V_[\w/]+/.exec(head.toString('latin1'))?.[0] ?? '';
  } finally {
    await file.close();
  }
});

/** As the file itself names it: "avc1", "hvc1", "V_VP9". Empty when no picture is found in it. */
export const pictureFormat = (filename: string): Promise<string> => readFormat(filename).catch(() => '');
