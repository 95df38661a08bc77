// The five cute frames. Each animal has a place of its own, and blinks.

import { CUTE_HOLE } from '../../../app/common/honour/shipped-frames.ts';
import { BERRY_RABBIT, CLOUD_PUPPY, HONEY_BEAR, PEACH_CAT, VIOLET_FOX } from '../../cast/pastel-animals.ts';
import {
  annulus,
  arc,
  bead,
  circle,
  ellipse,
  gloss,
  heart,
  leafWidth,
  matte,
  type Pen,
  type Place,
  type Point,
  petalWidth,
  polar,
  roundRect,
  spread,
  stations,
  swell,
  TURN,
} from '../../kit/index.ts';
import { type Move, sway } from '../../kit/motion/index.ts';
import {
  ARMS,
  candy,
  drawMascot,
  type Eye,
  face,
  lineOf,
  type Mascot,
  type Mouth,
  mascotHead,
  type Pose,
  plush,
  shadeOf,
  tail,
  tint,
} from '../../mascot/index.ts';
import { puffyCloud } from '../../motifs/flowers.ts';
import { grown } from '../../motifs/regalia.ts';
import { blossom, CHERRY } from '../../props/blossoms.ts';
import { bow, puffyHeart, softStar } from '../../props/presents.ts';
import {
  bee,
  honeycomb,
  honeyPot,
  iceCream,
  largeBalloon,
  largeBone,
  largeDaisy,
  largeStrawberry,
  peach,
} from '../../props/treats.ts';
import { type Design, hovering, type Layer, LOOP_SECONDS, type Room } from './design.ts';

const SOFT_SHADOW = '#50204870';
/**
 * The ring is 46 wide, measured outwards from the hole, so a change to the hole moves the ring and
 * the trimmings placed by OUTER or MIDWAY.
 */
const OUTER = CUTE_HOLE.r + 46;
/**
 * The middle of the ring's band, where its beads, stars and prints are set.
 */
const MIDWAY = (CUTE_HOLE.r + OUTER) / 2;
/**
 * The closed eyes show for 0.2 seconds, and there is no fade in or out.
 */
const BLINK: Move = seconds => ({ alpha: seconds > 2.6 && seconds < 2.8 ? 1 : 0 });

/**
 * Wraps a drawing so that it starts with the soft shadow colour, which the drawing can still
 * change. The extra fields are spread last, so a name or draw given there would replace the one
 * set here.
 */
const layer = (name: string, draw: (pen: Pen) => void, rest: Partial<Layer> = {}): Layer => ({
  name,
  draw(pen) {
    pen.shadowColour = SOFT_SHADOW;
    draw(pen);
  },
  ...rest,
});

/**
 * The period is half the loop, so the layer swings twice and is back where it began when the loop
 * restarts. The phase lets a tail lag behind the other parts.
 */
const rocking = (pivot: Point, turn: number, phase = 0) => ({
  pivot,
  moves: [sway(LOOP_SECONDS / 2, { turn }, phase)],
});

/**
 * The tilt comes from the position: a star at x 0 stands upright and one at x -400 leans back by a
 * full radian. This varies the stars without another argument, but moving one also turns it.
 */
const sweetStar = (pen: Pen, x: number, y: number, radius: number, colour = '#ffe070') =>
  pen.at({ x, y, turn: x / 400 }, () => candy(pen, softStar(radius), colour));

/**
 * A negative x flips the cloud, so its shape faces the other way on the left side.
 */
const cloud = (pen: Pen, x: number, y: number, scale: number, colour: string, shade: string) =>
  pen.at({ x, y, scale: [x < 0 ? -scale : scale, scale] }, () => puffyCloud(pen, matte(colour, shade)));

function sweetRing(pen: Pen, colour: string, rim: string): void {
  // The band starts 3 px outside the hole. The wire drawn next is 10 wide at 5 px outside it, so
  // it covers that inner edge and ends right at the hole without entering it.
  candy(pen, annulus(0, 0, OUTER, CUTE_HOLE.r + 3), colour);
  pen.wire(circle(0, 0, CUTE_HOLE.r + 5), 10, { material: gloss(rim, shadeOf(colour)), lift: 0.08 });
}

