// Eight frames of precious stone, each with a beast or a figure of its own.
import {
  AMBER,
  AMETHYST,
  AQUAMARINE,
  bead,
  circle,
  DIAMOND,
  ellipse,
  FIRE,
  feather,
  flame,
  GOLD,
  gem,
  gloss,
  JADE,
  laurel,
  leafWidth,
  material,
  OBSIDIAN,
  PALE_GOLD,
  PEARL,
  type Pen,
  petalWidth,
  ROSE_GOLD,
  ROSE_QUARTZ,
  RUBY,
  royalRows,
  SAPPHIRE,
  SILVER,
  scroll,
  shrunk,
  sparkle,
  spread,
  star,
  strewn,
  swell,
  wing,
} from '../../kit/index.ts';
import { layer, pair } from '../../kit/motion/index.ts';
import { breaker, hornedDragonHead, lionHead } from '../../motifs/beasts.ts';
import { flap, float, pulse, rock } from '../../motifs/beat.ts';
import { phoenixBust, plume } from '../../motifs/birds.ts';
import { phoenixWing, scrollwork } from '../../motifs/finery.ts';
import { crystal, curledCloud, rose } from '../../motifs/flowers.ts';
import type { Livery } from '../../motifs/livery.ts';
import { leatherWing } from '../../motifs/night.ts';
import { crown, palmette, ribbonTail } from '../../motifs/regalia.ts';
import { blaze, dragonBody, dragonHead, dragonLeg } from '../../motifs/serpent-dragon.ts';
import { bubble, CRESCENT } from '../../props/nature.ts';
import { angel, fairy, queen } from './ladies.ts';
import {
  ARROWED,
  CHAMFERED,
  jewelledPlate,
  jewelledRing,
  LOBED,
  NOTCHED,
  PILL,
  POINTED,
  strung,
  WAVY,
} from './plates.ts';
import { type Design, LEFT, MIDDLE, RIGHT } from './stage.ts';

/**
 * The six colours of a material run from its darkest shade to its brightest light.
 */
const SNOW = material('#4c5878 #98a8c8 #dce4f4 #f8fbff #ffffff #ffffff');
const PLATINUM: Livery = { metal: SILVER, pale: SNOW, jewel: AQUAMARINE, accent: DIAMOND };

/**
 * This takes the wing's shape first and returns a drawing function, which is what a layer needs.
 * The shadow colour is set before the wing is drawn because it tints the shadows that follow.
 */
const seraphWing = (bone: string, length: number, fan: [number, number]) => (pen: Pen) => {
  pen.shadowColour = '#28407860';
  wing(pen, {
    bone,
    rows: royalRows(length, SNOW, DIAMOND, SNOW),
    fan,
    arm: { half: 5, material: PALE_GOLD },
  });
};

function aureole(pen: Pen): void {
  // Long and short rays alternate, reaching 58 and 46. The count of 24 is even, so the pattern
  // closes without two alike side by side.
  pen.around(0, 0, 24, index =>
    pen.part(`M-3 -30L0 ${index % 2 ? -46 : -58}L3 -30Z`, {
      material: PALE_GOLD,
      profile: 'chisel',
      lift: 0.14,
      shadow: 0,
    }),
  );
  // The disc is partly see-through and cannot fully hide the feet of the rays at radius 30. The
  // wire drawn last, 4 thick at radius 33, finishes the edge above them.
  pen.fill(circle(0, 0, 33), '#fff6d0a0');
  pen.wire(circle(0, 0, 33), 4, { material: PALE_GOLD, lift: 0.14 });
}

/**
 * The layers run from back to front: lower wings, upper wings, aureole, angel. The upper wings
 * flap at 0.06, the lower ones at 0.03 and with a delay, so the four do not move as one piece.
 */
