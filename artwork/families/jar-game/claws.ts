// The claw heads, hanging from the origin, each about 205 long. A finger swings about its knuckle.
import {
  AMETHYST,
  AQUAMARINE,
  BRONZE,
  bead,
  cabochon,
  circle,
  ellipse,
  feather,
  flame,
  gloss,
  hornWidth,
  leafWidth,
  OBSIDIAN,
  PALE_GOLD,
  type Pen,
  type Point,
  roundRect,
  SILVER,
  sparkle,
  spread,
  star,
  stations,
  swell,
} from '../../kit/index.ts';
import { GALAXY, lamp, NEON, STEEL, twistedRope } from './fittings.ts';

/**
 * The turn sits inside the mirroring, so both fingers swing by the same amount in opposite
 * directions. What draw paints has the knuckle as its origin, and a negative turn opens the claw:
 * the iron finger's tip (10, 112), turned by -0.5 about (10, 88), moves from (20, 200) to about
 * (72, 182).
 */
function fingers(pen: Pen, [x, y]: Point, turn: number, draw: () => void): void {
  pen.mirrored(0, () => pen.at({ x, y, turn }, draw));
}

function ironHook(pen: Pen, open: boolean): void {
  const iron = { material: STEEL, lift: 0.04 };
  pen.part(swell('M0 90V190', hornWidth(11, 1)), { material: STEEL, lift: -0.12, profile: 'ridge' });
  fingers(pen, [10, 88], open ? -0.5 : 0, () => {
    pen.part('M18 92L-6 122L34 112L26 106Z', { ...iron, profile: 'chisel', lift: 0.15 });
    pen.part(swell('M0 0C62 10 66 80 10 112', hornWidth(13, 4)), iron);
    // The rivets are placed along the same curve as the finger above, so the two strings have to
    // change together or the beads leave the metal.
    for (const { x, y } of stations('M0 0C62 10 66 80 10 112', 3, 0.25, 0.6)) bead(pen, x, y, 4, BRONZE);
  });
  pen.wire(circle(0, 22, 16), 9, iron);
  pen.part(roundRect(-15, 36, 30, 56, 7), iron);
  for (const y of [50, 60]) twistedRope(pen, `M-19 ${y}H19`, 9);
  // Drawn after the fingers, the hub covers both knuckles, which lie at x = 10 and -10, well
  // inside its radius of 23.
  pen.part(circle(0, 90, 23), { ...iron, bevel: 8 });
  bead(pen, 0, 90, 10, BRONZE);
}

function arcadeClaw(pen: Pen, open: boolean): void {
  const chrome = { material: SILVER, lift: 0.1 };
  pen.wire('M0 90V176', 11, { material: SILVER, lift: -0.1 });
  bead(pen, 0, 178, 8, gloss('#c02c60'));
  fingers(pen, [24, 86], open ? -0.55 : 0, () => {
    pen.wire('M0 0L36 40Q38 78 -12 106', 13, chrome);
    pen.wire('M4 96L-13 107', 16, { material: gloss('#f0447c') });
    cabochon(pen, 36, 41, 6.5, { material: AQUAMARINE });
  });
  pen.part(roundRect(-9, -4, 18, 30, 4), chrome);
  pen.part('M-44 72C-46 0 46 0 44 72Z', { material: gloss('#f0447c') });
  pen.part(star(0, 46, 17, 8), { profile: 'chisel', lift: 0.2 });
  pen.part(roundRect(-52, 66, 104, 28, 14), chrome);
  for (const x of spread(4, -33, 33)) lamp(pen, x, 80, 6, '#ffd840');
}

function robotClaw(pen: Pen, open: boolean): void {
  const armour = { material: OBSIDIAN, bevel: 6, lift: 0.2 };
  pen.part('M-11 90H11V158L0 182L-11 158Z', { material: STEEL, profile: 'chisel', lift: -0.05 });
  fingers(pen, [30, 80], open ? -0.46 : 0, () => {
    pen.wire('M-14 14L22 56', 7, { material: SILVER, lift: 0.1 });
    pen.part('M48 46L40 84L-26 118L-8 96L-14 90L2 82L-2 74L14 68L22 46Z', {
      material: SILVER,
      bevel: 6,
      lift: 0.06,
    });
    pen.part('M-8 -12L24 -10L52 42L24 58L-10 12Z', { bevel: 7, lift: 0.12 });
    pen.wire('M12 6L30 34', 7, { material: NEON, shadow: 1 });
    // The round joint hides the seam where the lower plate, starting at y = 46, meets the upper
    // one.
    pen.part(circle(35, 52, 14), armour);
    lamp(pen, 35, 52, 6, '#20dcff');
  });
  pen.part(roundRect(-8, -4, 16, 36, 3), { material: SILVER, lift: 0.1 });
  pen.wire('M-18 18H18', 10, { lift: 0.12 });
  const housing = 'M-30 26H30L52 52V82L26 106H-26L-52 82V52Z';
  pen.part(housing, armour);
  pen.wire(housing, 5, { lift: 0.12 });
  pen.wire(circle(0, 66, 22), 7, { material: SILVER });
  lamp(pen, 0, 66, 15, '#20dcff');
}

function energyGrabber(pen: Pen, open: boolean): void {
  // The one size that the orb, its two rings and the sparkle derive from. Open, the rings are 62 ×
  // 0.8 = 49.6 in half-width; closed, 33.6. The gradient ends in a fully transparent colour, so
  // the orb has no hard rim.
  const reach = open ? 62 : 42;
  pen.fill(circle(0, 148, reach), pen.radial(0, 148, reach, '#fff', '#f0a8ffd0', '#9040f080', '#6020e000'));
  for (const turn of [-0.5, 0.5])
    pen.at({ y: 148, turn }, () => pen.stroke(ellipse(0, 0, reach * 0.8, reach * 0.24), '#ffe9a0c0', 1.6));
  sparkle(pen, 0, 148, reach * 0.6, '#e0a0ff');
  fingers(pen, [22, 80], open ? -0.26 : 0.04, () => {
    // The flames follow the finger's own curve and lean 0.6 off its direction. They come before
    // the finger so that it covers their roots.
    for (const { x, y, turn } of stations('M0 0C62 16 56 90 -18 124', 4, 0.5, 0.14))
      pen.at({ x, y, turn: turn - 0.6 }, () => flame(pen, 27, 6, { material: AMETHYST, lift: 0.16 }));
    pen.part(swell('M0 0C62 16 56 90 -18 124', leafWidth(15)), { lift: 0.12 });
    pen.part(swell('M16 7C54 28 48 78 4 110', leafWidth(7)), { material: GALAXY, lift: 0.14, shadow: 1 });
  });
  pen.part('M-7 -2H7L16 34H-16Z', { lift: 0.12 });
  pen.mirrored(0, () => {
    // Four feathers a side, from 0.1 to -0.8 in steps of 0.3. Their roots at (24, 58) fall under
    // the cabochon drawn next, whose radius is 28.
    for (const turn of spread(4, 0.1, -0.8))
      pen.at({ x: 24, y: 58, turn }, () => feather(pen, 52, 8, { inlay: AMETHYST, lift: 0.1 }));
  });
  cabochon(pen, 0, 62, 28, { material: GALAXY });
  pen.part(star(0, 62, 20, 6, 4), { material: PALE_GOLD, profile: 'chisel', lift: 0.2 });
}

/**
 * Same keys as the stations and aircraft, but these take a second argument, and index.ts draws
 * each claw once open and once closed.
 */
export const CLAWS = { 1: ironHook, 2: arcadeClaw, 3: robotClaw, 4: energyGrabber };