/** A light plate with a stitched hem. */
function softPlate(pen: Pen, { name }: Room, face: string, rim: string): void {
  // Gives the name's box grown by the same amount all round, with 20 more at either end for the
  // rounded sides. A value of 7 thus adds 27 px left and right, and 7 px above and below.
  const outline = (grow: number) => {
    const { x, y, width, height } = grown(name, grow + 20, grow);
    return roundRect(x, y, width, height, height);
  };
  candy(pen, outline(20), rim);
  pen.part(outline(7), {
    material: matte(face, rim),
    bevel: 8,
    depth: -0.4,
    bend: 0.05,
    lift: 0.08,
    shadow: 0,
  });
  pen.washed({}, () => {
    pen.context.setLineDash([9, 10]);
    // The stitches run at 13.5, half way between the rim's outline at 20 and the face's at 7, so
    // they lie along the middle of the rim. The dash setting belongs to the canvas context, not to
    // this one stroke.
    pen.stroke(outline(13.5), '#ffffffd0', 2.5);
  });
}

/** The animal with open eyes, and for a moment with closed ones over it. */
function blinking(
  draw: (pen: Pen, eyes: Eye) => void,
  { pivot, moves }: ReturnType<typeof rocking>,
): Layer[] {
  // Both layers share the pivot and the moves, so the copy with closed eyes stays exactly over the
  // open one while it swings. The drawing must therefore differ in nothing but the eyes. BLINK is
  // added to the second layer only, and keeps it hidden for the rest of the time.
  return [
    layer('con-vat', pen => draw(pen, 'open'), { pivot, moves }),
    layer('chop-mat', pen => draw(pen, 'happy'), { pivot, moves: [...moves, BLINK], fleeting: true }),
  ];
}

/** A head that looks over the ring, `turn` from its top. */
function peeking(mascot: Mascot, turn: number, scale: number, mouth: Mouth): Layer[] {
  // The outer turn carries the head round the ring's centre, and the inner step moves it outwards.
  // Because 94 is multiplied by the scale, the point 94 below the head's origin stays at 216 from
  // the centre, so a larger head grows upwards and does not sink into the ring. At scale 1 the
  // origin lies at -310.
  const head = (pen: Pen, eyes: Eye) =>
    pen.at({ turn }, () =>
      pen.at({ y: -216 - 94 * scale, scale }, () => mascotHead(pen, mascot, { eyes, mouth })),
    );
  // The paws sit on the middle of the ring, 0.42 radians to either side of the head. They take the
  // head's turn too, so the animal stays together wherever it looks over.
  const paws = (pen: Pen) =>
    pen.at({ turn }, () =>
      pen.mirrored(0, () =>
        pen.at({ turn: 0.42 }, () => {
          const fur = mascot.paws ?? mascot.fur;
          plush(pen, ellipse(0, -MIDWAY - 2, 35, 29), fur);
          pen.stroke(`M-11 ${-MIDWAY + 8}v16M11 ${-MIDWAY + 8}v16`, lineOf(fur), 3);
        }),
      ),
    );
  // The polar angle starts at the right, so a quarter turn is taken off to count from the top: a
  // turn of 0 puts the pivot at (0, -220), close to the chin. The paws get no moves and lie above
  // the head, so it nods while they keep hold of the ring.
  return [...blinking(head, rocking(polar(0, 0, 220, turn - TURN / 4), 0.035)), layer('chan', paws)];
}

function sitting(
  mascot: Mascot,
  place: Place & { x: number; y: number },
  pose: Omit<Pose, 'eyes' | 'legs'>,
): Layer[] {
  const draw = (pen: Pen, eyes: Eye) =>
    pen.at(place, () => drawMascot(pen, mascot, { ...pose, eyes, legs: 'sit' }));
  // The pivot is 220 below the animal's place, so it rocks from its seat and the head moves
  // furthest.
  return blinking(draw, rocking([place.x, place.y + 220], 0.025));
}