const platinumAngel: Design = {
  light: '#c8e4ff',
  photo: LEFT,
  behind: [
    ...pair(
      MIDDLE,
      layer({ x: 24, y: 190 }, seraphWing('M0 0C50 -30 110 -10 170 -14', 108, [1.3, 0.05]), flap(0.03, 0.15)),
    ),
    ...pair(
      MIDDLE,
      layer({ x: 16, y: 140 }, seraphWing('M0 0C40 0 40 -66 116 -62', 124, [1, -0.16]), flap(0.06)),
    ),
    layer({ x: MIDDLE, y: 84 }, aureole, pulse(1.07)),
    layer(
      { x: MIDDLE, y: 252 },
      shrunk(0.98, pen => angel(pen, PALE_GOLD, PLATINUM)),
    ),
  ],
  plate(pen) {
    jewelledPlate(pen, ARROWED, '#44587c', PLATINUM);
    pen.at({ x: 622, y: 291, turn: -Math.PI / 2 }, () => palmette(pen, 50, PLATINUM));
  },
  ring(pen) {
    // The laurel goes under the ring, which covers its inner edge. The ring then swaps in silver
    // for the jewel and aquamarine for the accent, on a copy, so the angel and the plate keep the
    // plain livery.
    pen.mirrored(0, () => laurel(pen, 'M4 66C50 66 76 20 64 -24', 6, 28, { material: SNOW }));
    jewelledRing(pen, { ...PLATINUM, jewel: SILVER, accent: AQUAMARINE });
  },
  // The feather is 28 long and is moved back by 12, which brings the origin near its middle.
  mote: pen => pen.at({ x: -12 }, () => feather(pen, 28, 5, { material: SNOW, shadow: 0 })),
  gleams: true,
  motes: 'fall',
};

/**
 * The dragon wears sapphire as its metal, while the plate and ring use the silver livery below
 * with sapphire as the jewel. This sets the beast apart from the frame.
 */
const OCEAN: Livery = { metal: SAPPHIRE, pale: DIAMOND, jewel: AQUAMARINE, accent: AMBER };
const SEA_SILVER: Livery = { metal: SILVER, pale: DIAMOND, jewel: SAPPHIRE, accent: DIAMOND };
/**
 * It needs only the pen, so it can be handed as it stands to a layer or to strewn.
 */
const surf = (pen: Pen) => breaker(pen, AQUAMARINE, PEARL);

const waterDragon: Design = {
  light: '#48b0ff',
  photo: LEFT,
  behind: [
    layer(
      {},
      pen => {
        // The body's path is written with negative x and flipped. Its end at -560, 112 therefore
        // lands at 560, 112, next to the head's layer at 566, 112. Both layers float by 2, which
        // keeps the neck joined; change one and the other must follow.
        pen.at({ scale: [-1, 1] }, () =>
          dragonBody(
            pen,
            'M-110 170C-170 110 -230 170 -250 230S-330 290 -360 210S-440 150 -470 220S-640 290 -630 190C-626 140 -590 120 -560 112',
            25,
            OCEAN,
          ),
        );
      },
      float(2),
    ),
    layer({ x: 566, y: 112, scale: 0.64 }, pen => dragonHead(pen, OCEAN), rock(0.05), float(2)),
    layer(
      { x: 366, y: 104 },
      pen => {
        // The glow reaches full transparency at 40, the radius of its circle, so no hard edge
        // shows. The pearl's gem is drawn over it.
        pen.fill(circle(0, 0, 40), pen.radial(0, 0, 40, '#c0f4ff', '#60c8ff80', '#60c8ff00'));
        gem(pen, 0, 0, 17, 17, { material: SAPPHIRE, setting: SILVER, sides: 10 });
      },
      float(6, 0.3),
    ),
    layer(
      { x: 400, y: 254 },
      pen =>
        strewn(
          pen,
          [
            [-126, 0, 0.7],
            [-30, 2, 0.5],
            [74, 0, 0.74],
            [150, 2, 0.5],
          ],
          surf,
        ),
      float(2, 0.5),
    ),
  ],
  plate: pen => jewelledPlate(pen, WAVY, '#1040a8', SEA_SILVER),
  ring: pen => jewelledRing(pen, SEA_SILVER),
  before: [
    layer({ x: 622, y: 346, scale: [-0.9, 0.9] }, surf, rock(0.05)),
    layer({ x: 100, y: 362, scale: 0.56 }, surf, rock(0.06, 0.4)),
  ],
  mote: bubble,
  gleams: true,
  motes: 'rise',
};

