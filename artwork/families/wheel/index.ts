// The wheel's two image skins, with their result frames and sparkle tracks.

import {
  RESULT_SPACE,
  RESULT_TEXT_BOXES,
  type ResultFrameFile,
  SKIN_GEOMETRY,
  SPARKLE_FPS,
  type SparkleFrame,
} from '../../../app/common/wheel/geometry.ts';
import {
  angles,
  type Family,
  type Pen,
  type Place,
  type Point,
  paint,
  paintBox,
  polar,
  save,
  saveFile,
  sparkle,
} from '../../kit/index.ts';
import { ANGEL } from './angel.ts';
import { DEVIL } from './devil.ts';
import type { WheelSkin } from './skin.ts';

const { centre, faceRadius, frame, pointer, medallion, sparkle: sparkleSide } = SKIN_GEOMETRY;
const FINE = { scale: 2 };
const FLARE_SECONDS = 1;

const rounded = (value: number): number => Math.round(value * 100) / 100;

/** Sparkles flare at the places one after another; `count` tracks take turns, so that flares may overlap. */
function sparkleTracks(places: readonly Point[], count: number, seconds: number): SparkleFrame[][] {
  // The time between the starts of two flares: 16 places in 8 seconds give 0.5, so flares of one
  // second overlap in pairs.
  const pause = seconds / places.length;
  return Array.from({ length: count }, (_, track) =>
    Array.from({ length: seconds * SPARKLE_FPS }, (_, frameIndex): SparkleFrame => {
      // Each track starts one pause after the one before. Adding the full time keeps the remainder
      // from going negative, and the end of the loop runs into its start.
      const time = (frameIndex / SPARKLE_FPS - track * pause + seconds) % seconds;
      // A track moves to a new place every pause * count seconds, which must be no shorter than a
      // flare or the flare is cut off.
      const round = Math.floor(time / (pause * count));
      const age = (time - round * pause * count) / FLARE_SECONDS;
      if (age >= 1) return [0, 0, 0, 0];
      // The number of places must be a multiple of count, or the last round reads past the end.
      // With 16 places and 4 tracks, track 1 visits 1, 5, 9 and 13.
      const [x, y] = places[round * count + track]!;
      const light = Math.sin(Math.PI * age);
      const scale = 0.3 + 0.85 * light;
      return [
        rounded(light),
        rounded(scale),
        rounded(x - (sparkleSide * scale) / 2),
        rounded(y - (sparkleSide * scale) / 2),
      ];
    }),
  );
}

/**
 * Must equal the studs given to the ring in both skins, or the sparkles miss them.
 */
const STUDS = 16;
// Steps of seven visit every stud of the ring, each far from the one before.
const WHEEL_SPARKLES = angles(STUDS).map(angle => polar(centre.x, centre.y, faceRadius + 17, angle * 7));

async function drawSkin(id: keyof typeof RESULT_TEXT_BOXES, skin: WheelSkin): Promise<void> {
  const file = (name: string) => `vong-quay/skin/${id}/${name}`;
  const round = (origin: Place, draw: (pen: Pen) => void) => (pen: Pen) => pen.at(origin, () => draw(pen));
  await save(file('ornament_frame.png'), paintBox(frame, round(centre, skin.frame), FINE), { palette: true });
  // The pointer is drawn upwards into negative y, so its origin goes to the middle of the bottom
  // edge.
  const base = { x: pointer.width / 2, y: pointer.length };
  await save(
    file('pointer.png'),
    paint(pointer.width, pointer.length, round(base, skin.pointer), { scale: 3 }),
  );
  const hub = { x: medallion / 2, y: medallion / 2 };
  await save(file('center_medallion.png'), paint(medallion, medallion, round(hub, skin.medallion), FINE));
  const spark = paint(96, 96, pen => sparkle(pen, 48, 48, 46, skin.sparkleColour));
  await save(file('sparkle.png'), spark);
  await saveFile(file('sparkle.json'), JSON.stringify(sparkleTracks(WHEEL_SPARKLES, 4, 8)));

  const text = RESULT_TEXT_BOXES[id];
  const middle = { x: text.x + text.width / 2, y: text.y + text.height / 2 };
  // Moves the text box so that its centre is the origin, as the result drawings expect.
  const drawResult = (pen: Pen) => skin.result(pen, { ...text, x: -text.width / 2, y: -text.height / 2 });
  const { width, height } = RESULT_SPACE;
  await save(file('kq_frame.png'), paint(width, height, round(middle, drawResult), FINE), { palette: true });
  await save(file('kq_sparkle.png'), spark);
  const jewels: Point[] = [
    [text.x - 33, middle.y],
    [middle.x, middle.y - 56],
    [text.x + text.width + 33, middle.y],
    [middle.x, middle.y + 50],
  ];
  // Four places on four tracks over 4 seconds: each place keeps its own track, and one flare ends
  // as the next begins.
  const data: ResultFrameFile = { khung: [0, 0, width, height], sang: sparkleTracks(jewels, 4, 4) };
  await saveFile(file('kq.json'), JSON.stringify(data));
}

export const family: Family = {
  angel: () => drawSkin('thien-than', ANGEL),
  devil: () => drawSkin('ac-quy', DEVIL),
};
