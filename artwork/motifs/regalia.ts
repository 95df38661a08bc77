// Crowns, ribbons, shields and plates. Each stands round x = 0.
import {
  type Box,
  bead,
  circle,
  ellipse,
  gem,
  hornWidth,
  type Look,
  leaf,
  type Material,
  PEARL,
  type Pen,
  scroll,
  spread,
  stations,
  swell,
} from '../kit/index.ts';
import type { Livery } from './livery.ts';

/** A lily of three petals, 100 high above the origin. */
export function lily(pen: Pen, look: Look): void {
  const petal = { profile: 'ridge', lift: 0.1, ...look } as const;
  pen.mirrored(0, () => pen.part('M2 0C4 -40 22 -66 40 -58C54 -50 48 -28 34 -30C40 -44 22 -42 16 0Z', petal));
  pen.part(
    'M0 -100C6 -82 21 -70 21 -52C21 -34 8 -22 8 0H-8C-8 -22 -21 -34 -21 -52C-21 -70 -6 -82 0 -100Z',
    petal,
  );
}

function tines(pen: Pen, count: number, { metal, jewel }: Livery): void {
  const look = { material: metal, lift: 0.1 };
  const pairs = (count - 1) / 2;
  for (let step = pairs; step >= 0; step--) {
    const share = step / pairs;
    const place = {
      x: share * 88,
      y: -38 + share * share * 12,
      turn: share * 0.5,
      scale: step ? 0.92 - share * 0.14 : 1.2,
    };
    const tine = () => {
      if (step % 2 === 0 || count === 3) lily(pen, look);
      else pen.part('M-22 0Q-4 -40 0 -100Q4 -40 22 0Z', { ...look, profile: 'chisel' });
      bead(pen, 0, -102, 8);
      gem(pen, 0, step % 2 ? -24 : -50, step ? 7 : 11, step ? 11 : 18, { material: jewel, setting: metal });
    };
    if (step === 0) pen.at(place, tine);
    else pen.mirrored(0, () => pen.at(place, tine));
  }
}

/** About 280 wide and 170 high above the origin, with 3, 5 or 7 tines. */
export function crown(pen: Pen, count: number, livery: Livery): void {
  const { metal, jewel, accent } = livery;
  if (count > 3) pen.part('M-92 -20C-135 -135 135 -135 92 -20Z', { material: jewel, lift: -0.04 });
  tines(pen, count, livery);
  if (count === 3)
    pen.mirrored(0, () =>
      pen.at({ x: 20, y: -36, turn: -0.6 }, () => scroll(pen, 105, 4.5, { material: metal })),
    );
  pen.part('M-106 -30Q0 -58 106 -30L98 0Q0 -26 -98 0Z', { material: metal, bevel: 8, lift: 0.08 });
  for (const rail of ['M-106 -30Q0 -58 106 -30', 'M-98 0Q0 -26 98 0'])
    pen.wire(rail, 9, { material: metal, lift: 0.14 });
  for (const [index, { x, y }] of stations('M-86 -18Q0 -39 86 -18', 7).entries()) {
    if (index % 2) gem(pen, x, y, 9, 8, { material: index === 3 ? accent : jewel, setting: metal, sides: 6 });
    else bead(pen, x, y, 5.5, PEARL);
  }
}

/** The outline of a plate round a box of text, with pointed ends `tip` long. */
export function cartouche({ x, y, width, height }: Box, tip = height * 0.45): string {
  const [right, middle, bottom] = [x + width, y + height / 2, y + height];
  const [bow, waist] = [tip * 0.2, height * 0.14];
  const rightEnd = `Q${right + bow} ${middle - waist} ${right + tip} ${middle}Q${right + bow} ${middle + waist} ${right} ${bottom}`;
  return `M${x} ${y}H${right}${rightEnd}H${x}Q${x - bow} ${middle + waist} ${x - tip} ${middle}Q${x - bow} ${middle - waist} ${x} ${y}Z`;
}

/** A box with a margin all round. */
export const grown = ({ x, y, width, height }: Box, across: number, down = across): Box => ({
  x: x - across,
  y: y - down,
  width: width + 2 * across,
  height: height + 2 * down,
});

/** The swallow-tailed end of a ribbon, 180 to the right of the origin and 72 high. */
export function ribbonTail(pen: Pen, cloth: Material, metal: Material): void {
  const [upper, lower] = ['M0 -36C70 -56 110 4 180 -28', 'M0 36C70 14 115 66 186 44'];
  pen.part(`${upper}L152 12L186 44C115 66 70 14 0 36Z`, {
    material: cloth,
    bevel: 30,
    depth: 0.6,
    lift: 0.04,
  });
  for (const edge of [upper, lower])
    pen.part(swell(edge, hornWidth(4.5, 2.5)), { material: metal, lift: 0.1 });
}

/** A shield 100 wide and 120 high round the origin. */
export const SHIELD = 'M0 -58Q24 -42 50 -46C54 10 36 42 0 62C-36 42 -54 10 -50 -46Q-24 -42 0 -58Z';

/** A fan of leaves that opens downward from a stone at the origin. */
export function palmette(pen: Pen, length: number, { metal, pale, jewel }: Livery): void {
  pen.mirrored(0, () => {
    for (const [index, turn] of spread(4, 0.25, 1.3).entries()) {
      pen.at({ turn }, () =>
        leaf(pen, length * (1.1 - index * 0.08), length / 6, {
          material: index % 2 ? pale : metal,
          lift: 0.08,
        }),
      );
    }
  });
  pen.at({ scale: [length / 100, -length / 100] }, () => lily(pen, { material: metal }));
  gem(pen, 0, 0, length * 0.27, length * 0.33, { material: jewel, setting: metal });
}

/** A row of beads round a circle. */
export function beading(
  pen: Pen,
  x: number,
  y: number,
  radius: number,
  size: number,
  material: Material,
): void {
  pen.around(x, y, Math.round((Math.PI * radius) / size / 1.1), () => {
    pen.part(circle(radius, 0, size), { material, lift: 0.1, shadow: size / 2 });
  });
}

/** A ring of light that floats round the origin. */
export function halo(pen: Pen, radius: number): void {
  const hoop = ellipse(0, 0, radius, radius * 0.24);
  pen.stroke(hoop, '#ffe080', radius * 0.26, { blur: radius * 0.08, alpha: 0.8 });
  pen.wire(hoop, radius * 0.15, { lift: 0.3, shadow: 0 });
}