export function dreamingFox(room: Room): Design {
  // The tufts and the body of the tail both follow this curve, so a change of shape here moves
  // them together.
  const brush = 'M150 230C350 240 410 60 356 -50C330 -110 360 -180 430 -210';
  const bushyTail = (pen: Pen) => {
    // The four tufts are drawn before the body, which hides their roots and leaves the outer ends
    // sticking out.
    for (const place of stations(brush, 4, 0.56, 0.2)) {
      pen.at(place, () => plush(pen, swell('M-70 20Q10 92 84 84', leafWidth(30)), VIOLET_FOX.fur));
    }
    // The width is nothing at both ends and greatest, 88, at a share of about 0.53. The power 1.1
    // moves the thickest part a little past the middle, and 0.7 makes the ends fill out faster
    // than a plain sine.
    const outline = swell(brush, share => 88 * Math.sin(Math.PI * share ** 1.1) ** 0.7);
    plush(pen, outline, VIOLET_FOX.fur);
    // The pale tip is drawn much larger than the tail and cut to its outline, so only its jagged
    // lower edge matters.
    pen.clipped(outline, () =>
      plush(
        pen,
        'M250 -10Q280 -20 292 -44Q300 -10 324 6Q340 -14 342 -44Q362 -14 392 -4Q400 -30 394 -54Q430 -30 500 -30V-240H250Z',
        '#fff6ff',
        { bevel: 20 },
      ),
    );
    for (const [x, y] of [
      [366, 70],
      [320, 164],
    ] as const)
      sweetStar(pen, x, y, 17);
  };
  const moon = (pen: Pen) => {
    // The threads come first, so the moon covers their upper ends and the two small stars cover
    // the lower ones: the thread ending at (-392, 70) meets the star at (-392, 86).
    pen.stroke('M-392 -20V70M-330 -10V130', '#d8b8ff', 3);
    pen.at({ x: -340, y: -120, turn: -0.2 }, () => {
      candy(
        pen,
        'M20 -122C-150 -110 -150 110 20 120C60 120 96 100 112 70C-20 100 -70 -60 20 -122Z',
        '#ffdc68',
      );
      pen.stroke('M-80 6q12 14 26 2M-52 52q12 12 26 6', '#a85c20', 4);
      tint(pen, ellipse(-72, 36, 13, 9), '#ffa090', 4);
    });
    sweetStar(pen, -392, 86, 28, '#ffa8e0');
    sweetStar(pen, -330, 142, 22, '#98dcff');
  };
  // The layers are listed from back to front, so the tail and moon pass behind the ring, while the
  // head, paws and name plate lie over it.
  return {
    light: '#c8a0ff',
    sparkles: [
      [-300, -200],
      [420, -200],
      [-392, 80],
      [220, -340],
      [250, 300],
    ],
    layers: [
      layer('duoi', bushyTail, rocking([200, 250], 0.03, 0.2)),
      layer('trang', moon, rocking([-340, -240], 0.03)),
      layer(
        'vong',
        pen => {
          sweetRing(pen, '#a878f4', '#fff0ff');
          // Twenty places alternate by index, which gives ten stars and ten beads. The number must
          // stay even, or two stars would meet where the circle closes.
          pen.around(0, 0, 20, index =>
            index % 2 ? bead(pen, MIDWAY + 4, 0, 6) : sweetStar(pen, MIDWAY + 4, 0, 15),
          );
        },
        { shineAt: 0.3 },
      ),
      layer(
        'sao',
        pen => {
          for (const [x, y, radius] of [
            [220, -330, 34],
            [296, -262, 20],
            [-206, -340, 22],
          ] as const)
            sweetStar(pen, x, y, radius);
        },
        { moves: hovering(7) },
      ),
      ...peeking(VIOLET_FOX, 0, 0.92, 'smile'),
      layer('bang-ten', pen => {
        // The clouds lie behind the name plate and the stars after it lie on its rim, so the plate
        // has to stay between the two mirrored groups.
        pen.mirrored(0, () => {
          cloud(pen, 170, 256, 1.05, '#e4d0ff', '#7850d0');
          cloud(pen, 280, 322, 1.2, '#faf2ff', '#9870e0');
        });
        softPlate(pen, room, '#fdf8ff', '#b890f8');
        pen.mirrored(0, () => sweetStar(pen, 240, 326, 34));
      }),
    ],
  };
}

