// What a real show brings along, drawn in the studio: the camera's picture, the viewers' photos, gifts and clips.

import * as animals from '../cast/animals.ts';
import * as kit from '../kit/index.ts';
import * as mascots from '../mascot/index.ts';
import { microphone, note } from '../props/presents.ts';
import { CLIPS, GIFTS, VIEWERS } from './cast.ts';

const { circle, ellipse, gloss, paint, roundRect } = kit;
const [WIDTH, HEIGHT] = [1080, 1920];
/**
 * The spread copies the module namespace into a plain object, in which run looks up the animal
 * that each viewer names.
 */
const ANIMALS = { ...animals };
const PLAIN = { oversample: 1 };
const LIGHTS = ['#ffc670', '#ff7ab8', '#8ad8ff', '#c9a0ff'];

function room(pen: kit.Pen): void {
  const whole = roundRect(0, 0, WIDTH, HEIGHT);
  // The seed is a constant, and every scattered value below is drawn from this one generator.
  // Adding, removing or reordering a draw shifts all the values after it.
  const chance = kit.seeded(7);
  pen.fill(whole, pen.linear([0, 0], [0, HEIGHT], '#150d33', '#3a1760', '#56205e', '#170c2c'));
  for (const x of kit.spread(13, 0, WIDTH))
    pen.stroke(`M${x} 0V1400`, '#0a0520', 26, { blur: 22, alpha: 0.35 });
  // The last two digits are the alpha: 70 is 112 of 255, about 44 percent. Both ends of the
  // gradient share one hue, so the glow fades out without a tinted rim.
  pen.fill(whole, pen.radial(60, 760, 720, '#ff4f9a70', '#ff4f9a00'));
  pen.fill(whole, pen.radial(1040, 900, 720, '#2fa8ff70', '#2fa8ff00'));
  for (let light = 0; light < 70; light++) {
    const spot = circle(chance.between(0, WIDTH), chance.between(0, 1400), chance.between(10, 44));
    pen.fill(spot, chance.pick(LIGHTS), { blur: 4, alpha: chance.between(0.06, 0.3), mode: 'screen' });
  }
  const neon = circle(560, 860, 300);
  // The wide blurred stroke goes first and the thin bright one on top; the other way round the
  // glow would cover the tube.
  pen.stroke(neon, '#ff58b8', 50, { blur: 44 });
  pen.stroke(neon, '#ffe0f2', 11, { blur: 4 });
  pen.fill(ellipse(560, 1190, 620, 120), '#0e0620', { blur: 40, alpha: 0.7 });
  pen.fill(ellipse(560, 1170, 340, 56), '#ff8ad0', { blur: 30, alpha: 0.45 });
}

function headphones(pen: kit.Pen): void {
  // The band ends at x 112 on either side, inside the cups, which run from 100 to 134. The cups
  // are drawn later and so hide its ends.
  pen.wire('M-112 0C-126 -138 126 -138 112 0', 13, { material: gloss('#fff2fa') });
  pen.mirrored(0, () => pen.part(roundRect(100, -28, 34, 76, 17), { material: gloss('#ff5fa8') }));
}

function streamer(pen: kit.Pen): void {
  // The hat comes after the spread, so it wins over one that FOX may have, and the shared FOX
  // stays as it is.
  const fox = { ...animals.FOX, hat: headphones };
  pen.at({ x: 560, y: 830, scale: 1.45 }, () => {
    mascots.drawMascot(pen, fox, {
      eyes: ['open', 'happy'],
      mouth: 'laugh',
      arms: [mascots.ARMS.raised, mascots.ARMS.chest],
      legs: 'stand',
      tilt: -0.07,
      holds: pen => pen.at({ x: 40, y: 106, turn: 0.2, scale: 0.8 }, () => microphone(pen, '#7a4ce0')),
    });
    // The notes are placed inside the streamer's transform, so they move and grow with the fox.
    note(pen, { x: 176, y: -50, turn: 0.2, scale: 0.6 }, '#8ad8ff');
    note(pen, { x: -178, y: -30, turn: -0.2, scale: 0.5 }, '#ffc670');
  });
}

const photo = (mascot: mascots.Mascot, ground: string) =>
  paint(256, 256, pen => {
    // Giving the ground colour twice ends the fade from white early and leaves the lower part in
    // one colour.
    pen.fill(roundRect(0, 0, 256, 256), pen.linear([0, 0], [0, 256], '#ffffff', ground, ground));
    pen.at({ x: 128, y: 138, scale: 0.8 }, () =>
      mascots.drawMascot(pen, mascot, {
        eyes: 'open',
        mouth: 'smile',
        arms: [mascots.ARMS.down, mascots.ARMS.down],
        legs: 'none',
      }),
    );
  });

async function poster(emoji: string, light: string): Promise<kit.Picture> {
  // The callback of paint is synchronous, so the emoji must be loaded before painting starts.
  const subject = await kit.loadEmoji(emoji, 260);
  // The seed is the length of the name, so two emojis with equally long names get the same scatter
  // of sparks.
  const chance = kit.seeded(emoji.length);
  return paint(
    270,
    480,
    pen => {
      pen.fill(roundRect(0, 0, 270, 480), pen.radial(135, 240, 270, light, '#5a2490', '#1a0c38'));
      for (let spark = 0; spark < 14; spark++)
        kit.sparkle(pen, chance.between(10, 260), chance.between(10, 470), chance.between(6, 18));
      // A square of 210 at 30, 135 sits in the middle of 270 by 480, and being drawn last it
      // covers the sparks.
      pen.image(subject, { x: 30, y: 135, width: 210, height: 210 });
    },
    PLAIN,
  );
}

/** PNG files in base64, by their address or name. */
export async function run(): Promise<Record<string, string>> {
  // The index wraps around: with four lights, light(4) is the first again. The streamer takes
  // light(3), and so does the third viewer, whose index 2 becomes 3.
  const light = (index: number) => LIGHTS[index % LIGHTS.length]!;
  // The room is out of focus, so a quarter of the pixels do.
  const backdrop = kit.resized(paint(WIDTH, HEIGHT, room, { ...PLAIN, scale: 0.25 }), WIDTH, HEIGHT);
  // The keys share one namespace: an avatar, gift image or clip with a name already in the map
  // replaces the earlier picture.
  const pictures = new Map([
    ['studio', kit.stacked(backdrop, paint(WIDTH, HEIGHT, streamer, PLAIN))],
    ['streamer', photo({ ...animals.FOX, hat: headphones }, light(3))],
    ['present', await kit.loadEmoji('wrapped-gift', 192)],
  ]);
  for (const [index, { animal, avatar }] of VIEWERS.entries())
    pictures.set(avatar, photo(ANIMALS[animal], light(index + 1)));
  for (const { icon, image } of Object.values(GIFTS)) pictures.set(image, await kit.loadEmoji(icon, 192));
  for (const [index, [name, emoji]] of Object.entries(CLIPS).entries())
    pictures.set(name, await poster(emoji, light(index)));
  // A data URL has its only comma between the header and the base64 text, so the second part is
  // the whole picture.
  return Object.fromEntries(
    [...pictures].map(([name, picture]) => [name, picture.toDataURL().split(',')[1]!]),
  );
}
