// A Top clip: a ring and a name strip where the page expects them, and a beast that moves about them.
import {
  TOP_GRID,
  TOP_HIEN_DEN,
  TOP_HIEN_TU,
  type TopPlaces,
  type TopRank,
} from '../../../app/common/room-entry/geometry.ts';
import { circle, type Draw, letters, type Pen, ring, sparkle, tone, write } from '../../kit/index.ts';
import {
  type Actor,
  breathe,
  easeOut,
  enter,
  glow,
  type Joint,
  type Layer,
  layer,
  leave,
  placed,
  rig,
  type Scene,
  shine,
  stamp,
  twinkle,
} from '../../kit/motion/index.ts';
import type { Livery } from '../../motifs/livery.ts';
import { cartouche, grown } from '../../motifs/regalia.ts';

export interface TopDesign {
  /** Printed on the strip; the page lays the viewer's name over it. */
  title: string;
  /**
   * Has to be a six-digit hex colour: `topScene` appends `b0` to it as the alpha of the halo,
   * about 0.69.
   */
  light: string;
  livery: Livery;
  /** In the ring until the viewer's photo covers it, 100 in radius round the origin. */
  emblem: Draw;
  /** All behind the strip: the page's own strip would cut off whatever lay over it. */
  layers: readonly Layer[];
}

const SECONDS = 7;
const SLIDE_FROM = 0.3;

function drawStrip(pen: Pen, { x, y, w, h, m, v }: TopPlaces, { title, livery }: TopDesign): void {
  const { metal, jewel } = livery;
  // The page's strip has a glow of its own colour, which must stay inside the rim.
  const face = grown({ x: v[0], y, width: x + w - v[0], height: h }, 5);
  // Painted first and 3 units further out, with its corner larger by the same 3 (19 against 16),
  // so this jewel line runs parallel to the metal rim drawn over it.
  pen.wire(cartouche(grown(face, 3), 19), 5, { material: jewel, lift: 0.1 });
  pen.fill(cartouche(face, 16), pen.linear([0, y], [0, y + h], ...m));
  pen.wire(cartouche(face, 16), 3.4, { material: metal, lift: 0.16, bend: 0.05, shadow: 1 });
  write(
    pen,
    { text: title, x: x + w / 2, y: y + h / 2 + 6, size: 17, font: 'serif', maxWidth: w - 16 },
    tone(metal, 0.8),
  );
}

function drawMedallion(pen: Pen, { v: [x, y, radius], m }: TopPlaces, { livery, emblem }: TopDesign): void {
  const { metal, jewel, accent } = livery;
  // Makes the ring's radius 100 units, whatever its size on the page, so emblems fit any set of
  // places.
  pen.at({ x, y, scale: radius / 100 }, () => {
    // Backdrop and emblem reach 104 and 102, past the ring's inner edge at 101. The ring is drawn
    // last and hides their cut edges without leaving a gap.
    pen.fill(circle(0, 0, 104), pen.radial(0, 0, 104, tone(jewel, 0.55), m[1]));
    pen.clipped(circle(0, 0, 102), () => emblem(pen));
    ring(pen, {
      x: 0,
      y: 0,
      inner: 101,
      outer: 140,
      metal,
      enamel: jewel,
      stones: [accent],
      studs: 8,
      leaves: 2,
    });
  });
}

/**
 * Three passes of the same text, widest first: a metal outline, a jewel outline inside it, then
 * the metal face. In another order the wide passes would cover the face.
 */
function drawRank(pen: Pen, rank: TopRank, { x, y }: TopPlaces, { livery }: TopDesign): void {
  const text = { text: `TOP ${rank}`, x: x + 4, y: y - 9, size: 31, align: 'left' } as const;
  letters(pen, { ...text, grow: 4.4 }, { material: livery.metal, lift: 0.04 });
  letters(pen, { ...text, grow: 2.8 }, { material: livery.jewel, lift: -0.28, shadow: 0 });
  letters(pen, text, { material: livery.metal, lift: 0.26, shadow: 1.5 });
}

export function topScene(rank: TopRank, places: TopPlaces, design: TopDesign, density: number): Scene {
  const stage = { ...TOP_GRID, density };
  // Makes the slide end 0.02 s before `TOP_HIEN_TU`, whatever `SLIDE_FROM` is.
  const slide = TOP_HIEN_TU - SLIDE_FROM - 0.02;
  // Shared by all the actors, so that beast, strip, letters and lights enter and leave as one
  // piece.
  const parent: Joint = {
    pivot: [TOP_GRID.width / 2, places.y],
    moves: [
      enter(SLIDE_FROM, slide, { x: -110, scale: 0.55 }, easeOut),
      leave(TOP_HIEN_DEN + 0.1, 0.45, { x: 100, scale: 0.55 }),
    ],
  };
  const fixed = (draw: Draw) => rig([layer({}, draw)], stage, parent)[0]!;
  const plate = fixed(pen => {
    drawStrip(pen, places, design);
    drawMedallion(pen, places, design);
  });
  // Kept apart from the plate so that a shine can run over the letters alone.
  const lettering = fixed(pen => drawRank(pen, rank, places, design));
  const back = rig(design.layers, stage, parent);
  // Cast from the outlines of the beast's layers and the plate, and placed first among the actors,
  // so that the light shows round them from behind.
  const halo: Actor = {
    parent,
    cutout: glow(
      [...back, plate].map(actor => actor.cutout),
      `${design.light}b0`,
      4,
    ),
    moves: [breathe(3, { alpha: 0.5 })],
  };
  const glint = stamp(pen => sparkle(pen, 0, 0, 15, design.light));
  const { x, y, w, h, v } = places;
  const spots = [
    [v[0] - 28, v[1] - 28],
    [x + w, y - 6],
    [x + 88, y - 30],
    [v[0] + 26, v[1] + 30],
    [x + w - 40, y + h + 6],
    [x + 8, y - 32],
  ] as const;
  // One stamped star serves all six spots. Phases a sixth apart keep them from twinkling together.
  const glints = spots.map(
    ([spotX, spotY], index): Actor => ({
      parent,
      cutout: placed(glint, spotX, spotY),
      moves: [twinkle(3, index / spots.length)],
    }),
  );
  // Order is depth, back to front. Among the back layers, just those wider than 150 get a shine,
  // each directly above its own layer.
  const actors = [
    halo,
    ...back.flatMap(actor => [
      actor,
      ...(actor.cutout.width > 150 ? shine(actor, { period: 3, start: 1.9, reach: 18 }) : []),
    ]),
    plate,
    lettering,
    ...shine(lettering, { period: 3, start: 0.9, length: 0.7, reach: 14 }),
    ...glints,
  ];
  return { ...TOP_GRID, seconds: SECONDS, fps: 30, actors };
}
