// What stations, claws and aircraft share.
import { circle, ellipse, material, type Pen, stations } from '../../kit/index.ts';

export const STEEL = material('#0c0e14 #30364a #626c84 #a0aac0 #dce4f0 #ffffff');
export const NEON = material('#006080 #00a8d8 #20dcff #80f4ff #d8ffff #ffffff', 'gloss');
export const GALAXY = material('#08021c #200858 #4818a8 #8040e8 #e090ff #ffffff');
const HEMP = material('#3a1c08 #70441c #a87438 #d4a45c #f0d090 #fff0c8', 'matte');

/**
 * The blurred halo lies under the lens. The gradient's centre is moved up and left by a quarter of
 * the radius for a highlight, and the repeated colour keeps the outer part solid.
 */
export function lamp(pen: Pen, x: number, y: number, radius: number, colour: string): void {
  pen.fill(circle(x, y, radius * 1.35), colour, { blur: radius / 2, alpha: 0.8 });
  pen.fill(
    circle(x, y, radius),
    pen.radial(x - radius / 4, y - radius / 4, radius * 1.3, '#fff', colour, colour),
  );
}

/**
 * A thin core with eight slanted strands over it. The number of strands doesn't grow with the
 * curve, so a much longer rope would show bare core between them.
 */
export function twistedRope(pen: Pen, curve: string, thickness: number): void {
  pen.wire(curve, thickness * 0.8, { material: HEMP, lift: -0.2, shadow: 2 });
  for (const place of stations(curve, 8)) {
    pen.at({ ...place, turn: place.turn + 0.8 }, () =>
      pen.part(ellipse(0, 0, thickness * 0.66, thickness * 0.3), { material: HEMP, shadow: 1 }),
    );
  }
}
