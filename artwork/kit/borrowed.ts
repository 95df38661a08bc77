// Fluent Emoji drawings as they are. Whatever shows one gets its line in NOTICES.md.
import { loadPicture, type Picture } from './canvas.ts';
import { ask } from './studio.ts';

export async function loadEmoji(name: string, size: number): Promise<Picture> {
  const svg = await (await ask(`emoji/${name}`)).text();
  const sized = svg.replace('<svg', `<svg width="${size}" height="${size}"`);
  return loadPicture(`data:image/svg+xml,${encodeURIComponent(sized)}`);
}
