// The thieves' winch stations. Each is drawn with x = 0 where the rope leaves and y = 0 on the bottom edge.

import { LION, SPACE_CAT } from '../../cast/costumed.ts';
import {
  AMETHYST,
  AQUAMARINE,
  angles,
  BRONZE,
  bead,
  circle,
  ellipse,
  GOLD,
  gem,
  glass,
  gloss,
  leafWidth,
  type Material,
  material,
  OBSIDIAN,
  type Pen,
  type Place,
  plate,
  polar,
  polygon,
  roundRect,
  SILVER,
  sparkle,
  spread,
  stations,
  swell,
} from '../../kit/index.ts';
import { ARMS, drawMascot, type Mascot, plush, pointedEar } from '../../mascot/index.ts';
import { coin } from '../../props/presents.ts';
import { GALAXY, lamp, NEON, STEEL, twistedRope } from './fittings.ts';
import { BOSS_CAT, MASKED_CAT, SPY_CORGI } from './thieves.ts';

const WOOD = material('#2a1004 #5c2c10 #92542a #c0844a #e0b078 #fae0b0', 'matte');

function cog(pen: Pen, x: number, y: number, radius: number, metal: Material): void {
  // Forty points make ten teeth, because the pattern repeats every four: two points on the full
  // radius, then two at 0.8 of it. For a radius of 26 the gaps between the teeth go down to 20.8.
  const teeth = angles(40).map((angle, index) => polar(x, y, index % 4 < 2 ? radius : radius * 0.8, angle));
  pen.part(polygon(teeth), { material: metal, bevel: radius / 7, lift: 0.08 });
  pen.part(circle(x, y, radius * 0.55), { material: metal, depth: -0.5, shadow: 0 });
  bead(pen, x, y, radius * 0.22, metal);
}

function woodenWinch(pen: Pen): void {
  pen.mirrored(0, () => {
    pen.wire('M146 -112L84 -56', 16, { material: WOOD });
    pen.part(roundRect(72, -110, 26, 78, 9), { material: WOOD, bevel: 7 });
  });
  // The axle turns into a crank on the right side alone, so it stays outside the mirrored blocks.
  // The drum drawn next covers its middle.
  pen.wire('M-104 -56H124V-26H152', 9, { material: STEEL });
  pen.wire('M140 -26H164', 16, { material: gloss('#e8384c') });
  pen.part(roundRect(-70, -78, 140, 44, 6), { material: WOOD });
  // Nine turns spaced 11.5 apart at a thickness of 11, so they lie nearly side by side. The slant
  // of 4 units makes them look wound.
  for (const x of spread(9, -46, 46)) twistedRope(pen, `M${x + 2} -82L${x - 2} -32`, 11);
  // The rope runs on to y = 6, beyond the bottom edge of the picture, so it is cut off there and
  // leaves no visible end.
  twistedRope(pen, 'M0 -50V6', 9);
  pen.mirrored(0, () => pen.part(roundRect(56, -90, 16, 68, 7), { material: STEEL, lift: 0.08 }));
  cog(pen, -104, -56, 26, BRONZE);
  // Six planks of 60 fill -180 to 180 without gaps. The remainder varies their brightness and
  // keeps the sign of x: -180 and -60 give about -0.043, 60 gives 0.043, the others zero. The
  // nails further down, from -150 to 150, hit the plank centres.
  for (const x of spread(6, -180, 120)) {
    pen.part(roundRect(x, -130, 60, 34, 5), { material: WOOD, bevel: 6, lift: (x % 120) / 1400 });
    pen.stroke(`M${x + 8} -120q20 -4 42 1M${x + 14} -106q16 3 36 -1`, '#5c2c1070', 1.5);
  }
  pen.wire('M-180 -113H180', 9, { material: STEEL, bend: 0.05 });
  for (const x of spread(6, -150, 150)) bead(pen, x, -113, 6, STEEL);
  pen.at({ x: 4, y: -350, scale: 0.98 }, () =>
    drawMascot(pen, MASKED_CAT, {
      arms: [ARMS.chest, ARMS.raised],
      legs: 'stand',
      eyes: 'sly',
      mouth: 'smirk',
      tilt: 0.05,
    }),
  );
}

