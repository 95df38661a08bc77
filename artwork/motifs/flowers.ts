// Flowers, clouds and crystals, each round or on the origin.
import {
  angles,
  circle,
  ellipse,
  hornWidth,
  type Look,
  type Material,
  type Pen,
  type Point,
  polygon,
  polyline,
  spiral,
  swell,
  tone,
} from '../kit/index.ts';

/** Seen from above, of radius 100. */
export function rose(pen: Pen, material: Material, edge?: Material): void {
  const petal = 'M-16 -8C-66 -26 -70 -78 -30 -92Q-10 -96 0 -103Q12 -95 32 -91C70 -76 66 -26 16 -8Z';
  const lip = 'M-58 -52C-58 -84 -22 -92 0 -103C22 -92 58 -84 58 -52C42 -80 -42 -80 -58 -52Z';
  // Rows of petals go from the outer to the inner, as count and scale. `row * 0.7` turns each row
  // against the last so that petals do not line up, and the extra width, 1.4 times at row 4, fills
  // out the small inner rows.
  for (const [row, [count, scale]] of (
    [
      [6, 1],
      [5, 0.79],
      [4, 0.6],
      [3, 0.43],
      [3, 0.28],
    ] as const
  ).entries()) {
    for (const turn of angles(count, row * 0.7)) {
      pen.at({ turn, scale: [scale * (1 + row * 0.1), scale] }, () => {
        // Dividing by `scale` makes up for the shrinking by the pen: 9 / 0.28 is about 32 units in
        // the innermost row, which is 9 again once scaled.
        pen.part(petal, { material, depth: -0.4, lift: -0.02 - row * 0.01, shadow: 9 / scale });
        pen.part(lip, { material, lift: 0.13, shadow: 4 });
        if (edge && row === 0)
          pen.wire('M-58 -52C-58 -84 -22 -92 0 -103C22 -92 58 -84 58 -52', 4, {
            material: edge,
            lift: 0.14,
            shadow: 1,
          });
      });
    }
  }
  pen.part(circle(0, 0, 11), { material, lift: -0.1 });
  pen.at({ x: -16, y: -2 }, () => pen.wire(polyline(spiral(52)), 4, { material, lift: 0.15, shadow: 2 }));
}

/** From the side, 100 high above the origin and 220 wide. */
export function carvedLotus(pen: Pen, back: Material, front: Material): void {
  const petal = 'M0 4C-34 -14 -34 -62 0 -100C34 -62 34 -14 0 4Z';
  // The back row is larger, 1.05 against 0.76, so its tips rise above the front one. Turns go from
  // the outermost petal to the upright one, which therefore ends on top of its row.
  const rows = [
    [back, 1.05, [1.5, 1.05, 0.55, 0]],
    [front, 0.76, [1.3, 0.72, 0]],
  ] as const;
  for (const [material, scale, turns] of rows) {
    for (const turn of turns) {
      pen.mirrored(0, () =>
        pen.at({ x: turn * 8, turn, scale }, () =>
          pen.part(petal, { material, profile: 'ridge', lift: 0.08 }),
        ),
      );
    }
  }
}

/** The curled cloud of temple carvings, about 190 wide, with its tail to the right. */
export function curledCloud(pen: Pen, look: Look): void {
  pen.part(swell('M0 14C50 34 80 -6 128 8', hornWidth(18)), { lift: 0.06, ...look });
  for (const [x, y, radius] of [
    [2, -18, 30],
    [38, 4, 23],
    [-36, 4, 25],
    [0, 16, 22],
  ] as const) {
    pen.part(circle(x, y, radius), { depth: 0.6, lift: 0.04, ...look });
    // A spiral that winds inward: its reach falls from 0.86 of the radius to 0.07 while the angle
    // grows by 9.8, about one and a half turns. From step 54 on the reach would be negative, so
    // more steps need a larger divisor than 62.
    const curl = Array.from({ length: 50 }, (_, step): Point => {
      const [reach, angle] = [radius * (0.86 - step / 62), 2.4 + step * 0.2];
      return [x + Math.cos(angle) * reach, y + Math.sin(angle) * reach];
    });
    pen.wire(polyline(curl), radius * 0.24, { lift: 0.14, shadow: 2, ...look });
  }
}

/** A soft heap, 200 wide and 100 high round the origin. */
export function puffyCloud(pen: Pen, material: Material): void {
  const back = circle(-20, -16, 40) + circle(32, -8, 33) + circle(-62, 12, 28) + circle(68, 16, 25);
  const front =
    circle(-40, 28, 23) +
    circle(-2, 22, 30) +
    circle(38, 30, 22) +
    circle(-78, 30, 19) +
    circle(76, 32, 17) +
    ellipse(0, 30, 80, 15);
  for (const heap of [back, front]) pen.part(heap, { material, depth: 0.9, lift: 0.04, shadow: 7 });
}

/** A six-sided point that stands on the origin. */
export function crystal(pen: Pen, length: number, half: number, material: Material): void {
  const [shoulder, tip] = [-length + half * 1.5, [0, -length] as const];
  // Four edges bound three faces. With a length of 100 and a half of 20 the shoulder is at -70;
  // the outer edges stay there and the inner ones drop to about -63, which bends the line under
  // the cap. `length` has to exceed 1.5 times `half`, or the shoulder sinks to the base.
  const edges = [-1, -0.4, 0.45, 1].map(share => ({
    x: share * half,
    y: shoulder + (1 - Math.abs(share)) * half * 0.6,
  }));
  pen.part(polygon([[-half * 0.7, 0], [-half, shoulder], tip, [half, shoulder], [half * 0.7, 0]]), {
    material,
  });
  // One light for each face, brightest on the left. With the offsets added below, the fills stay
  // between tones 0.05 and 0.94.
  for (const [index, light] of [0.74, 0.56, 0.3].entries()) {
    const [from, to] = [edges[index]!, edges[index + 1]!];
    const side = polygon([
      [from.x * 0.7, 0],
      [from.x, from.y],
      [to.x, to.y],
      [to.x * 0.7, 0],
    ]);
    const cap = polygon([[from.x, from.y], tip, [to.x, to.y]]);
    pen.fill(
      side,
      pen.linear(
        [0, 0],
        [0, shoulder],
        tone(material, light - 0.25),
        tone(material, light + 0.1),
        tone(material, light),
      ),
    );
    pen.fill(cap, tone(material, light + 0.2));
    pen.stroke(side + cap, tone(material, 0.95, 0.6), half / 16);
  }
}