const FLAMING: Livery = { metal: GOLD, pale: PALE_GOLD, jewel: RUBY, accent: AMBER };

const rubyPhoenix: Design = {
  light: '#ff5838',
  photo: RIGHT,
  behind: [
    layer(
      { x: 250, y: 214 },
      pen => {
        // The three tail plumes start almost at one point and spread out from there, and a later
        // plume lies over the earlier ones.
        for (const curve of [
          'M0 10C120 50 200 -90 330 -110',
          'M0 10C140 60 240 -40 380 -50',
          'M0 14C110 50 180 10 262 -4',
        ])
          plume(pen, curve, 17, FLAMING);
      },
      rock(0.02),
    ),
    ...pair(
      240,
      layer({ x: 16, y: 196 }, pen => phoenixWing(pen, FLAMING), flap(0.07)),
    ),
    layer({ x: 240, y: 216, scale: [-0.78, 0.78] }, pen => phoenixBust(pen, FLAMING), rock(0.025)),
  ],
  plate(pen) {
    // Seven flames fan out on either side of a half turn. The middle one is 86 long and the
    // outermost, at a turn of 0.9, about 63, which rounds off the fan. The plate follows and
    // covers their roots.
    for (const turn of spread(7, -0.9, 0.9))
      pen.at({ x: 150, y: 291, turn: Math.PI + turn }, () =>
        flame(pen, 86 - Math.abs(turn) * 26, 11, { material: FIRE, lift: 0.1 }),
      );
    jewelledPlate(pen, POINTED, '#98101c', FLAMING);
    gem(pen, 132, 291, 11, 14);
  },
  ring(pen) {
    // The extra turn of -0.3 slants the flames the same way round, as if the ring were spinning.
    // The ring comes after them to cover their feet.
    pen.around(0, 0, 18, () =>
      pen.at({ x: 52, turn: -0.3 }, () => flame(pen, 32, 7, { material: FIRE, lift: 0.12 })),
    );
    jewelledRing(pen, FLAMING);
  },
  mote: pen => blaze(pen, 20),
  gleams: true,
  motes: 'rise',
};

const TAWNY: Livery = { metal: GOLD, pale: PALE_GOLD, jewel: AMBER, accent: JADE };

function lionPaw(pen: Pen): void {
  pen.part(ellipse(0, -6, 30, 20), { lift: 0.06 });
  // The outer toes come first so that the inner two overlap them. Within each toe the claw is
  // drawn before the pad: it runs from y 10 to 22 and the pad ends at 14, so only the last 8
  // shows.
  for (const x of [-21, 21, -7, 7]) {
    pen.part(`M${x - 3.5} 10L${x} 22L${x + 3.5} 10Z`, { material: PEARL, shadow: 2 });
    pen.part(ellipse(x, 2, 8, 12), { lift: 0.12, shadow: 3 });
  }
}

/**
 * The head and crown sit in one group, so the pulse enlarges them together and the crown keeps its
 * place. The laurels and paws stay outside it, paired about x 400, where the head is centred.
 */