export function cloudPuppy(room: Room): Design {
  const rainbow = (pen: Pen) => {
    // The arcs are 25 apart but 27 wide, so each overlaps the one before by 2 and no gap shows
    // between the colours. The first is the innermost, at a radius of 268.
    for (const [index, colour] of ['#b8a0ff', '#88d4ff', '#98eab0', '#ffe880', '#ff9cb4'].entries()) {
      pen.wire(arc(0, -28, 268 + index * 25, -2.9, -0.24), 27, {
        material: gloss(colour, shadeOf(colour)),
        depth: 0.6,
        shadow: 3,
      });
    }
    // The clouds follow the arcs because they hide the cut ends of the rainbow.
    pen.mirrored(0, () => cloud(pen, 326, -112, 1.3, '#ffffff', '#5c98e8'));
  };
  const sun = (pen: Pen) =>
    pen.at({ x: 290, y: -330 }, () => {
      // The rays span 48 to 92 from the centre, and the disc of 60 drawn over them hides their
      // inner ends.
      pen.around(0, 0, 12, () => candy(pen, ellipse(70, 0, 22, 13), '#ffb840'));
      candy(pen, circle(0, 0, 60), '#ffdc58');
      pen.at({ y: -10, scale: 0.46 }, () => face(pen, { eyes: 'happy', mouth: 'laugh' }, { brow: null }));
    });
  return {
    light: '#8cccff',
    sparkles: [
      [-200, -340],
      [380, -130],
      [0, -380],
      [330, 130],
      [-240, 340],
    ],
    layers: [
      layer('mat-troi', sun, rocking([290, -330], 0.12)),
      layer('cau-vong', rainbow, { shineAt: 1.2 }),
      layer(
        'vong',
        pen => {
          sweetRing(pen, '#68b8fc', '#ffffff');
          // Each print is a pad with three toes joined into one path. The outer toes sit 4 nearer
          // the centre than the middle one, since 10 times 0.4 is added to their y.
          pen.around(0, 0, 16, () =>
            pen.fill(
              ellipse(0, -MIDWAY + 2, 9, 7) +
                [-10, 0, 10].map(x => circle(x, -MIDWAY - 12 + Math.abs(x) * 0.4, 4)).join(''),
              '#fff',
            ),
          );
        },
        { shineAt: 0.3 },
      ),
      layer(
        'xuong',
        pen => {
          largeBone(pen, { x: 340, y: 120, turn: -0.6, scale: 1.2 });
          sweetStar(pen, 400, 30, 24);
          puffyHeart(pen, { x: 400, y: 200, turn: 0.3, scale: 0.4 }, '#ff9cb4');
        },
        { moves: hovering(8) },
      ),
      layer('may', pen =>
        pen.mirrored(0, () => {
          // The darker blue cloud comes first and stays behind the two white ones.
          cloud(pen, 170, 274, 1.2, '#d4ecff', '#3c78d8');
          cloud(pen, 306, 316, 1.55, '#ffffff', '#5c98e8');
          cloud(pen, 110, 378, 1, '#ffffff', '#5c98e8');
        }),
      ),
      ...sitting(
        CLOUD_PUPPY,
        { x: -322, y: 70 },
        { arms: [ARMS.raised, ARMS.hugging], mouth: 'laugh', tilt: -0.12 },
      ),
      layer('bang-ten', pen => {
        // The plate covers the lower part of whatever the layers before it drew there; the star
        // and the bone are then laid on it.
        softPlate(pen, room, '#f8fcff', '#70bcfc');
        sweetStar(pen, 238, 350, 32);
        largeBone(pen, { y: 296, scale: 0.6 });
      }),
    ],
  };
}

