// The ten honour frames: still picture, animation, thumbnail and the `khung.json` that the catalogue reads.

import {
  FRAME_SIDE,
  NAME_KEY,
  ROYAL_HOLE,
  SHIPPED_FRAMES,
  type ShippedFrame,
  type ShippedFrameCode,
} from '../../../app/common/honour/shipped-frames.ts';
import { cutEdges, encode, type Family, resized, save, saveFile, show, spread } from '../../kit/index.ts';
import { encodeSvga, still, strip } from '../../kit/motion/index.ts';
import { cloudPuppy, dreamingFox, honeyBear, peachCat, strawberryRabbit } from './cute.ts';
import { type Design, type Drawn, drawLayers, LOOP_SECONDS, type Room, roomOf, scenesOf } from './design.ts';
import { blackEagle, fireDragon, platinumAngel, rubyRose, violetPhoenix } from './royal.ts';

/**
 * The type asks for an entry for each ShippedFrameCode, so a new code fails to compile until it
 * has a design here. Each design takes the room, which lets it place things by that frame's own
 * name box and floor.
 */
const DESIGNS: Record<ShippedFrameCode, (room: Room) => Design> = {
  'cute-cao-mong-tim': dreamingFox,
  'cute-cun-may-xanh': cloudPuppy,
  'cute-gau-mat-ong': honeyBear,
  'cute-meo-kem-dao': peachCat,
  'cute-tho-dau-may-hong': strawberryRabbit,
  'hac-ung-hoang-kim': blackEagle,
  'hoa-long-de-vuong': fireDragon,
  'hong-ngoc-hoa-hong': rubyRose,
  'thien-than-bach-kim': platinumAngel,
  'tu-phuong-ma-thuat': violetPhoenix,
};

/**
 * Both the output paths and the entries of `khung.json` come from here, so the two cannot drift
 * apart.
 */
const FILES = { anh: 'hoan-chinh.png', svga: 'khung.svga', xemTruoc: 'xem-truoc.webp' };

const saveJson = (path: string, value: object) => saveFile(path, `${JSON.stringify(value, null, 2)}\n`);

function catalogueFile({
  title,
  tone,
  hole,
  nameBox,
  nameColour,
  outlineColour,
  minFont,
  lowestRow,
}: ShippedFrame): object {
  const { x, y, width, height } = nameBox;
  // These are positions in the whole picture, not from the middle of the hole as in Room.
  const oTen = {
    x,
    y,
    rong: width,
    cao: height,
    imageKey: NAME_KEY,
    mau: nameColour,
    vien: outlineColour,
    minFont,
  };
  return {
    ten: title,
    loai: 'v3',
    ...FILES,
    rong: FRAME_SIDE,
    cao: FRAME_SIDE,
    lo: hole,
    oTen,
    mau: tone,
    day: lowestRow,
  };
}

/** The layers one by one and where they lie, for whoever wants to animate the frame anew. */
async function saveLayers(folder: string, layers: readonly Drawn[]): Promise<void> {
  // The layer name becomes the file name, so names must differ within a design; two alike would
  // land on one path.
  for (const { name, cutout } of layers) {
    await saveFile(`${folder}/lop/${name}.webp`, await encode(cutout.picture, 'webp', { quality: 76 }));
  }
  // The list keeps the order of the layers, back to front, so it is also the stacking order.
  const lop = layers.map(({ name, cutout: { x, y, width, height } }) => ({
    anh: `lop/${name}.webp`,
    x,
    y,
    rong: width,
    cao: height,
  }));
  await saveJson(`${folder}/manifest.json`, { rong: FRAME_SIDE, cao: FRAME_SIDE, lop });
}

async function drawFrame(code: ShippedFrameCode): Promise<void> {
  const frame: ShippedFrame = SHIPPED_FRAMES[code];
  const folder = `vinh-danh/khung/${code}`;
  const design = DESIGNS[code](roomOf(frame));
  const layers = drawLayers(design, frame);
  const { moving, resting } = scenesOf(design, layers, frame);
  // Nothing moves in the resting scene, so any second would give the same picture.
  const picture = still(resting, 0);
  // A layer that fits at rest may still sway too far, so the moving scene is tested at eight
  // moments, half a second apart. The set names each edge once, and a hit is only logged: the
  // files are still written.
  const moments = spread(8, 0.5, LOOP_SECONDS);
  const edges = new Set(moments.flatMap(seconds => cutEdges(still(moving, seconds))));
  if (edges.size > 0) console.log(`${code} moves into its edge: ${[...edges].join(', ')}`);
  show(`${code} in motion`, strip(moving, [0.9, 1.8, 2.7]));
  await save(`${folder}/${FILES.anh}`, picture, { palette: true });
  await saveFile(`${folder}/${FILES.xemTruoc}`, await encode(resized(picture, 256), 'webp'));
  await saveFile(`${folder}/${FILES.svga}`, await encodeSvga(moving));
  await saveJson(`${folder}/khung.json`, catalogueFile(frame));
  // This compares the object itself, not its numbers, so a frame with an equal copy of the hole
  // would get no layers saved.
  if (frame.hole === ROYAL_HOLE) await saveLayers(folder, layers);
}

/**
 * Each value is a function, so building the family draws nothing until a frame is asked for.
 */
export const family: Family = Object.fromEntries(
  (Object.keys(DESIGNS) as ShippedFrameCode[]).map(code => [code, () => drawFrame(code)]),
);