const amberLion: Design = {
  light: '#ffa828',
  photo: LEFT,
  behind: [
    ...pair(
      400,
      layer(
        { x: 70, y: 246 },
        pen => laurel(pen, 'M0 0C70 0 120 -30 130 -110', 8, 46, { lift: 0.08 }),
        rock(0.03),
      ),
    ),
    layer(
      { x: 400, y: 170 },
      [
        layer(
          {},
          shrunk(0.74, pen => lionHead(pen, TAWNY)),
        ),
        layer(
          { y: -58 },
          shrunk(0.42, pen => crown(pen, 5, { ...TAWNY, jewel: RUBY })),
        ),
      ],
      pulse(1.025),
    ),
  ],
  plate(pen) {
    // The ribbon is drawn before the plate, so whatever part of it the plate overlaps is hidden.
    pen.at({ x: 570, y: 296, scale: [0.6, 0.8] }, () => ribbonTail(pen, AMBER, GOLD));
    jewelledPlate(pen, CHAMFERED, '#8c3c08', TAWNY);
    gem(pen, 598, 291, 11, 17, { material: AMBER });
  },
  ring(pen) {
    pen.part(star(0, 0, 76, 58, 16), { profile: 'chisel', bevel: 10, lift: 0.1 });
    // This fill erases instead of painting, so its black is never seen. It opens the middle of the
    // star to radius 45 and must run before the ring is drawn, since it would also cut away any of
    // the ring within that circle.
    pen.fill(circle(0, 0, 45), '#000', { mode: 'destination-out' });
    jewelledRing(pen, TAWNY);
  },
  before: pair(400, layer({ x: 92, y: 238 }, lionPaw)),
  mote: pen => gem(pen, 0, 0, 6, 8, { material: AMBER, setting: null, sides: 6 }),
  gleams: true,
  motes: 'rise',
};

/**
 * Jade and gold trade places between these two liveries: the dragons are jade with gold jewels,
 * the plate and ring gold with jade jewels.
 */
const EMERALD: Livery = { metal: JADE, pale: PALE_GOLD, jewel: GOLD, accent: RUBY };
const EMERALD_GOLD: Livery = { metal: GOLD, pale: PALE_GOLD, jewel: JADE, accent: PEARL };

const jadeDragons: Design = {
  light: '#38e090',
  photo: [MIDDLE, 184],
  behind: [
    layer(
      { x: MIDDLE, y: 184 },
      pen => {
        // The turns sweep over the top from -2.9 to -0.24. The power binds tighter than the
        // product, so only the sine is raised: the flames at the ends are about 80 long, the
        // middle one 114, and the fourth power keeps the tall ones close to the centre.
        for (const turn of spread(11, -2.9, -0.24))
          pen.at({ turn }, () => flame(pen, 80 + 34 * Math.sin(-turn) ** 4, 15, { lift: 0.14 }));
      },
      pulse(1.05),
    ),
    ...pair(
      MIDDLE,
      layer(
        { x: 200, y: 250 },
        [
          layer({}, pen => {
            // The flip moves the path's end from 6, -130 to -6, -130, where the head's layer at
            // -14, -136 meets it. The leg is drawn outside the flip, so its place is given in
            // unflipped coordinates.
            pen.at({ scale: [-1, 1] }, () =>
              dragonBody(
                pen,
                'M-84 -130C-130 -70 -60 -50 -84 20C-96 80 -10 80 -30 0C-40 -40 20 -10 24 -50C26 -80 -20 -90 6 -130',
                20,
                EMERALD,
              ),
            );
            pen.at({ x: -26, y: -54, turn: 0.7, scale: 0.42 }, () => dragonLeg(pen, EMERALD));
          }),
          layer({ x: -14, y: -136, turn: -0.25, scale: 0.5 }, pen => dragonHead(pen, EMERALD), rock(0.06)),
        ],
        float(2),
      ),
    ),
  ],
  plate(pen) {
    jewelledPlate(pen, NOTCHED, '#066040', EMERALD_GOLD);
    // Distances here are measured from the axis, so each row yields two clouds, one on either side
    // of the middle.
    pen.mirrored(MIDDLE, () =>
      strewn(
        pen,
        [
          [78, 240, 0.42],
          [196, 336, 0.46],
        ],
        () => curledCloud(pen, { material: PALE_GOLD }),
      ),
    );
  },
  ring: pen => jewelledRing(pen, EMERALD_GOLD, 12),
  mote: pen => bead(pen, 0, 0, 5, JADE),
  gleams: true,
  motes: 'rise',
};