export function honeyBear(room: Room): Design {
  const honey = gloss('#ffb414', '#a03c00');
  const dripping = (pen: Pen) => {
    const drips = [
      [-0.75, 46],
      [-0.5, 80],
      [-0.26, 50],
      [0, 96],
      [3.2, 70],
      [3.45, 100],
      [3.7, 56],
    ] as const;
    // Each drip starts at a point on the ring, found from its angle, and runs straight down by its
    // length. An angle of 0 is the far right, and 3.2 lies just above the far left.
    const drops = drips.map(([angle, length]) => {
      const [x, y] = polar(0, 0, OUTER - 6, angle);
      return `M${x} ${y}v${length}`;
    });
    // The arc over the top half and the drips go into one wire, so the honey has a single surface
    // without seams where a drip leaves the ring.
    pen.wire(arc(0, 0, OUTER - 10, -3.1, 0) + drops.join(''), 26, { material: honey, lift: 0.12 });
    // Two loose drops hang below the outermost drips. The right-hand drip ends at y 96 and its
    // drop begins at 120.
    for (const [x, y] of [
      [OUTER - 6, 138],
      [-OUTER + 8, 96],
    ] as const)
      pen.part(swell(`M${x} ${y - 18}v40`, petalWidth(13)), { material: honey, lift: 0.12 });
  };
  return {
    light: '#ffc848',
    sparkles: [
      [330, -150],
      [-340, 60],
      [330, 170],
      [-220, -360],
      [-240, 320],
    ],
    layers: [
      layer(
        'to-ong',
        pen => {
          honeycomb(pen, { x: 268, y: -176 }, [
            [0, 0],
            [1, 0],
            [0, -1],
            [1, -1],
            [0, 1],
            [1, 1],
            [-1, -1],
            [2, 0],
          ]);
          honeycomb(pen, { x: -330, y: 90 }, [
            [0, 0],
            [1, 0],
            [-1, 0],
            [0, 1],
            [0, -1],
            [-1, 1],
            [1, 1],
          ]);
        },
        { shineAt: 1.2 },
      ),
      layer(
        'vong',
        pen => {
          sweetRing(pen, '#ffd884', '#fff8e0');
          pen.around(0, 0, 28, () =>
            pen.part(circle(MIDWAY + 4, 0, 5), { material: matte('#d89040'), depth: -0.6, shadow: 0 }),
          );
          // The honey must follow the ring and its dots, as it runs over both.
          dripping(pen);
        },
        { shineAt: 0.3 },
      ),
      ...peeking(HONEY_BEAR, -0.42, 1.04, 'laugh'),
      layer('ong-1', pen => bee(pen, { x: 150, y: -340, turn: -0.15, scale: 1.05 }), {
        moves: [...hovering(10), sway(LOOP_SECONDS, { x: 14 })],
      }),
      layer('ong-2', pen => bee(pen, { x: -396, y: -110, turn: 0.1, scale: [-0.8, 0.8] }), {
        moves: [...hovering(9, 0.4), sway(LOOP_SECONDS, { x: -10 })],
      }),
      layer('bang-ten', pen => {
        honeyPot(pen, { x: 326, y: 250, turn: 0.12, scale: 1.2 });
        // Here x also serves as the turn in radians. The large numbers only give the flowers
        // different angles. These four stand behind the plate, and the three after it lie on top.
        for (const [x, y, scale] of [
          [-300, 250, 0.62],
          [-206, 236, 0.46],
          [-330, 336, 0.46],
          [170, 250, 0.4],
        ] as const)
          largeDaisy(pen, { x, y, scale, turn: x });
        softPlate(pen, room, '#fffaea', '#ffb828');
        for (const [x, y, scale] of [
          [-244, 340, 0.5],
          [240, 356, 0.42],
          [0, 385, 0.19],
        ] as const)
          largeDaisy(pen, { x, y, scale });
      }),
    ],
  };
}

