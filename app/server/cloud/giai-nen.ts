// Reads the zip files that store packs come in, one entry at a time, and never holds up the event loop for long.
import { type FileHandle, open } from 'node:fs/promises';
import { setImmediate as nextTurn } from 'node:timers/promises';
import { promisify } from 'node:util';
import { constants, crc32, inflateRaw } from 'node:zlib';
import { cloudError } from './cloud-error.ts';

/**
 * Counts all entries of the directory, including folders and hidden files that `cacTep` leaves out
 * later.
 */
const TOI_DA_MUC = 500;
/**
 * 1 GiB, for the packed and the unpacked size of an entry alike.
 */
const TOI_DA_MOT_MUC = 2 ** 30;

/**
 * The end record closes a zip and may be followed by a comment, whose 16-bit length allows at most
 * 0xffff bytes.
 */
const END = { signature: Buffer.from('PK\x05\x06'), bytes: 22, longestComment: 0xffff };
const CENTRAL = { signature: 0x02014b50, bytes: 46 };
const LOCAL = { signature: 0x04034b50, bytes: 30 };
const FLAG = { encrypted: 0x1, utf8: 0x800 };
const METHOD = { stored: 0, deflated: 8 };
const CRC_SLICE_BYTES = 2 ** 20;

const CUT_OFF = 'Gói zip bị cụt.';
const BROKEN_DIRECTORY = 'Mục lục gói zip hỏng.';

interface Entry {
  name: string;
  isEncrypted: boolean;
  method: number;
  crc: number;
  packedSize: number;
  size: number;
  offset: number;
}

export interface PackedFile {
  /** Without folders, so that no entry can name a place of its own. */
  ten: string;
  co: number;
  /**
   * Opens the zip anew, so the file must stay in place until the last entry has been read.
   */
  docRa(): Promise<Buffer>;
}

const loi = (message: string) => cloudError(message, { giaiNen: true });

async function withFile<Result>(path: string, read: (file: FileHandle, size: number) => Promise<Result>) {
  const file = await open(path);
  try {
    // Awaited here, so that the file is not closed while `read` still works on it.
    return await read(file, (await file.stat()).size);
  } finally {
    await file.close();
  }
}

async function docDu(file: FileHandle, position: number, length: number): Promise<Buffer> {
  // The memory is not cleared first, which is harmless as the buffer is returned only when the
  // loop has filled it. A read may give fewer bytes than asked, hence the loop; 0 bytes mean the
  // end of the file.
  const bytes = Buffer.allocUnsafe(length);
  for (let filled = 0; filled < length; ) {
    const { bytesRead } = await file.read(bytes, filled, length - filled, position + filled);
    if (bytesRead === 0) throw loi(CUT_OFF);
    filled += bytesRead;
  }
  return bytes;
}

function giaiTen(bytes: Buffer, flags: number): string {
  const name = bytes.toString('utf8');
  // Without the UTF-8 flag, a name still counts as UTF-8 if it decodes without a replacement
  // character. Otherwise each byte becomes one character: "caf" and the byte E9 give "café".
  return flags & FLAG.utf8 || !name.includes('\uFFFD') ? name : bytes.toString('latin1');
}

function readEntries(directory: Buffer, count: number): Entry[] {
  let rest = directory;
  return Array.from({ length: count }, () => {
    const header = rest;
    if (header.length < CENTRAL.bytes || header.readUInt32LE(0) !== CENTRAL.signature)
      throw loi(BROKEN_DIRECTORY);
    const flags = header.readUInt16LE(8);
    const nameEnd = CENTRAL.bytes + header.readUInt16LE(28);
    // The next header follows the name, extra field and comment of this one: with lengths 8, 0 and
    // 4 it starts at 46 + 8 + 0 + 4 = 58. Lengths that point past the end leave a short rest,
    // which the next round rejects.
    rest = header.subarray(nameEnd + header.readUInt16LE(30) + header.readUInt16LE(32));
    return {
      name: giaiTen(header.subarray(CENTRAL.bytes, nameEnd), flags),
      isEncrypted: Boolean(flags & FLAG.encrypted),
      method: header.readUInt16LE(10),
      crc: header.readUInt32LE(16),
      packedSize: header.readUInt32LE(20),
      size: header.readUInt32LE(24),
      offset: header.readUInt32LE(42),
    };
  });
}

