// The five royal frames.

import { ROYAL_HOLE } from '../../../app/common/honour/shipped-frames.ts';
import {
  AMBER,
  AMETHYST,
  AQUAMARINE,
  along,
  bead,
  cabochon,
  circle,
  DIAMOND,
  ellipse,
  type FeatherRow,
  facets,
  feather,
  flame,
  GOLD,
  gem,
  heart,
  hornWidth,
  IVORY,
  JADE,
  leaf,
  leafWidth,
  type Material,
  material,
  matte,
  mix,
  PALE_GOLD,
  PEARL,
  type Pen,
  petalWidth,
  plate,
  ROSE_GOLD,
  ROSE_QUARTZ,
  RUBY,
  ring,
  royalRows,
  SAPPHIRE,
  scroll,
  spread,
  star,
  stations,
  swell,
  TURN,
  WINE,
  wing,
} from '../../kit/index.ts';
import { sway } from '../../kit/motion/index.ts';
import { eagleBust, phoenixBust, plume } from '../../motifs/birds.ts';
import { crystal, curledCloud, rose } from '../../motifs/flowers.ts';
import type { Livery } from '../../motifs/livery.ts';
import {
  beading,
  cartouche,
  crown,
  grown,
  halo,
  lily,
  palmette,
  ribbonTail,
  SHIELD,
} from '../../motifs/regalia.ts';
import { blaze, dragonBody, dragonHead, dragonLeg } from '../../motifs/serpent-dragon.ts';
import { type Design, hovering, type Layer, LOOP_SECONDS, type Room, wings } from './design.ts';

/**
 * The band starts at the edge of the hole and is 50 wide. drawLayers clears whatever lies behind
 * the ring out to 22 past the hole, so that cut ends under the band; a band narrower than 22 would
 * bare it.
 */
const RING = { x: 0, y: 0, inner: ROYAL_HOLE.r, outer: ROYAL_HOLE.r + 50 };

/**
 * drawLayers finds the ring by the name `vong` and clears the photo area only in layers listed
 * before it. Under another name nothing would be cleared, and wings or flames could show on the
 * photo.
 */
const ringLayer = (draw: (pen: Pen) => void): Layer => ({ name: 'vong', draw, shineAt: 0.3 });

/** The calm plate, and a stone at each of its ends. */
function namePlate(
  { name }: Room,
  face: Material,
  { metal, accent }: Livery,
  over?: (pen: Pen) => void,
): Layer {
  return {
    name: 'bang-ten',
    draw(pen) {
      // The plate is grown past the name box, which leaves a margin between the name and the metal
      // rim.
      plate(pen, cartouche(grown(name, 14, 10), 36), face, 12, metal);
      // The stones are placed from half the width on either side of x 0, so they sit at the ends
      // of the plate only while the name box is centred on the hole.
      pen.mirrored(0, () =>
        gem(pen, name.width / 2 + 48, name.y + name.height / 2, 13, 18, { material: accent, setting: metal }),
      );
      // Extras are painted last and into the same layer, so they lie over the plate and its
      // stones.
      over?.(pen);
    },
  };
}

/**
 * Wings, tail and bust all come before the ring, so they tuck under it and are cleared from the
 * photo. The talons have to lie over the plate, so they are drawn with it instead of with the
 * bird.
 */