const STEEL = material('#0c0a18 #38345c #7874a4 #b8b4dc #ecebff #ffffff');
const NIGHT: Livery = { metal: OBSIDIAN, pale: STEEL, jewel: AMETHYST, accent: ROSE_QUARTZ };
/**
 * The matte finish and very dark first shades keep the wing's skin dull, so the steel bones stand
 * out against it.
 */
const DUSK = material('#040208 #0c0616 #160a28 #281044 #7030b8 #e0b0ff', 'matte');

/**
 * The wings, the row of flames and the head all use x 384 as their centre, so move them together.
 * The flames are listed from the outermost inwards, growing from 0.5 to full size, and the larger
 * ones overlap the smaller.
 */
const blackDragon: Design = {
  light: '#a848ff',
  photo: LEFT,
  behind: [
    ...pair(
      384,
      layer(
        { x: 40, y: 230 },
        pen =>
          leatherWing(pen, {
            shoulder: [0, 0],
            wrist: [104, -156],
            tips: [
              [254, -130],
              [240, -50],
              [190, 6],
              [100, 20],
            ],
            skin: DUSK,
            bones: STEEL,
            half: 4.6,
          }),
        flap(0.05),
      ),
    ),
    layer(
      { x: 384, y: 254 },
      pen =>
        pen.mirrored(0, () =>
          strewn(
            pen,
            [
              [150, 0, 0.5],
              [108, 0, 0.75],
              [62, 0, 1],
            ],
            () => blaze(pen, 84, AMETHYST),
          ),
        ),
      pulse(1.05),
    ),
  ],
  plate(pen) {
    // The amethyst crystal is the third and largest, so it stands in front of the two obsidian
    // ones. The plate is drawn later and covers whatever of them reaches under it.
    strewn(
      pen,
      [
        [580, 310, 0.8, 2],
        [580, 270, 0.9, 1],
        [584, 292, 1.15, 1.5],
      ],
      (_, index) => crystal(pen, 80, 13, index === 2 ? AMETHYST : OBSIDIAN),
    );
    // Eleven spikes from x 230 to 560 stand 33 apart and are 24 wide, leaving gaps of 9. They hang
    // down to y 354, and the plate drawn next overlaps their bases.
    for (const x of spread(11, 230, 560))
      pen.part(`M${x - 12} 330L${x} 354L${x + 12} 330Z`, { material: STEEL, profile: 'chisel' });
    // Steel replaces obsidian as the metal here and on the ring, by way of copies; the head still
    // gets the unchanged livery.
    jewelledPlate(pen, ARROWED, '#281440', { ...NIGHT, metal: STEEL, pale: AMETHYST });
  },
  ring(pen) {
    // Each spike's tip is at x 6, off its centre line, so all ten lean the same way round.
    pen.around(0, 0, 10, () =>
      pen.part('M-12 -56Q0 -66 6 -82Q10 -66 12 -56Z', { material: STEEL, profile: 'chisel' }),
    );
    jewelledRing(pen, { ...NIGHT, metal: STEEL, jewel: OBSIDIAN, accent: AMETHYST }, 10);
  },
  before: [
    layer(
      { x: 384, y: 158 },
      shrunk(0.84, pen => hornedDragonHead(pen, NIGHT)),
      float(3),
    ),
  ],
  mote: pen => blaze(pen, 20, AMETHYST),
  gleams: true,
  motes: 'rise',
};

const COURT: Livery = { metal: ROSE_GOLD, pale: PALE_GOLD, jewel: ROSE_QUARTZ, accent: PEARL };