async function docMucLuc(file: FileHandle, fileSize: number): Promise<Entry[]> {
  const tailSize = Math.min(fileSize, END.bytes + END.longestComment);
  const tail = await docDu(file, fileSize - tailSize, tailSize);
  // Searched from the back, starting where a whole record of 22 bytes still fits. A file shorter
  // than that cannot be a zip.
  const at = tailSize < END.bytes ? -1 : tail.lastIndexOf(END.signature, tailSize - END.bytes);
  if (at < 0) throw loi('File tải về không phải gói zip.');
  const count = tail.readUInt16LE(at + 10);
  const size = tail.readUInt32LE(at + 12);
  const offset = tail.readUInt32LE(at + 16);
  // These highest values mean that the real ones stand in a ZIP64 record, which is not read here.
  if (count === 0xffff || size === 0xffffffff || offset === 0xffffffff) {
    throw loi('Gói zip quá lớn (ZIP64), bản app này chưa đọc được.');
  }
  if (count > TOI_DA_MUC) throw loi('Gói zip có quá nhiều file.');
  // Checked before the directory is read, so a false size cannot ask for a buffer larger than the
  // file.
  if (offset + size > fileSize) throw loi(BROKEN_DIRECTORY);
  return readEntries(await docDu(file, offset, size), count);
}

async function unpack({ name, method, size }: Entry, packed: Buffer): Promise<Buffer> {
  if (method === METHOD.stored) return packed;
  if (method !== METHOD.deflated) throw loi(`“${name}” nén theo kiểu app chưa đọc được.`);
  // One chunk for all of it: many would be joined on the event loop.
  const options = { maxOutputLength: Math.max(size, 1), chunkSize: size + constants.Z_MIN_CHUNK };
  // Output beyond the declared size fails here as well, since `maxOutputLength` stops it. That
  // limit is at least 1 because zlib accepts no 0, which an empty entry would give.
  return promisify(inflateRaw)(packed, options).catch(() => {
    throw loi(`“${name}” trong gói bị hỏng.`);
  });
}

async function checksumOf(content: Buffer): Promise<number> {
  let crc = 0;
  for (let at = 0; at < content.length; at += CRC_SLICE_BYTES) {
    // Each slice continues from the checksum so far, so the result equals that of one pass; the
    // pause after each 1 MiB lets other work run.
    crc = crc32(content.subarray(at, at + CRC_SLICE_BYTES), crc);
    await nextTurn();
  }
  return crc;
}

async function docMuc(file: FileHandle, fileSize: number, entry: Entry): Promise<Buffer> {
  const { name, size, packedSize, offset } = entry;
  if (entry.isEncrypted) throw loi(`“${name}” trong gói bị đặt mật khẩu.`);
  // Judged by the sizes in the directory, before any buffer is made for them.
  if (Math.max(size, packedSize) > TOI_DA_MOT_MUC) throw loi(`“${name}” trong gói quá lớn.`);
  const header = await docDu(file, offset, LOCAL.bytes);
  if (header.readUInt32LE(0) !== LOCAL.signature) throw loi('Gói zip hỏng.');
  // The local lengths of name and extra field may differ from those in the directory.
  const start = offset + LOCAL.bytes + header.readUInt16LE(26) + header.readUInt16LE(28);
  if (start + packedSize > fileSize) throw loi(CUT_OFF);
  const content = await unpack(entry, await docDu(file, start, packedSize));
  // The length is compared first, so a wrong one costs no checksum. Stored entries, which `unpack`
  // returns untouched, get their size check here.
  if (content.length !== size || (await checksumOf(content)) !== entry.crc) {
    throw loi(`“${name}” trong gói bị hỏng (sai mã kiểm tra).`);
  }
  return content;
}

/** The files of a pack without folders and hidden files. An entry is read, and checked, only when asked for. */
export async function cacTep(path: string): Promise<PackedFile[]> {
  return (await withFile(path, docMucLuc)).flatMap(entry => {
    // Both kinds of slash separate folders: "a/b\clip.mp4" gives "clip.mp4". A folder entry such
    // as "a/" ends in an empty name and is dropped below. Files of different folders may end up
    // with the same name.
    const components = entry.name.split(/[/\\]/);
    const ten = components.at(-1);
    if (!ten || ten.startsWith('.') || components.includes('__MACOSX')) return [];
    return { ten, co: entry.size, docRa: () => withFile(path, (file, size) => docMuc(file, size, entry)) };
  });
}
