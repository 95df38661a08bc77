// The files of the image skins. Each set comes whole or not at all, and is asked for once.
import type { ResultFrameFile, SparkleFrame } from '../../../common/wheel/geometry.ts';
import type { WheelSkin } from '../../../types/wheel.ts';
import { callApiOrThrow } from '../../shared/lib/api.ts';
import { loadImage } from '../../shared/lib/picture.ts';

export const SKINS: readonly WheelSkin[] = ['thien-than', 'ac-quy'];

const pictureOf = (skin: WheelSkin, name: string) => loadImage(`/vong-quay/skin/${skin}/${name}.png`);
const dataOf = <Data>(skin: WheelSkin, name: string) =>
  callApiOrThrow<Data>(`/vong-quay/skin/${skin}/${name}.json`);

export async function loadWheelFiles(skin: WheelSkin) {
  const [ornament, pointer, medallion, sparkle, tracks] = await Promise.all([
    pictureOf(skin, 'ornament_frame'),
    pictureOf(skin, 'pointer'),
    pictureOf(skin, 'center_medallion'),
    pictureOf(skin, 'sparkle'),
    dataOf<SparkleFrame[][]>(skin, 'sparkle'),
  ]);
  if (!Array.isArray(tracks)) throw new Error(`The sparkle tracks of "${skin}" are no list`);
  return { ornament, pointer, medallion, sparkle, tracks };
}

export async function taiKq(skin: WheelSkin) {
  const [picture, sparkle, { khung, sang }] = await Promise.all([
    pictureOf(skin, 'kq_frame'),
    pictureOf(skin, 'kq_sparkle'),
    dataOf<ResultFrameFile>(skin, 'kq'),
  ]);
  if (![khung, sang].every(Array.isArray)) throw new Error(`The result frame of "${skin}" is unreadable`);
  return { skin, picture, sparkle, khung, sang };
}

export type WheelFiles = Awaited<ReturnType<typeof loadWheelFiles>>;
export type ResultFiles = Awaited<ReturnType<typeof taiKq>>;
