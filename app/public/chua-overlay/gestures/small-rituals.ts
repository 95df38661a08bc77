import { PLAIN_TITLE } from '../../../common/donations/merit.ts';
import { clamp, randomBetween } from '../../../common/numbers.ts';
import type { TempleBox, TempleEffect } from '../../../types/temple.ts';
import { frameSize } from '../../shared/lib/dom.ts';
import { LE } from '../page/figures.ts';
import { spotOf } from '../page/fit.ts';
import { addPassing, art, bold, div, giftLine, styled } from '../page/parts.ts';
import { putAt } from '../page/placement.ts';

const LE_TOI_DA = 6;
const CARD_MS = 3600;
const DRIFT = 30;

/** Incense or a lotus flies up from where the wooden fish stands. */
export function showSmallRitual(lane: HTMLElement, ritual: TempleEffect<'nghi-le'>, fish: TempleBox): void {
  const { picture, verb } = LE[ritual.bac]!;
  const frame = frameSize();
  const spot = spotOf(fish, frame);
  putAt(lane, spot);
  const card = div(
    ritual.bac === 0 ? 'small-ritual' : 'small-ritual lotus',
    art(picture),
    div('who', div('', bold(ritual.ten || PLAIN_TITLE), ` ${verb}`), giftLine('ritual-gift', ritual)),
  );
  addPassing(lane, styled(card, { drift: `${randomBetween(-DRIFT, DRIFT)}px` }), CARD_MS, LE_TOI_DA);
  // The fish usually stands near an edge, which would cut a long name.
  const reach = (card.offsetWidth / 2 + DRIFT) * spot.scale;
  card.style.left = `${(clamp(spot.x, reach, frame.width - reach) - spot.x) / spot.scale}px`;
}