export function blackEagle(room: Room): Design {
  const night = material('#020204 #0a0a10 #181822 #2c2c3c #585c78 #d0d8f0');
  const livery: Livery = { metal: GOLD, pale: night, jewel: night, accent: AMBER };
  // The rows get shorter but denser, from 15 feathers of up to 215 to 17 of up to 76. Only the
  // longest row is inlaid.
  const rows: FeatherRow[] = [
    { count: 15, lengths: [120, 215], half: 25, material: GOLD, inlay: night, lift: 0.12 },
    { count: 16, lengths: [84, 140], half: 19, material: night, lift: 0.2 },
    { count: 17, lengths: [50, 76], half: 13, material: GOLD, lift: 0.1 },
  ];
  // The leaves go down first, so the toes cover their roots. Toes reach along x before turning, so
  // a turn of 1.55, about a quarter, points almost straight down; that middle toe is drawn last
  // and lies over its neighbours.
  const talon = (pen: Pen) => {
    for (const turn of spread(5, -2.3, -0.9))
      pen.at({ turn }, () => leaf(pen, 62, 12, { material: night, lift: 0.2 }));
    for (const turn of [1, 2.1, 1.55])
      pen.at({ turn }, () => {
        // The claw starts at x 26, so the first bead, at 24, hides its root.
        pen.part(swell('M26 0Q44 -2 54 8', hornWidth(8)), { material: IVORY });
        for (const x of [24, 14, 4]) bead(pen, x, 0, 10, GOLD);
      });
  };
  return {
    light: '#ffc040',
    sparkles: [
      [-420, -400],
      [0, 386],
      [400, -150],
      [-70, -400],
      [204, 322],
      [-236, 0],
    ],
    layers: [
      ...wings(
        pen =>
          wing(pen, {
            bone: 'M226 10C220 -170 130 -290 330 -320',
            rows,
            fan: [1.2, -0.62],
            arm: { half: 20 },
          }),
        [150, -160],
      ),
      {
        name: 'de',
        draw: pen =>
          pen.mirrored(0, () => {
            // Each feather starts lower and nearer the middle than the one before, and is shorter:
            // the first is 290 long from (120, 200), the seventh 188 long from (36, 260). The
            // later, inner ones lie on top.
            for (const [index, turn] of spread(7, 0.05, 0.72).entries()) {
              pen.at({ x: 120 - index * 14, y: 200 + index * 10, turn: turn + 0.12 }, () =>
                feather(pen, 290 - index * 17, 25, { inlay: night, lift: 0.12 }),
              );
            }
            pen.at({ x: 200, y: 206, turn: -0.7, scale: [1, -1] }, () => scroll(pen, 300, 9));
          }),
      },
      {
        name: 'vuong-mien',
        moves: hovering(3),
        shineAt: 1.2,
        draw: pen => {
          // The livery's pale is the same near-black as the plumage, so the bust gets a lighter
          // one to stand out. The crown below swaps its jewel for ruby for the same reason.
          pen.at({ x: 6, y: -272, scale: 1.22 }, () =>
            eagleBust(pen, { ...livery, pale: material('#08080c #1c1c28 #3a3a50 #686c8c #b0b8d8 #ffffff') }),
          );
          pen.at({ x: 8, y: -446, turn: 0.1, scale: 0.44 }, () => crown(pen, 5, { ...livery, jewel: RUBY }));
        },
      },
      ringLayer(pen => {
        // The spikes go down before the ring, which then covers whatever part of them reaches into
        // its band.
        pen.around(0, 0, 36, () => pen.part('M250 -14L284 0L250 14Z', { profile: 'chisel', lift: 0.1 }));
        ring(pen, { ...RING, enamel: night, stones: [AMBER], studs: 12, leaves: 4 });
        pen.at({ y: -256, scale: 0.8 }, () => plate(pen, SHIELD, night, 11));
        gem(pen, 0, -258, 18, 24, { material: AMBER });
      }),
      namePlate(room, night, livery, pen => {
        pen.mirrored(0, () => pen.at({ x: 140, y: 240, scale: 0.9 }, () => talon(pen)));
        // Night leaves and a night jewel would be lost against the night plate, so both are
        // replaced. The height is counted from the floor, which keeps the ornament tied to the
        // lowest row that may be drawn.
        pen.at({ y: room.floor - 42 }, () => palmette(pen, 40, { ...livery, pale: PALE_GOLD, jewel: AMBER }));
      }),
    ],
  };
}

/**
 * Only the two rings of fire lie behind the ring and are cleared from the photo. Dragons, crown
 * and clouds come after it, so their own coordinates must keep them off the hole. The dragons turn
 * by 0.014, less than half the usual beat, as their long bodies reach far from the pivot.
 */