function arcadeWinch(pen: Pen): void {
  const shell = gloss('#f0447c');
  pen.part(roundRect(-13, -40, 26, 44, 5), { material: SILVER, lift: 0.08 });
  cog(pen, -52, -58, 34, SILVER);
  cog(pen, 52, -58, 34, GOLD);
  pen.part('M-56 -80H56L28 -26H-28Z', { material: gloss('#38b8e8'), bevel: 12 });
  pen.wire('M-30 -24H30', 11, { lift: 0.12 });
  // The rotor arms begin at (130, -112), inside the area of the shell, which is drawn later and
  // hides where they are attached. The blurred ellipse behind the blade suggests spinning.
  pen.mirrored(0, () => {
    pen.wire('M130 -112H160V-170', 10, { material: SILVER });
    pen.fill(ellipse(154, -178, 36, 9), '#c8ecff70', { blur: 1.5 });
    pen.part(ellipse(156, -178, 32, 4.5), { material: SILVER, lift: 0.1 });
    bead(pen, 160, -180, 8, shell);
  });
  pen.part('M-150 -146H150Q156 -72 110 -68H-110Q-156 -72 -150 -146Z', { material: shell, bevel: 22 });
  pen.wire('M-150 -146H150', 18, { material: SILVER, lift: 0.1, bend: 0.05 });
  plate(pen, roundRect(-112, -124, 224, 40, 20), gloss('#40186c'), 5);
  // Odd positions are blue and even ones yellow, so with seven lamps the row begins and ends in
  // yellow.
  for (const [index, x] of spread(7, -88, 88).entries())
    lamp(pen, x, -104, 9, index % 2 ? '#58e8ff' : '#ffe060');
  pen.wire('M102 -152L96 -226', 8, { material: SILVER });
  pen.part('M76 -152Q102 -182 128 -152Z', { material: OBSIDIAN, lift: 0.1 });
  bead(pen, 95, -232, 18, gloss('#f02838'));
  pen.at({ y: -376, scale: 0.96 }, () =>
    drawMascot(pen, SPY_CORGI, { arms: [ARMS.chin, ARMS.down], legs: 'stand', eyes: 'calm', mouth: 'laugh' }),
  );
}

function banknote(pen: Pen, place: Place): void {
  pen.at(place, () => {
    plush(pen, 'M-26 -13Q0 -19 26 -13V13Q0 7 -26 13Z', '#6cd488', { bevel: 4, shadow: 3 });
    // The kit's circle returns a path string, so border and centre ring join into one path and
    // take a single stroke.
    pen.stroke(`M-20 -9Q0 -14 20 -9V7Q0 3 -20 7Z${circle(0, -3, 5.5)}`, '#1c7840', 1.6);
  });
}

/**
 * Drawn about an origin in the grip, so that the caller can place and tilt the gun at the hand.
 */
function moneyGun(pen: Pen): void {
  pen.wire('M0 26L4 -4', 18, { material: gloss('#d01830') });
  pen.part(roundRect(-18, -34, 78, 34, 9), { bevel: 9, lift: 0.14 });
  pen.part(roundRect(54, -38, 14, 42, 5), { material: gloss('#d01830') });
  gem(pen, 18, -17, 9, 8);
}

function hydraulicWinch(pen: Pen): void {
  pen.part(roundRect(-11, -40, 22, 44, 4), { material: SILVER, lift: 0.08 });
  pen.mirrored(0, () => {
    // A wide blurred jet with a narrower, shorter white core on top. Both start at y = -60, behind
    // the nozzle housing drawn at the end of this block, which reaches down to y = -48.
    pen.fill(swell('M142 -60V-6', leafWidth(18)), '#38d8ff', { blur: 4 });
    pen.fill(swell('M142 -60V-18', leafWidth(8)), '#fff', { blur: 1.5 });
    pen.wire('M100 -70L26 -26', 8, { material: SILVER, lift: 0.1 });
    pen.wire('M104 -72L66 -50', 17, { lift: 0.08 });
    pen.part('M116 -84H168L160 -48H124Z', { material: STEEL, bevel: 8 });
  });
  pen.part('M-56 -70H56L26 -18H-26Z', { material: OBSIDIAN, bevel: 10, lift: 0.14 });
  pen.part('M-184 -112H184L156 -70H70L54 -56H-54L-70 -70H-156Z', {
    material: OBSIDIAN,
    bevel: 10,
    lift: 0.16,
  });
  pen.wire('M-184 -112H184', 12, { lift: 0.12, bend: 0.05 });
  pen.mirrored(0, () => {
    for (const x of [56, 92, 128]) pen.wire(`M${x} -88h22`, 7, { material: NEON, lift: 0.2 });
    for (const [x, y] of [
      [150, -130],
      [122, -128],
      [138, -148],
    ] as const)
      coin(pen, { x, y, scale: 0.5 });
  });
  gem(pen, 0, -76, 22, 22, { material: AQUAMARINE, sides: 6 });
  pen.at({ x: -22, y: -290, scale: 0.76 }, () =>
    drawMascot(pen, BOSS_CAT, {
      arms: [ARMS.hugging, { elbow: [80, 140], wrist: [108, 128] }],
      legs: 'stand',
      eyes: 'calm',
      mouth: 'smirk',
      tilt: -0.08,
      // The gun's place is chosen to fit the wrist at (108, 128) set in the arms above, so a
      // change to that arm needs the same change here.
      holds: () => pen.at({ x: 116, y: 108, turn: -0.5 }, () => moneyGun(pen)),
    }),
  );
  for (const [x, y, turn] of [
    [140, -268, -0.8],
    [164, -306, -0.3],
    [122, -330, -1.2],
    [156, -372, 0.4],
    [168, -222, 0.5],
    [-160, -240, 0.6],
    [-166, -340, -0.5],
  ] as const)
    banknote(pen, { x, y, turn, scale: 0.85 });
}

