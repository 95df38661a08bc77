// The name frames that greet a viewer who enters the room, and their thumbnails.
import { frameFile, frameThumbnail } from '../../../app/common/room-entry/artwork.ts';
import { FRAME_NAMES } from '../../../app/common/room-entry/frame-names.ts';
import { FRAME_SIZE } from '../../../app/common/room-entry/geometry.ts';
import { LOI_CHAO_GOC } from '../../../app/common/room-entry/rules.ts';
import { drawPortrait, SAMPLE_VIEWER } from '../../cast/portraits.ts';
import {
  blend,
  circle,
  encode,
  type Family,
  type Picture,
  paint,
  roundRect,
  saveFile,
  show,
  write,
} from '../../kit/index.ts';
import { encodeSvga, type Scene, still } from '../../kit/motion/index.ts';
import { CUBS } from './cubs.ts';
import { FAIRYLAND } from './fairyland.ts';
import { JEWELLED } from './jewelled.ts';
import { PETS } from './pets.ts';
import { type Design, sceneOf, slotBoxes } from './stage.ts';
import { WINGED } from './winged.ts';

/**
 * When two collections share an id, the later one in this list silently replaces the earlier.
 */
const DESIGNS: Record<string, Design> = { ...WINGED, ...JEWELLED, ...PETS, ...CUBS, ...FAIRYLAND };

/** The frame at rest, with its own name where the viewer's will stand. */
function sampleOf(id: string, design: Design, scene: Scene): Picture {
  const { width, height } = FRAME_SIZE;
  const { name_dynamic: name } = slotBoxes(design);
  // The portrait is cut to a circle that just touches the sides of its 200 square, leaving the
  // corners transparent.
  const picture = paint(200, 200, pen =>
    pen.clipped(circle(100, 100, 100), () =>
      drawPortrait(pen, { x: 0, y: 0, width: 200, height: 200 }, SAMPLE_VIEWER),
    ),
  );
  // The sample portrait goes into copies of the actors. The scene passed in is left alone because
  // drawFrame still has to encode it without this face.
  const actors = scene.actors.map(actor =>
    actor.slot === 'avatar_dynamic' ? { ...actor, cutout: { ...actor.cutout, picture } } : actor,
  );
  return paint(width, height, pen => {
    pen.image(still({ ...scene, actors }, 3.2, 2), { x: 0, y: 0, width, height });
    const line = { x: name.x + 6, font: 'plain', align: 'left' } as const;
    // The exclamation mark checks nothing when the program runs, so each design's id needs an
    // entry in FRAME_NAMES.
    write(pen, { ...line, text: FRAME_NAMES[id]!, y: name.y + 26, size: 25 }, '#ffffff');
    write(pen, { ...line, text: LOI_CHAO_GOC, y: name.y + 49, size: 15 }, '#ffe9a8');
  });
}

function thumbnailOf(sample: Picture, light: string): Picture {
  return paint(600, 312, pen => {
    // The backdrop is the frame's light mixed with a dark violet, fading outwards. The sample goes
    // over it 320 high on a canvas of 312, so its lowest 8 are cut off.
    pen.fill(roundRect(0, 0, 600, 312), pen.radial(300, 170, 360, blend(light, '#1a1230', 0.72), '#120c22'));
    pen.image(sample, { x: 0, y: 0, width: 600, height: 320 });
  });
}

async function drawFrame(id: string, design: Design): Promise<void> {
  // One scene serves both the animation and the sample. The steps run in order, so a failed save
  // stops those after it.
  const scene = sceneOf(design);
  const sample = sampleOf(id, design, scene);
  await saveFile(frameFile(id), await encodeSvga(scene));
  await saveFile(frameThumbnail(id), await encode(thumbnailOf(sample, design.light), 'jpg', { quality: 82 }));
  show(id, sample);
}

/**
 * Each id maps to a function, so importing this module draws nothing until one is called.
 */
export const family: Family = Object.fromEntries(
  Object.entries(DESIGNS).map(([id, design]) => [id, () => drawFrame(id, design)]),
);
