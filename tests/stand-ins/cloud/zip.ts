// Writes zip files, also such as no honest tool would.
import { crc32, deflateRawSync } from 'node:zlib';

/** What is not given is as it should be. */
export interface ZipEntry {
  name: string | Buffer;
  content: string | Buffer;
  method?: number;
  flags?: number;
  crc?: number;
  size?: number;
}

/** Little-endian numbers, each given with its width in bytes. */
const numbers = (...fields: [width: 2 | 4, value: number][]): Buffer =>
  Buffer.concat(fields.map(([width, value]) => Buffer.from(Uint32Array.of(value).buffer, 0, width)));

export function makeZip(entries: ZipEntry[], comment = ''): Buffer {
  const files: Buffer[] = [];
  const directory: Buffer[] = [];
  let offset = 0;
  for (const entry of entries) {
    const [name, content] = [Buffer.from(entry.name), Buffer.from(entry.content)];
    const { method = 8, flags = 0, crc = crc32(content), size = content.length } = entry;
    const data = method === 8 ? deflateRawSync(content, { level: 1 }) : content;
    const facts = numbers(
      [2, 20],
      [2, flags],
      [2, method],
      [4, 0],
      [4, crc],
      [4, data.length],
      [4, size],
      [2, name.length],
    );
    // As real tools do, the local header has an extra field that the directory lacks.
    const extra = numbers([2, 0xcafe], [2, 0]);
    const file = Buffer.concat([
      numbers([4, 0x04034b50]),
      facts,
      numbers([2, extra.length]),
      name,
      extra,
      data,
    ]);
    directory.push(numbers([4, 0x02014b50], [2, 20]), facts, Buffer.alloc(12), numbers([4, offset]), name);
    files.push(file);
    offset += file.length;
  }
  const listed = Buffer.concat(directory);
  const count = entries.length;
  const end = numbers(
    [4, 0x06054b50],
    [4, 0],
    [2, count],
    [2, count],
    [4, listed.length],
    [4, offset],
    [2, comment.length],
  );
  return Buffer.concat([...files, listed, end, Buffer.from(comment)]);
}