function cameo(pen: Pen): void {
  const oval = ellipse(0, 0, 78, 98);
  // The 41 pearls lie on an oval about 617 round, so they stand 15 apart and are 13 wide. If the
  // oval grows, the count has to grow with it.
  strung(pen, ellipse(0, 0, 88, 108), 41, () => bead(pen, 0, 0, 6.5));
  pen.fill(oval, pen.radial(-10, -10, 110, '#b84868', '#4c1028'));
  // The clip keeps the queen inside the oval. The frame's wire comes last and straddles the same
  // edge, hiding the cut.
  pen.clipped(oval, () => pen.at({ x: -8, y: 2, scale: 0.8 }, () => queen(pen, COURT)));
  pen.wire(oval, 9, { material: ROSE_GOLD, lift: 0.12 });
}

function courtFan(pen: Pen): void {
  // Blades shorten by 7 each as the fan rises, from 196 to 161, and each lies over the one before.
  for (const [index, turn] of spread(6, -0.1, -1).entries())
    pen.at({ turn }, () => {
      pen.part(swell(`M0 0H${196 - index * 7}`, petalWidth(20)), {
        material: ROSE_GOLD,
        bevel: 4,
        lift: 0.08,
      });
      // The pink inlay stops 7 short of the blade's tip and is narrower, which leaves a metal rim.
      // Its length and the gem's place shrink by the same 7 per blade, so the rim and the gem keep
      // their distance from the tip.
      pen.part(swell(`M20 0H${189 - index * 7}`, petalWidth(14)), {
        material: gloss('#f8b8c4'),
        depth: 0.5,
        shadow: 1,
      });
      gem(pen, 166 - index * 7, 0, 8, 6, { material: ROSE_QUARTZ, setting: ROSE_GOLD });
    });
}

const copperQueen: Design = {
  light: '#ffa890',
  photo: LEFT,
  behind: pair(396, layer({ x: 10, y: 240 }, courtFan, rock(0.025))),
  plate(pen) {
    // The two scrolls mirror each other about y 291: side 1 starts at 299 and side -1 at 283, with
    // opposite turns and flips. The gem drawn after the plate covers part of their start.
    for (const side of [1, -1])
      pen.at({ x: 596, y: 291 + side * 8, turn: -side * 0.1, scale: [1, -side] }, () =>
        scroll(pen, 130, 4.5, { material: ROSE_GOLD }),
      );
    jewelledPlate(pen, LOBED, '#7c2840', COURT);
    // Each garland is 114 wide and the starts are 114 apart, so one ends where the next begins,
    // the last at 572. A control point 34 down makes the pearls sag by half of that, 17.
    for (const x of [230, 344, 458]) strung(pen, `M${x} 336q57 34 114 0`, 15, () => bead(pen, 0, 0, 4));
    gem(pen, 602, 291, 10, 13, { material: ROSE_QUARTZ, setting: ROSE_GOLD });
  },
  ring(pen) {
    jewelledRing(pen, COURT, 12);
    // The crown comes after the ring so that it sits on the top edge.
    pen.at({ y: -54, scale: 0.3 }, () => crown(pen, 3, COURT));
  },
  before: [
    layer({ x: 396, y: 140 }, cameo, float(2)),
    ...pair(
      396,
      layer({ x: 70, y: 232 }, pen =>
        strewn(
          pen,
          [
            [34, 10, 0.16],
            [0, 0, 0.25],
          ],
          (_, index) => rose(pen, index ? ROSE_QUARTZ : ROSE_GOLD),
        ),
      ),
    ),
  ],
  mote: pen => bead(pen, 0, 0, 5),
  gleams: true,
  motes: 'fall',
};

const LAVENDER = material('#342468 #7860c0 #b8a4f0 #e4d8ff #faf6ff #ffffff');
const MOONLIT: Livery = { metal: SILVER, pale: DIAMOND, jewel: LAVENDER, accent: AQUAMARINE };

