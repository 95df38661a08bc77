/*
 * Builds the scene of a fortune stick drawn from a tube, beside a card with its number, verse and
 * the asker's name.
 */
import type { TempleEffect } from '../../../types/temple.ts';
import { soVN } from '../page/figures.ts';
import { art, div, rooflessFrame, styled } from '../page/parts.ts';
import { giver, halo, inClauses, many, type Scene, secondLine } from './anatomy.ts';

export function veXinXam({ so, hangQue, cau, ten }: TempleEffect<'xin-xam'>): Scene {
  // Places run from -4 to 4, with 0 for the middle stick, so the styles can fan them out evenly to
  // both sides.
  const sticks = many(9, index => styled(div('stick'), { place: index - 4 }));
  const tube = div(
    'tube',
    ...sticks,
    div('stick drawn'),
    div('tube-wall', div('tube-seal', div('gilded', 'XĂM'))),
  );
  // Number 0 or none shows as 1, and a missing verse leaves just the quotation marks.
  const card = rooflessFrame(
    'stick-card',
    div('pill', `Quẻ số ${soVN(so || 1)} · ${hangQue || 'Thượng cát'}`),
    div('verse', ...inClauses(`“${cau ?? ''}”`)),
    secondLine('🎋 Thí chủ ', giver(ten), ' xin xăm'),
  );
  return {
    className: 'fortune',
    layers: [halo(true), div('tube-place', tube), art('linh-vat', 'mascot'), card],
  };
}