export function fireDragon(room: Room): Design {
  const scales = material('#240002 #70060c #c01418 #f04024 #ff9c58 #fff4d8');
  // The dragon wears its scales where the regalia wear gold, hence two liveries; passing the wrong
  // one would give a golden dragon or a scaly crown.
  const beast: Livery = { metal: scales, pale: PALE_GOLD, jewel: GOLD, accent: AMBER };
  const livery: Livery = { metal: GOLD, pale: PALE_GOLD, jewel: RUBY, accent: RUBY };
  // Only the right-hand dragon is drawn; `wings` adds its mirror image. The body path ends at
  // (270, -338) and the head is set close by, at (256, -356), so it must be drawn after the body
  // to cover the neck's end.
  const dragon = (pen: Pen) => {
    dragonBody(
      pen,
      'M400 268C330 330 250 250 290 170C330 90 420 70 392 -30C370 -110 290 -120 320 -200C350 -270 340 -320 270 -338',
      45,
      beast,
    );
    pen.at({ x: 330, y: -150, turn: 1.35, scale: 0.9 }, () => dragonLeg(pen, beast));
    pen.at({ x: 346, y: 100, turn: 0.9, scale: 0.78 }, () => dragonLeg(pen, beast));
    pen.at({ x: 256, y: -356, turn: -0.12, scale: 1.02 }, () => dragonHead(pen, beast));
  };
  // The phase, 0 or 1, keeps the two layers' names apart and sets the second half a beat behind
  // the first. A beat lasts a quarter of the loop, one second; it has to fit a whole number of
  // times, or the fire would jump where the loop restarts.
  const fire = (phase: number): Layer => ({
    name: `lua-${phase + 1}`,
    pivot: [0, 0],
    moves: [sway(LOOP_SECONDS / 4, { scale: 1.025 }, phase / 2)],
    draw: pen =>
      pen.mirrored(0, () => {
        // Flames stand 0.36 apart, so the shift of 0.18 puts those of the second layer midway
        // between those of the first.
        for (const turn of spread(6, 0.3 + phase * 0.18, 2.1 + phase * 0.18)) {
          // The outer turn carries a flame round the ring, and the inner one takes back three
          // tenths of it, so low flames lean upwards instead of pointing straight out: at 2.1 a
          // flame ends up turned by 1.47. The layer in front has the shorter flames, which leaves
          // the tall ones visible behind.
          pen.at({ turn }, () => pen.at({ y: -240, turn: -turn * 0.3 }, () => blaze(pen, phase ? 96 : 136)));
        }
      }),
  });
  return {
    light: '#ff6a20',
    sparkles: [
      [0, -400],
      [-390, -20],
      [204, 296],
      [300, -450],
      [-204, 296],
      [236, 0],
    ],
    layers: [
      fire(0),
      fire(1),
      ringLayer(pen => ring(pen, { ...RING, enamel: WINE, stones: [RUBY, AMBER], studs: 16 })),
      ...wings(dragon, [290, 200], 0.014),
      {
        name: 'vuong-mien',
        moves: hovering(),
        shineAt: 1.2,
        // The blaze is the backdrop, so it comes first; the pearl lies on it, and the crown is
        // drawn over both.
        draw: pen => {
          pen.at({ y: -384 }, () => blaze(pen, 128));
          cabochon(pen, 0, -398, 26, { material: PEARL });
          pen.at({ y: -218, scale: [0.9, 0.78] }, () => crown(pen, 7, livery));
        },
      },
      {
        name: 'de',
        draw: pen =>
          pen.mirrored(0, () => {
            pen.at({ x: 226, y: 326, scale: 1.05 }, () => curledCloud(pen, { material: GOLD }));
            pen.at({ x: 96, y: 356, scale: 0.72 }, () => curledCloud(pen, { material: PALE_GOLD }));
          }),
      },
      namePlate(room, WINE, livery, pen => pen.at({ y: room.floor - 42 }, () => palmette(pen, 40, livery))),
    ],
  };
}

/**
 * The ring is the first layer here, so drawLayers clears nothing behind it. Ribbons, garlands and
 * crown lie over the ring and must stay off the photo by their own coordinates.
 */