export function peachCat(room: Room): Design {
  // The swirls start 22 inside the ring's outer edge and bulge beyond it. The ring is drawn after
  // them, so it covers their inner ends and leaves a scalloped border.
  const whipped = (pen: Pen) =>
    pen.around(0, 0, 26, () =>
      plush(
        pen,
        swell(`M${OUTER - 22} -30C${OUTER + 34} -30 ${OUTER + 22} 20 ${OUTER - 10} 50`, leafWidth(22)),
        '#fff8ec',
        { profile: 'ridge', lift: 0.08 },
      ),
    );
  return {
    light: '#ffb088',
    sparkles: [
      [-350, -170],
      [330, 170],
      [-200, -300],
      [380, -90],
      [-240, 310],
    ],
    layers: [
      layer(
        'duoi',
        pen => {
          // The tail and its stripes share this curve, so the stripes follow when it is changed.
          // They run from a quarter of the way along to 0.88, which leaves the root and the tip
          // plain.
          const curve = 'M230 70C400 100 440 -20 390 -70C360 -100 370 -140 410 -150';
          tail(pen, curve, 30, PEACH_CAT.fur);
          for (const place of stations(curve, 6, 0.25, 0.88))
            pen.at(place, () => tint(pen, ellipse(0, 0, 10, 29), '#ffb888', 1.5));
          bow(pen, { x: 398, y: -56, turn: -0.5, scale: 1 }, '#ff8a90');
        },
        rocking([240, 70], 0.06, 0.2),
      ),
      layer(
        'vong',
        pen => {
          whipped(pen);
          sweetRing(pen, '#ffa078', '#fff6e8');
          // Steps of 2 radians scatter the sprinkles' angles without random numbers, so each run
          // paints the same picture. Thirty is no multiple of the four colours, yet the last
          // sprinkle takes colour 1 and the first colour 0, so no equal pair meets at the join.
          pen.around(0, 0, 30, index =>
            pen.at({ x: MIDWAY + 4, turn: index * 2 }, () =>
              pen.wire('M-7 0H7', 7, {
                material: gloss(['#ffffff', '#ffe070', '#ff6c94', '#90e4c0'][index % 4]!),
                shadow: 2,
              }),
            ),
          );
        },
        { shineAt: 0.3 },
      ),
      layer(
        'kem',
        pen => iceCream(pen, { x: -340, y: 10, turn: -0.24, scale: 1.25 }),
        rocking([-300, 200], 0.025),
      ),
      ...peeking(PEACH_CAT, 0.3, 0.98, 'smile'),
      layer(
        'tim',
        pen => {
          puffyHeart(pen, { x: -170, y: -330, turn: -0.3, scale: 0.56 }, '#ff8a90');
          puffyHeart(pen, { x: -96, y: -392, turn: 0.2, scale: 0.32 }, '#ffc098');
        },
        { moves: hovering(8) },
      ),
      layer('bang-ten', pen => {
        peach(pen, { x: 304, y: 240, turn: 0.25, scale: 1.1 });
        peach(pen, { x: -290, y: 280, turn: -0.3, scale: 0.9 });
        // The dabs of cream are 34 apart and 38 across, so they overlap into one row. They are
        // drawn before the plate and hang from the room's floor, which keeps them at its edge if
        // the height changes.
        for (const x of spread(13, -204, 204)) plush(pen, circle(x, room.floor - 23, 19), '#fff8ec');
        softPlate(pen, room, '#fffaf2', '#ffa47c');
        peach(pen, { x: 256, y: 338, turn: 0.1, scale: 0.6 });
        // The callback is told which side it draws, and uses that to put the two blossoms at
        // different heights: one at y 240, the other at y 344.
        pen.mirrored(0, side =>
          blossom(pen, { x: side === 1 ? 196 : 236, y: side === 1 ? 240 : 344, scale: 0.85 }, CHERRY),
        );
      }),
    ],
  };
}

