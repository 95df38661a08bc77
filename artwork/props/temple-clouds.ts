/*
 * Draws golden clouds, either one curled motif in a chosen metal or a wide bank put together from
 * layers. The bank is painted from back to front: wisps at the sides, then the billows, then the
 * sparkles. Within the billows the order of the list decides which covers which, so the lower row
 * comes last. Wisps and billows share one matte look and differ in lift.
 */
import { GOLD, hornWidth, material, PALE_GOLD, type Pen, type Place, sparkle, swell } from '../kit/index.ts';
import { curledCloud } from '../motifs/flowers.ts';
import { billow } from './blossoms.ts';

const SUNLIT = material('#a04808 #d8801a #f6b438 #ffd868 #fff0b0 #fffdf0', 'matte');

/** A cloud cast in metal, as on carvings. */
export function goldCloud(pen: Pen, place: Place, metal = GOLD): void {
  pen.at(place, () => curledCloud(pen, { material: metal }));
}

/** A soft, sunlit bank about 900 wide and 230 high round the origin. */
export function cloudBank(pen: Pen, place: Place): void {
  const look = { material: SUNLIT, shadowColour: '#a0480890' };
  const billows = [
    [290, 4, 46],
    [212, -22, 60],
    [104, -40, 70],
    [0, -44, 74],
    [246, 44, 42],
    [160, 40, 56],
    [62, 46, 62],
  ] as const;
  pen.at(place, () => {
    pen.mirrored(0, () => {
      for (const wisp of ['M280 14C360 56 390 -14 456 6', 'M220 62C290 100 330 50 388 72'])
        pen.part(swell(wisp, hornWidth(26)), { ...look, lift: 0.08 });
    });
    for (const [x, y, radius] of billows)
      pen.mirrored(0, side => {
        // The billow at x = 0 is its own mirror image, so it is drawn on one side only and not
        // twice in the same place.
        if (x > 0 || side === 1)
          billow(
            pen,
            x,
            y,
            radius,
            { ...look, lift: 0.06 - y / 900 },
            { material: y > 0 ? PALE_GOLD : GOLD },
          );
      });
    for (const [x, y] of [
      [-240, -62],
      [130, -92],
      [326, 10],
    ] as const)
      sparkle(pen, x, y, 30);
  });
}