export function rubyRose(room: Room): Design {
  const red = material('#20000a #600418 #a80c2c #e42448 #ff6c80 #ffd8dc', 'matte');
  const blush = material('#701034 #c03c6c #f078a0 #ffaac4 #ffd8e4 #ffffff', 'matte');
  const livery: Livery = { metal: ROSE_GOLD, pale: PEARL, jewel: RUBY, accent: RUBY };
  const gilt = { material: ROSE_GOLD, lift: 0.08 };
  // Each entry of `leaves` is the direction of one leaf. Leaves are 1.75 radii long and drawn
  // first, so the rose hides their roots: at radius 86 they are 150.5 long and show for about 64.
  // The rose is scaled as if drawn at radius 100. Its x doubles as its turn, so roses differ from
  // each other yet come out the same on each run.
  const bloom = (pen: Pen, x: number, y: number, radius: number, petals: Material, leaves: number[] = []) => {
    for (const turn of leaves)
      pen.at({ x, y, turn }, () => feather(pen, radius * 1.75, radius * 0.36, { ...gilt, inlay: JADE }));
    pen.at({ x, y, turn: x, scale: radius / 100 }, () => rose(pen, petals, PALE_GOLD));
  };
  // The scrolls are the stems, so they go down first and the roses cover where they cross. The
  // biggest rose comes last and overlaps the others. `wings` mirrors the whole garland.
  const garland = (pen: Pen) => {
    pen.at({ x: 250, y: 60, turn: -0.8 }, () => scroll(pen, 420, 10, gilt));
    pen.at({ x: 250, y: -80, turn: -1.15 }, () => scroll(pen, 400, 9, gilt));
    pen.at({ x: 150, y: -220, turn: -0.95 }, () => scroll(pen, 300, 8, gilt));
    // The beads run straight down to y 60, and the gem at 88 hangs from the end of the string;
    // move them together.
    for (const { x, y } of stations('M426 -66V60', 9)) bead(pen, x, y, 8);
    gem(pen, 426, 88, 14, 24, { setting: ROSE_GOLD, sides: 6 });
    bloom(pen, 212, -196, 44, blush, [-1.3, 0.1]);
    bloom(pen, 280, -96, 58, red, [-0.9]);
    bloom(pen, 296, 26, 48, blush, [-0.3, 0.5]);
    bloom(pen, 286, 150, 86, red, [-0.5, 0.35, 0.9]);
  };
  return {
    light: '#ff6c9c',
    sparkles: [
      [0, -400],
      [-426, 84],
      [280, -110],
      [-120, -330],
      [204, 290],
      [-300, 120],
    ],
    layers: [
      ringLayer(pen => {
        // The pearls are centred 6 outside the ring and painted first, so the ring covers any part
        // that reaches inward.
        beading(pen, 0, 0, RING.outer + 6, 9, PEARL);
        ring(pen, { ...RING, metal: ROSE_GOLD, enamel: ROSE_QUARTZ, stones: [RUBY, PEARL], studs: 16 });
      }),
      {
        name: 'de',
        draw: pen =>
          pen.mirrored(0, () =>
            pen.at({ x: 170, y: 300, turn: 0.08, scale: [1.25, 0.9] }, () =>
              ribbonTail(pen, ROSE_QUARTZ, ROSE_GOLD),
            ),
          ),
      },
      ...wings(garland, [240, 200], 0.014),
      {
        name: 'vuong-mien',
        moves: hovering(),
        shineAt: 1.2,
        draw: pen => {
          pen.mirrored(0, () => {
            // The outer, smaller lily is drawn before the larger one beside it, and the single
            // lily on the axis after both, so the overlaps build towards the middle.
            for (const [turn, size] of [
              [0.62, 0.8],
              [0.34, 1.1],
            ] as const)
              pen.at({ turn }, () =>
                pen.at({ y: -260, scale: size }, () => {
                  lily(pen, gilt);
                  gem(pen, 0, -52, 9, 15, { setting: ROSE_GOLD });
                  bead(pen, 0, -104, 9);
                }),
              );
          });
          pen.at({ y: -400, scale: 0.85 }, () => lily(pen, gilt));
          pen.at({ y: -366 }, () => {
            // The heart is a closed curve, so its last point falls on its first; dropping it gives
            // `facets` each corner once.
            const outline = along(heart(0, 0, 74), 15).slice(0, -1);
            // The setting goes under the stone, and the pearls, on a slightly larger heart, go
            // over its rim.
            pen.wire(heart(0, 0, 78), 20, { ...gilt, lift: 0.14 });
            facets(pen, outline, RUBY);
            for (const [x, y] of along(heart(0, 0, 80), 31)) bead(pen, x, y, 6.5);
          });
          pen.mirrored(0, () => bloom(pen, 72, -256, 36, blush, [0.15]));
          // The red rose follows the mirrored pair, as it has to overlap both.
          bloom(pen, 0, -266, 52, red);
        },
      },
      namePlate(room, material('#b0607c #e8a8bc #ffdce6 #fff0f4 #fffafc #ffffff', 'gloss'), livery, pen => {
        pen.mirrored(0, () => {
          bloom(pen, 206, 236, 38, blush);
          pen.at({ x: 12, y: room.floor - 24, turn: 0.05 }, () =>
            feather(pen, 76, 12, { ...gilt, inlay: JADE }),
          );
        });
        // This covers the spot where the two leaves meet at the axis.
        bloom(pen, 0, room.floor - 26, 24, red);
      }),
    ],
  };
}