function flyingSaucer(pen: Pen): void {
  // One outline serves twice: as the dark tinted back of the dome, painted before the riders, and
  // as the glass over them. That order puts the riders inside.
  const dome = 'M-152 -140C-176 -440 176 -440 152 -140Z';
  const cat: Mascot = {
    ...SPACE_CAT,
    ears: () => pen.mirrored(0, () => pointedEar(pen, SPACE_CAT.fur, '#ffb4dc')),
    // An empty function, because leaving the key out would keep whatever hat the spread brings
    // from SPACE_CAT.
    hat: () => {},
  };
  pen.fill(dome, pen.linear([0, -370], [0, -140], '#2c1470d8', '#8438d8d8'));
  for (const [x, y] of [
    [50, -326],
    [96, -300],
    [14, -344],
  ] as const)
    sparkle(pen, x, y, 11, '#e0b0ff');
  pen.at({ x: -50, y: -230, scale: 0.58 }, () =>
    drawMascot(pen, LION, {
      arms: [ARMS.down, ARMS.chest],
      legs: 'none',
      eyes: 'open',
      mouth: 'laugh',
      tilt: -0.06,
    }),
  );
  pen.at({ x: 78, y: -206, scale: 0.48 }, () =>
    drawMascot(pen, cat, {
      arms: [ARMS.chest, ARMS.raised],
      legs: 'none',
      eyes: ['happy', 'open'],
      mouth: 'smirk',
      tilt: 0.12,
    }),
  );
  glass(pen, dome, { tint: '#d8c8ff', band: 10, highlights: ['M-128 -250Q-108 -332 -40 -350'] });
  // The beam narrows from 68 wide to 16 and ends at y = 2, just past the bottom edge, so the light
  // runs out of the picture at the point where the rope leaves.
  pen.fill('M-34 -40H34L8 2H-8Z', pen.linear([0, -40], [0, 0], '#fff', '#e0a0ff'), { blur: 1.5 });
  pen.part(ellipse(0, -46, 52, 22), { lift: 0.1 });
  pen.part(ellipse(0, -84, 128, 42), { material: GALAXY });
  for (const { x, y } of stations('M-90 -68Q0 -42 90 -68', 5)) lamp(pen, x, y, 6, '#ffd860');
  // The upper edge sags to y = -135 in the middle and covers the foot of the dome and the riders'
  // lower parts. The hull also overlaps the belly disc, leaving the row of lamps below it in view.
  pen.part('M-150 -150Q0 -120 150 -150Q184 -136 190 -114C150 -56 -150 -56 -190 -114Q-184 -136 -150 -150Z', {
    material: SILVER,
    lift: 0.1,
    depth: 0.8,
  });
  pen.wire('M-151 -150Q0 -120 151 -150', 11, { lift: 0.14, bend: 0.05 });
  pen.wire('M-186 -112C-140 -58 140 -58 186 -112', 11, { lift: 0.12, bend: 0.05 });
  // Of seven gems, index 3 is the middle one and gets the larger size. Being odd it is amethyst,
  // while both ends are aquamarine.
  for (const [index, { x, y }] of stations('M-152 -120Q0 -86 152 -120', 7).entries()) {
    gem(pen, x, y, index === 3 ? 19 : 12, index === 3 ? 22 : 12, {
      material: index % 2 ? AMETHYST : AQUAMARINE,
    });
  }
}

export const STATIONS = { 1: woodenWinch, 2: arcadeWinch, 3: hydraulicWinch, 4: flyingSaucer };