export function strawberryRabbit(room: Room): Design {
  const balloons = (pen: Pen) => {
    for (const [x, y, colour, scale] of [
      [-400, -110, '#c8a8ff', 0.9],
      [-296, -290, '#ffe0ec', 0.85],
      [-376, -236, '#ff7cb0', 1.1],
    ] as const) {
      // All three strings end at (-290, 250), which is also the pivot of this layer, so the bunch
      // swings from the point where it is tied. Each string is drawn before its own balloon, which
      // hides the upper end.
      pen.stroke(`M${x} ${y}Q${x + 10} 100 -290 250`, '#f890b8', 3);
      largeBalloon(pen, { x, y, turn: -0.2, scale }, colour);
    }
  };
  return {
    light: '#ff9cc8',
    sparkles: [
      [-390, -260],
      [90, -330],
      [-290, 220],
      [420, -120],
      [240, 330],
    ],
    layers: [
      layer('bong-bay', balloons, rocking([-290, 250], 0.025)),
      layer(
        'vong',
        pen => {
          // The lace is a row of 36 discs centred just outside the ring's edge. The ring painted
          // next hides their inner part and leaves scallops, and the pink dots sit far enough out
          // to stay visible.
          pen.around(0, 0, 36, () => {
            plush(pen, circle(OUTER + 4, 0, 24), '#fff8fa', { shadow: 3 });
            pen.fill(circle(OUTER + 13, 0, 4.5), '#ffa8c8');
          });
          sweetRing(pen, '#ff84b4', '#fff4f8');
          // Hearts and dots alternate by index, so the count of 24 has to stay even.
          pen.around(0, 0, 24, index =>
            pen.fill(index % 2 ? circle(0, -MIDWAY - 4, 5) : heart(0, -MIDWAY - 4, 11), '#fff'),
          );
        },
        { shineAt: 0.3 },
      ),
      layer(
        'no',
        pen => {
          pen.mirrored(0, () => largeStrawberry(pen, { x: 140, y: -262, turn: -0.5, scale: 0.72 }));
          // The bow covers the inner ends of the two side berries, and the middle berry then
          // covers its knot.
          bow(pen, { y: -316, scale: 2.4 }, '#ff6ca4');
          largeStrawberry(pen, { y: -312, scale: 0.8 });
        },
        rocking([0, -260], 0.03),
      ),
      layer('may', pen =>
        pen.mirrored(0, () => {
          cloud(pen, 170, 262, 1.1, '#ffc8e0', '#d84890');
          cloud(pen, 310, 316, 1.6, '#ffe8f2', '#e868a8');
        }),
      ),
      ...sitting(
        BERRY_RABBIT,
        { x: 326, y: 64 },
        {
          arms: [ARMS.hugging, ARMS.hugging],
          mouth: 'laugh',
          tilt: 0.12,
          // The berry is handed over as a callback and drawn in the rabbit's own space, so it
          // rocks with the body and appears in both the open-eyed and the closed-eyed picture.
          holds: pen => largeStrawberry(pen, { y: 160, scale: 0.95 }),
        },
      ),
      layer('bang-ten', pen => {
        // This berry stands behind the plate, while the smaller one and the daisies after it lie
        // on top.
        largeStrawberry(pen, { x: -306, y: 250, turn: 0.35, scale: 1.15 });
        softPlate(pen, room, '#fff8fb', '#ff8cb8');
        largeStrawberry(pen, { x: -246, y: 338, turn: -0.2, scale: 0.7 });
        for (const [x, y] of [
          [-348, 322],
          [240, 346],
        ] as const)
          largeDaisy(pen, { x, y, scale: 0.36 });
      }),
    ],
  };
}