/** A praying figure of platinum, 190 high above the origin. */
function statuette(pen: Pen, metal: Material): void {
  // The origin is at the feet and the figure is painted from back to front: wings, robe, hair,
  // then face. Moving a step changes what covers what.
  const look = { material: metal, lift: 0.12 };
  pen.mirrored(0, () =>
    wing(pen, {
      bone: 'M10 -70C30 -100 40 -140 84 -150',
      rows: royalRows(92, metal, SAPPHIRE, PEARL).map(row => ({ ...row, count: 10, shadow: 3 })),
      fan: [1, -0.5],
      arm: { ...look, half: 7 },
    }),
  );
  pen.mirrored(0, () => {
    // Folds go from the outside in, so the middle ones lie on top. Each starts at a sixth of its
    // foot's distance from the axis: the one ending at 52 starts at about 8.7, which gathers the
    // robe at the top and spreads it below.
    for (const x of [52, 34, 12])
      pen.part(swell(`M${x / 6} -110Q${x / 2} -50 ${x} 4`, petalWidth(15)), { ...look, material: PEARL });
  });
  // The gold oval is larger than the face painted over it later, and what is left showing round
  // the edge reads as hair.
  pen.part(ellipse(0, -138, 27, 31), { material: PALE_GOLD, lift: 0.08 });
  pen.mirrored(0, () => pen.part(swell('M16 -116C44 -90 34 -66 2 -90', leafWidth(11)), look));
  pen.part(swell('M0 -82V-112', leafWidth(7)), { material: IVORY });
  pen.part(ellipse(0, -136, 18, 21), { material: matte('#fff0e4') });
  pen.mirrored(0, () => {
    // These locks come after the face because they lie over its sides.
    pen.part(swell('M-2 -160Q24 -158 22 -122', leafWidth(8)), { material: PALE_GOLD, lift: 0.1, shadow: 1 });
    // The first stroke stays clear of the axis and becomes a pair of eyes; the second starts on
    // it, so its mirrored halves join into one mouth.
    pen.stroke('M4 -135q4 4 9 0M0 -123q2 0 4 -2', '#9a6450', 1.5);
  });
}

/**
 * Three pairs of wings are stacked from the lowest to the highest, all behind the ring. The lower
 * two carry names of their own because layer names become file names, and their phases of 0.2 and
 * 0.1 stagger the beat so the pairs don't move as one.
 */