/** Milky stone in which the colours of the rainbow swim. */
function opal(pen: Pen, path: string, reach: number): void {
  // The pearl gives the relief and shading. The colours are then multiplied over it, so pale parts
  // take the tint and dark ones stay dark.
  pen.part(path, { material: PEARL, lift: 0.12, depth: 0.7 });
  // The gradient runs corner to corner through the origin, so the reach should suit the shape's
  // size. Beyond its ends the first and last colours simply continue.
  pen.fill(
    path,
    pen.linear(
      [-reach, -reach],
      [reach, reach],
      '#ffb8ec',
      '#a8ecff',
      '#c8ffdc',
      '#fff0b8',
      '#ffb8e4',
      '#b8b0ff',
      '#98f4f0',
    ),
    { mode: 'multiply' },
  );
  // The rim grows with the stone: about 2 thick for a reach of 14, about 4.2 for 80.
  pen.wire(path, reach / 30 + 1.5, { material: SILVER, lift: 0.14, shadow: 1 });
}

function fairyWings(pen: Pen): void {
  // The lowest and shortest wing comes first, and the two longer ones are laid over it.
  for (const [turn, length] of [
    [0.55, 92],
    [-0.1, 138],
    [-0.65, 126],
  ] as const)
    pen.at({ turn }, () => {
      // Taking 1 - share runs the leaf's profile backwards along the spine, so what would be the
      // width near the root falls near the tip.
      opal(
        pen,
        swell(`M0 0Q${length / 2} -4 ${length} -22`, share => leafWidth(length / 6)(1 - share)),
        length * 0.5,
      );
      pen.at({ x: 6, y: 2 }, () => scroll(pen, length * 1.15, 1.3, { material: SILVER, shadow: 1 }));
    });
}

/**
 * The moon lies at the back, then the wings, then the fairy, so her body covers the wing roots.
 * Along the string of stars large and small alternate, beginning with a large one.
 */
const moonFairy: Design = {
  light: '#b8e0ff',
  photo: LEFT,
  behind: [
    layer({ x: 470, y: 140, scale: 1.1 }, pen => opal(pen, CRESCENT, 80)),
    layer({ x: 498, y: 128 }, fairyWings, flap(0.09)),
    layer({ x: 486, y: 202, scale: 0.86 }, pen => fairy(pen, LAVENDER, AQUAMARINE)),
    layer(
      {},
      pen =>
        strung(pen, 'M170 200C190 130 270 150 336 96', 6, index =>
          pen.part(star(0, 0, index % 2 ? 9 : 17, index % 2 ? 3 : 5, 4), {
            material: PALE_GOLD,
            profile: 'chisel',
            lift: 0.16,
          }),
        ),
      float(4),
    ),
  ],
  plate(pen) {
    // The scrollwork goes under the plate and the small clouds over it, so the plate's edge is
    // dressed from both sides.
    pen.at({ x: 214, y: 246 }, () => scrollwork(pen, 150, SILVER));
    jewelledPlate(pen, PILL, '#403890', MOONLIT);
    strewn(
      pen,
      [
        [590, 322, 0.6],
        [600, 256, 0.44],
      ],
      () => curledCloud(pen, { material: LAVENDER }),
    );
  },
  ring(pen) {
    jewelledRing(pen, MOONLIT);
    // Four opals sit a quarter turn apart on top of the ring. Their reach of 14 equals the taller
    // half of the oval, so the colours span the whole stone.
    pen.around(0, 0, 4, () => pen.at({ y: -60 }, () => opal(pen, ellipse(0, 0, 10, 14), 14)));
  },
  mote: pen => sparkle(pen, 0, 0, 13, '#c0e8ff'),
  gleams: true,
  motes: 'rise',
};

/**
 * These ids must differ from those of the other collections, because they are all merged into one
 * record.
 */
export const JEWELLED = {
  '17_bach_kim': platinumAngel,
  '18_sapphire': waterDragon,
  '19_ruby': rubyPhoenix,
  '20_ho_phach': amberLion,
  '21_luc_bao': jadeDragons,
  '22_obsidian': blackDragon,
  '23_dong_hong': copperQueen,
  '24_opal': moonFairy,
};
