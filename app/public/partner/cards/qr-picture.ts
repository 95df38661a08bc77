import { el } from '../../shared/lib/dom.ts';

function encode(picture: ImageBitmap, longestSide: number, type: string, quality?: number): string {
  const scale = Math.min(1, longestSide / Math.max(picture.width, picture.height));
  const [width, height] = [picture.width, picture.height].map(side =>
    Math.max(1, Math.round(side * scale)),
  ) as [number, number];
  const canvas = el('canvas', { width, height });
  const context = canvas.getContext('2d')!;
  context.fillStyle = '#fff';
  context.fillRect(0, 0, width, height);
  context.imageSmoothingQuality = 'high';
  context.drawImage(picture, 0, 0, width, height);
  return canvas.toDataURL(type, quality);
}

/** A photographed QR code as a data URL that fits into a request of 1 MB, and as sharp as that allows. */
export async function thuNho(file: Blob): Promise<string> {
  const picture = await createImageBitmap(file);
  let url = encode(picture, 720, 'image/png');
  if (url.length > 450_000) url = encode(picture, 720, 'image/jpeg', 0.92);
  if (url.length > 600_000) url = encode(picture, 520, 'image/jpeg', 0.88);
  picture.close();
  return url;
}
