import { el } from './dom.ts';

const SIDE = 256;
const QUALITY = 0.85;

/** The centred square of a picture, 256 pixels wide, as a data URL of at most `longest` characters. */
export async function squarePicture(source: Blob, longest: number, tooLarge: string): Promise<string> {
  const picture = await createImageBitmap(source).catch(() => {
    throw new Error('Không đọc được ảnh.');
  });
  const { width, height } = picture;
  const side = Math.min(width, height);
  const canvas = el('canvas', { width: SIDE, height: SIDE });
  const context = canvas.getContext('2d')!;
  context.imageSmoothingQuality = 'high';
  context.drawImage(picture, (width - side) / 2, (height - side) / 2, side, side, 0, 0, SIDE, SIDE);
  picture.close();
  let url = canvas.toDataURL('image/webp', QUALITY);
  if (url.length > longest) {
    // Safari writes PNG instead, which is too long for a photo; JPEG would show black where nothing is drawn.
    context.globalCompositeOperation = 'destination-over';
    context.fillStyle = '#fff';
    context.fillRect(0, 0, SIDE, SIDE);
    url = canvas.toDataURL('image/jpeg', QUALITY);
  }
  if (url.length > longest) throw new Error(tooLarge);
  return url;
}