export function platinumAngel(room: Room): Design {
  const platinum = material('#28304c #68789c #b4c0dc #e8eefa #ffffff #ffffff');
  const livery: Livery = { metal: platinum, pale: PEARL, jewel: SAPPHIRE, accent: SAPPHIRE };
  const down = material('#5c74b4 #9cb4e4 #d4e4fc #f4f8ff #ffffff #ffffff', 'gloss');
  // Everything is set in proportion to one length, so the three pairs keep the same build. A
  // length of 200 gives an outer row of 100 to 200 with a half-width of 25, and an inner row of 44
  // to 76. The result is a draw function for `wings`.
  const pinion = (bone: string, length: number, count: number, fan: [number, number]) => (pen: Pen) => {
    // Each layer is painted by its own `paint` call, so a draw function that wants a tinted shadow
    // sets it before its first shape.
    pen.shadowColour = '#14286c90';
    wing(pen, {
      bone,
      fan,
      arm: { material: platinum, half: 13 },
      rows: [
        {
          count,
          lengths: [length * 0.5, length],
          half: length / 8,
          material: platinum,
          inlay: material('#082068 #2058c8 #58a0f8 #a8d8ff #e8f8ff #ffffff', 'gloss'),
          lift: 0.08,
        },
        { count, lengths: [length * 0.4, length * 0.7], half: length / 10, material: down, lift: 0.06 },
        { count, lengths: [length * 0.22, length * 0.38], half: length / 13, material: down, lift: 0.1 },
      ],
    });
  };
  return {
    light: '#8cc4ff',
    sparkles: [
      [50, -460],
      [-440, -130],
      [0, 380],
      [390, -400],
      [-204, 320],
      [420, 180],
    ],
    layers: [
      ...wings(
        pinion('M140 230C190 210 220 180 270 190', 170, 8, [0.9, 0.1]),
        [160, 190],
        0.03,
        'canh-duoi',
        0.2,
      ),
      ...wings(
        pinion('M220 120C260 70 240 0 300 -40', 190, 10, [0.7, -0.35]),
        [230, 80],
        0.03,
        'canh-giua',
        0.1,
      ),
      ...wings(pinion('M236 -40C260 -140 190 -230 280 -320', 200, 13, [0.2, -0.85]), [220, -80]),
      ringLayer(pen => {
        pen.shadowColour = '#0a1850b0';
        beading(pen, 0, 0, RING.outer + 4, 7, platinum);
        ring(pen, { ...RING, metal: platinum, enamel: SAPPHIRE, stones: [DIAMOND, PEARL], studs: 16 });
        pen.mirrored(0, () => {
          pen.part(star(250, 0, 56, 20, 8), { material: platinum, profile: 'chisel', lift: 0.08 });
          // The gem sits at the centre of the star and so must follow it.
          gem(pen, 250, 0, 16, 20, { material: SAPPHIRE, setting: platinum });
        });
      }),
      {
        name: 'vuong-mien',
        moves: hovering(),
        shineAt: 1.2,
        draw: pen => {
          pen.shadowColour = '#0a185090';
          // The scale carries to the halo: a figure 190 high becomes about 217, which puts its top
          // near y -471, and the halo is centred at -472. Change the scale or the base and the
          // halo has to move too. Clouds and gem come last to cover the feet.
          pen.at({ y: -254, scale: 1.14 }, () => statuette(pen, platinum));
          pen.at({ y: -472 }, () => halo(pen, 52));
          pen.mirrored(0, () =>
            pen.at({ x: 62, y: -250, turn: 0.2, scale: 0.72 }, () =>
              curledCloud(pen, { material: platinum }),
            ),
          );
          gem(pen, 0, -248, 22, 28, { material: SAPPHIRE, setting: platinum });
        },
      },
      {
        name: 'de',
        draw: pen =>
          pen.mirrored(0, () => {
            pen.at({ x: 20, y: 374, turn: 0.02 }, () => scroll(pen, 250, 7, { material: platinum }));
            pen.at({ x: 10, y: 262, turn: -0.25, scale: [1, 1] }, () =>
              leaf(pen, 150, 13, { material: platinum }),
            );
            gem(pen, 0, 258, 16, 20, { material: DIAMOND, setting: platinum });
          }),
      },
      namePlate(room, material('#01030e #040e30 #0a1f5c #12328c #2858c0 #b0d0ff'), livery, pen =>
        pen.at({ y: room.floor - 42 }, () => palmette(pen, 40, livery)),
      ),
    ],
  };
}

function magicCircle(pen: Pen): void {
  // Joined into one path, the three circles take a single stroke.
  const lines = [circle(0, 0, 300), circle(0, 0, 340), circle(0, 0, 348)].join('');
  // The blurred pass goes first and the sharp one on top, which makes the lines seem to glow.
  for (const wash of [{ blur: 5 }, {}]) {
    pen.stroke(lines, '#d88cff', 3, wash);
    // Stars and dots alternate in 36 places, so the pattern repeats after two of them, an
    // eighteenth of a turn. The layer turns by exactly that much in one loop, and so ends looking
    // as it began. Changing the count or the alternation means changing that turn.
    pen.around(0, 0, 36, index =>
      pen.fill(index % 2 ? star(0, -320, 15, 4, 4) : circle(0, -320, 4), '#f0c8ff', wash),
    );
  }
}

