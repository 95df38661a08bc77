// The scenes of a picture over a plaque.

import { soNguyen } from '../../../common/clean.ts';
import { randomBetween } from '../../../common/numbers.ts';
import { DU_AN, LAST_STAGE, TOP_LEVEL } from '../../../common/temple/tables.ts';
import type { TempleEffect } from '../../../types/temple.ts';
import { LE, soVN } from '../page/figures.ts';
import { bold, diamond, div, giftLine, huyHieu, promiseBox, styled } from '../page/parts.ts';
import type { PageState } from '../page/state.ts';
import {
  canh,
  firstLine,
  giver,
  inGold,
  mainPicture,
  many,
  newBuilding,
  plaque,
  radiance,
  type Scene,
  secondLine,
} from './anatomy.ts';

/**
 * Stands in for a temple name that is missing or empty.
 */
const NAMELESS_TEMPLE = 'Chùa';

/**
 * Every third star is hollow, starting with the first. Position, size and delay are passed as
 * custom properties, and the top stays within 58 percent, which leaves the lower part of the scene
 * free of stars.
 */
const star = (index: number): HTMLElement =>
  styled(div('star', index % 3 === 0 ? '✧' : '✦'), {
    left: `${randomBetween(6, 90)}%`,
    top: `${randomBetween(2, 58)}%`,
    size: `${randomBetween(14, 36)}px`,
    delay: `${randomBetween(0, 1.6)}s`,
  });

/**
 * The name and the merit in the message win; the level table fills in what is missing or zero. The
 * index is bounded first because it selects both the table entry and the picture.
 */
export function veNangCap({ chiSo, tenChua, ten, kc }: TempleEffect<'nang-cap'>, { anh }: PageState): Scene {
  const index = soNguyen(chiSo, 0, TOP_LEVEL, 0);
  const level = DU_AN[index]!;
  const lines = [
    firstLine('🏯 ', bold(tenChua || NAMELESS_TEMPLE), ' nâng cấp lên ', inGold(ten || level.ten), '!'),
    secondLine(`Công đức mùa này đạt ${soVN(kc || level.kc)}`, diamond()),
  ];
  // Without a temple photo `huyHieu` returns null and the building appears without a badge.
  const picture = newBuilding(`du-an-${index}`, huyHieu(anh));
  return {
    layers: [...radiance(true), ...many(18, star), ...canh(10, 'small'), picture, plaque(true, '', ...lines)],
  };
}

/**
 * The overlay queues only tiers 2 and 3 for this. Tier 3 is the great one, with gold, 18 petals
 * and a full-size picture; tier 2 gets 10 small petals and a small picture. Both take their words
 * from `LE`.
 */
export function veDaiLe(ritual: TempleEffect<'nghi-le'>): Scene {
  const { picture, verb, label } = LE[ritual.bac]!;
  const isGreat = ritual.bac === 3;
  return {
    layers: [
      ...radiance(isGreat),
      ...(isGreat ? canh(18) : canh(10, 'small')),
      mainPicture(picture, isGreat ? '' : 'small'),
      plaque(
        isGreat,
        label,
        firstLine('🙏 Thí chủ ', giver(ritual.ten), ` ${verb}!`),
        giftLine('second-line', ritual),
      ),
    ],
  };
}

export function veXongPhan(
  { chiSo, ten, nguoi, xu, loiHua }: TempleEffect<'cong-trinh'>,
  { anh, trangThai }: PageState,
): Scene {
  // Starts at 1, unlike the level in `veNangCap`, since this scene announces a finished stage. The
  // number also picks the picture.
  const stage = soNguyen(chiSo, 1, LAST_STAGE, 1);
  // The last stage changes the whole scene: gold, more petals, another label, and a sentence about
  // the finished temple instead of the stage's name.
  const isComplete = stage === LAST_STAGE;
  const temple = bold(trangThai?.tenChua || NAMELESS_TEMPLE);
  return {
    layers: [
      ...radiance(isComplete),
      ...(isComplete ? canh(18) : canh(12, 'small')),
      newBuilding(`cong-trinh-${stage}`, huyHieu(anh)),
      plaque(
        isComplete,
        isComplete ? 'CHÙA HOÀN THIỆN' : `CÔNG TRÌNH ${stage}/${LAST_STAGE}`,
        isComplete
          ? firstLine('🏯 ', temple, ' đã ', inGold('xây xong'), '!')
          : firstLine('🏗️ ', temple, ' hoàn thành ', inGold(ten ?? ''), '!'),
        secondLine('Nhờ thí chủ ', giver(nguoi), ` · cả phòng ${soVN(xu)} xu`),
        loiHua && promiseBox('🙏 Mời sư phụ thực hiện lời hứa', loiHua),
      ),
    ],
  };
}

/**
 * An empty `nguoi` makes `thanks` falsy, so the line is left out instead of thanking a nameless
 * giver.
 */
export function veXongHua({ loi, nguoi }: TempleEffect<'xong-hua'>): Scene {
  const thanks = nguoi && secondLine('Đa tạ thí chủ ', bold(nguoi), ' và cả phòng!');
  const board = plaque(true, '🙏 SƯ PHỤ ĐÃ GIỮ LỜI', firstLine(loi), thanks);
  // `plaque` takes no class names of its own, so the mark for a board without a picture is added
  // afterwards.
  board.classList.add('alone');
  return { layers: [board] };
}
