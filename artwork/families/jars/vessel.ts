// The glass, lip and plaque that the painted jars share, in jar units.

import { type GlassMeasures, JAR_SIDE, PLAQUES } from '../../../app/common/jar/geometry.ts';
import { type Box, boundsOf, glass, gloss, type Material, type Pen, roundRect } from '../../kit/index.ts';

/** How far the glass shows outside the face that the gifts rest on. */
export const GLASS_BAND = 13;

export const middleOf = ({ than }: GlassMeasures): number => (than[0] + than[1]) / 2;

/** The outline of the glass, `grow` outside its inner face. */
export function vesselOutline({ vanh, co, vai, mieng, than, day, bo }: GlassMeasures, grow: number): string {
  const [neckLeft, neckRight] = [mieng[0] - grow, mieng[1] + grow];
  const [left, right, floor, corner] = [than[0] - grow, than[1] + grow, day + grow, bo + grow];
  const [neckEnd, shoulder, bodyTop] = [co - 14, (co + vai) / 2 - 8, vai + 12];
  return (
    `M${neckLeft} ${vanh}V${neckEnd}C${neckLeft} ${shoulder} ${left} ${shoulder} ${left} ${bodyTop}V${floor - corner}` +
    `a${corner} ${corner} 0 0 0 ${corner} ${corner}H${right - corner}a${corner} ${corner} 0 0 0 ${corner} ${-corner}` +
    `V${bodyTop}C${right} ${shoulder} ${neckRight} ${shoulder} ${neckRight} ${neckEnd}V${vanh}` +
    `C${neckRight} ${vanh - 20} ${neckLeft} ${vanh - 20} ${neckLeft} ${vanh}Z`
  );
}

/** A thick wall that takes the light, round an inside that stays clear. */
export function glassWall(
  pen: Pen,
  outer: string,
  inner: string,
  colours: readonly [string, string],
  highlights: string[],
): void {
  const { x, y, width, height } = boundsOf(outer);
  const wash = pen.linear([x, y], [x + width, y + height], ...colours);
  pen.washed({ alpha: 0.62 }, () =>
    pen.part(outer + inner, {
      rule: 'evenodd',
      material: gloss(colours[0], colours[1]),
      lift: 0.1,
      shadow: 0,
    }),
  );
  pen.fill(outer + inner, wash, { rule: 'evenodd', alpha: 0.35 });
  pen.clipped(inner, () => pen.stroke(inner, wash, 26, { blur: 11, alpha: 0.42 }));
  pen.stroke(inner, '#ffffff90', 1.2);
  glass(pen, outer, { tint: colours[0], band: 9, highlights });
}

export function vessel(pen: Pen, measures: GlassMeasures, colours: readonly [string, string]): void {
  const {
    than: [left, right],
    vai,
    day,
  } = measures;
  glassWall(pen, vesselOutline(measures, GLASS_BAND), vesselOutline(measures, 0), colours, [
    `M${left + 30} ${vai - 16}Q${left + 8} ${vai + 10} ${left + 12} ${day - 70}`,
    `M${left + 30} ${vai + 14}L${left + 27} ${vai + 70}`,
    `M${right - 11} ${vai + 50}Q${right - 4} ${day - 30} ${right - 60} ${day - 12}`,
  ]);
}

/** The mouth, seen a little from above. It gives the curve of its front, for beads and stones. */
export function lip(
  pen: Pen,
  { vanh, mieng: [left, right] }: { vanh: number; mieng: readonly [number, number] },
  material: Material,
  thickness = 13,
): string {
  const [from, to] = [left - 14, right + 14];
  const bow = (y: number, sag: number) =>
    `M${from} ${y}C${from + 8} ${y + sag} ${to - 8} ${y + sag} ${to} ${y}`;
  pen.wire(bow(vanh, -20), thickness * 0.7, { material, lift: -0.02, bend: 0.1 });
  pen.wire(bow(vanh + thickness * 0.8, 22), thickness * 0.6, { material, lift: 0.04, bend: 0.1 });
  pen.wire(bow(vanh, 22), thickness, { material, lift: 0.12, bend: 0.1 });
  return bow(vanh, 22);
}

export function plaqueBox(skin: keyof typeof PLAQUES): Box {
  const { x, y, w, h } = PLAQUES[skin];
  return { x: (x - w / 2) * JAR_SIDE, y: (y - h / 2) * JAR_SIDE, width: w * JAR_SIDE, height: h * JAR_SIDE };
}

/** Draws at both ends of a plaque, with the origin on the middle of its right end. */
export function atEnds(pen: Pen, { x, y, width, height }: Box, draw: (side: 1 | -1) => void): void {
  pen.mirrored(x + width / 2, side => pen.at({ x: width / 2, y: y + height / 2 }, () => draw(side)));
}

export const pill = ({ x, y, width, height }: Box, radius = height / 2): string =>
  roundRect(x, y, width, height, radius);