/**
 * The magic circle, tail and wings lie behind the ring and are cleared from the photo; the bust
 * comes after it and overlaps its top.
 */
export function violetPhoenix(room: Room): Design {
  const magenta = material('#2c0230 #780c80 #c828c8 #f868e8 #ffc0f8 #ffffff');
  const livery: Livery = {
    metal: GOLD,
    pale: material('#30105c #7040b8 #b088f0 #dcc4ff #f8f0ff #ffffff'),
    jewel: AMETHYST,
    accent: AQUAMARINE,
  };
  const flamingWing = (pen: Pen) => {
    // All rows of flames and the gold bar along their roots follow this one curve, so they stay
    // joined when it is reshaped.
    const bone = 'M236 30C300 -90 170 -200 290 -310';
    // Longest first: each later row is shorter and lies over the roots of the one before, leaving
    // its tips in view.
    for (const [count, length, half, look] of [
      [12, 235, 26, { material: magenta }],
      [13, 190, 21, { material: AMETHYST }],
      [14, 120, 16, { material: livery.pale }],
      [15, 64, 11, { material: GOLD }],
    ] as const) {
      for (const { x, y, share } of stations(bone, count)) {
        // Flames swing from 0.55 to -0.85 along the bone. The sine peaks about four fifths of the
        // way out, so a row of 235 starts near 169, reaches its full length there and ends near
        // 229.
        pen.at({ x, y, turn: mix(0.55, -0.85, share) }, () =>
          flame(pen, length * mix(0.72, 1, Math.sin(share * 2)), half, { ...look, lift: 0.12, shadow: 5 }),
        );
      }
    }
    // Drawn last, to hide where the flames are rooted.
    pen.part(swell(bone, leafWidth(13)), { lift: 0.14 });
  };
  const train = (pen: Pen) => {
    // The middle plume keeps the amethyst jewel while its neighbours take magenta, which tells
    // them apart where they overlap.
    plume(pen, 'M120 220C250 250 300 130 400 150', 32, { ...livery, jewel: magenta });
    plume(pen, 'M100 250C220 310 300 220 390 262', 34, livery);
    plume(pen, 'M60 290C150 340 200 320 270 334', 28, { ...livery, jewel: magenta });
  };
  return {
    light: '#c060ff',
    sparkles: [
      [0, -250],
      [-410, 150],
      [420, -420],
      [-204, 290],
      [400, 262],
      [-60, -440],
    ],
    layers: [
      {
        name: 'phep',
        draw: magicCircle,
        pivot: [0, 0],
        moves: [seconds => ({ turn: (seconds / LOOP_SECONDS) * (TURN / 18) })],
      },
      ...wings(train, [100, 240], 0.02, 'duoi', 0.25),
      ...wings(flamingWing, [220, -40]),
      ringLayer(pen => {
        // The crystals are planted before the ring is drawn, so its band can cover their feet.
        pen.mirrored(0, () => {
          for (const [turn, length] of [
            [0.62, 70],
            [0.46, 100],
            [0.3, 80],
          ] as const)
            pen.at({ turn }, () => pen.at({ y: -248 }, () => crystal(pen, length, 19, AMETHYST)));
        });
        ring(pen, { ...RING, enamel: AMETHYST, stones: [AQUAMARINE, magenta], studs: 14 });
      }),
      {
        name: 'vuong-mien',
        moves: hovering(),
        shineAt: 1.2,
        draw: pen =>
          pen.at({ y: -280, scale: [1.25, 1.02] }, () => phoenixBust(pen, { ...livery, jewel: magenta })),
      },
      namePlate(room, material('#08010e #180430 #2a0a55 #441484 #7030c0 #e0c0ff'), livery, pen =>
        pen.at({ y: room.floor - 36 }, () => palmette(pen, 34, livery)),
      ),
    ],
  };
}
