// The board of "Đêm Halloween". It is stretched in height, so its sides are only twisted iron.
import {
  AMBER,
  AMETHYST,
  BRONZE,
  circle,
  ellipse,
  FIRE,
  flame,
  gem,
  IVORY,
  leaf,
  leafWidth,
  type Pen,
  roundRect,
  scroll,
  seeded,
  spread,
  swell,
} from '../../kit/index.ts';
import { bat, cobweb, pumpkin, VINE, witchHat } from '../../motifs/night.ts';

export const BOARD = { width: 600, height: 900 };
/**
 * One outline serves the background, the clip and both frame wires, which keeps the edges
 * together. The top rises to y 48 at the middle, halfway between the ends at 66 and the control
 * point at 30.
 */
const FACE = 'M34 110Q34 66 84 66H190Q300 30 410 66H516Q566 66 566 110V820Q566 862 520 862H80Q34 862 34 820Z';

function nightSky(pen: Pen): void {
  // The fixed seed gives the same stars on each run. Each star draws three numbers in turn, so an
  // extra call between them would shift all the stars after it.
  const chance = seeded(31);
  pen.fill(FACE, pen.linear([0, 40], [0, 870], '#341260f4', '#1e0a3cf4', '#170730f4', '#3c1240f4'));
  pen.clipped(FACE, () => {
    for (const _ of spread(70))
      pen.fill(
        circle(chance.between(40, 560), chance.between(70, 700), chance.between(0.6, 1.7)),
        '#ffe8c060',
      );
    pen.fill(ellipse(300, 900, 330, 110), '#ff6a1060', { blur: 40 });
    // Posts and rail are joined into one path running the same way round, so the half-clear colour
    // doesn't darken where they cross.
    const railings = spread(23, 50, 550).map(x => `M${x - 3} 862V812l-5 -3l8 -18l8 18l-5 3V862Z`);
    pen.fill(`${railings.join('')}M34 826h532v5H34Z`, '#12041ea0');
    pen.mirrored(300, () => pen.at({ x: 262, y: 70, scale: [-1, 1] }, () => cobweb(pen, 130)));
    // The clip keeps the inner half of this stroke, so the glow falls inwards from the edge.
    pen.stroke(FACE, '#a040ff70', 34, { blur: 14 });
  });
}

function candle(pen: Pen, x: number, top: number): void {
  // The foot is fixed at y 880 and the height follows from the top: 846 gives a candle 34 tall. A
  // top must stay above 880.
  pen.part(roundRect(x - 9, top, 18, 880 - top, 5), { material: IVORY });
  pen.fill(circle(x, top - 12, 26), pen.radial(x, top - 12, 26, '#ffc040b0', '#ff801000'));
  pen.at({ x, y: top, turn: -1.4 }, () => flame(pen, 28, 6, { material: FIRE, lift: 0.35, shadow: 0 }));
}

export function halloweenBoard(pen: Pen): void {
  nightSky(pen);
  pen.wire(FACE, 24, { material: AMETHYST, lift: -0.12, bend: 0.05, shadow: 8 });
  // Follows the same outline as the wider wire beneath it, leaving the amethyst visible on both
  // sides.
  pen.wire(FACE, 8, { material: AMBER, lift: 0.16, bend: 0.05 });
  pen.mirrored(300, side => {
    for (const y of spread(12, 140, 740)) {
      pen.part(swell(`M250 ${y + 46}C252 ${y + 24} 280 ${y + 24} 282 ${y}`, leafWidth(5)), {
        material: BRONZE,
        lift: 0.14,
      });
      pen.at({ x: 276, y: y + 14, turn: -0.9 }, () => leaf(pen, 24, 6, { material: VINE }));
    }
    pen.at({ x: 70, y: 62, turn: 0.16 }, () => scroll(pen, 200, 6, { material: BRONZE }));
    pen.at({ x: 10, y: 866, turn: 0.15 }, () => scroll(pen, 190, 5, { material: BRONZE }));
    pen.at({ x: 232, y: side === 1 ? 52 : 60, turn: 0.3, scale: 0.58 }, () => bat(pen));
    candle(pen, 140, 846);
    pen.at({ x: 240, y: 848, turn: -0.08, scale: 0.55 }, () => pumpkin(pen));
    pen.at({ x: 178, y: 869, turn: 0.12, scale: 0.32 }, () => pumpkin(pen));
  });
  gem(pen, 300, 864, 14, 18, { material: AMETHYST, setting: BRONZE });
  // A separate pass, so that these pumpkins lie over the corner scrolls and the bats.
  pen.mirrored(300, () => pen.at({ x: 62, y: 58, turn: 0.25, scale: 0.3 }, () => pumpkin(pen)));
  pen.at({ x: 300, y: 64, turn: -0.06, scale: [0.46, 0.36] }, () => witchHat(pen));
}
