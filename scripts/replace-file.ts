import { mkdir, readFile, rename, writeFile } from 'node:fs/promises';
import { dirname } from 'node:path';

/** Puts the content there in one step, and leaves a file alone that already holds it. */
export async function replaceFile(path: string, content: string | Uint8Array): Promise<void> {
  const present = await readFile(path).catch(() => null);
  if (present?.equals(Buffer.from(content))) return;
  const draft = `${path}.${process.pid}.tmp`;
  await mkdir(dirname(path), { recursive: true });
  await writeFile(draft, content);
  await rename(draft, path);
}
