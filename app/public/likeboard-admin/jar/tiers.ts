// The four tiers of the game as the streamer sees them, each with its two characters to try.
import { gameArtOf } from '../../../common/jar/artwork.ts';
import { KNOWN_GIFTS } from '../../../common/jar/game-gifts.ts';
import { TIERS, tierOfCoins } from '../../../common/jar/tiers.ts';
import type { JarGameGift, JarGameLevel, JarGameSide } from '../../../types/jar.ts';
import { callApi } from '../../shared/lib/api.ts';
import { whileBusy } from '../../shared/lib/busy-button.ts';
import { el } from '../../shared/lib/dom.ts';
import { thongBao } from '../../shared/lib/layers/toast.ts';
import { picture } from '../../shared/lib/picture.ts';
import { formatNumber } from '../../shared/lib/vietnamese.ts';

/**
 * The order counts: wherever the sides are mapped, trom is built first and cuu second.
 */
export const SIDES = ['trom', 'cuu'] as const;

/**
 * The wording for one side of a tier: sign opens its labels, short names it on the trial button,
 * and gear goes into the hint line.
 */
interface Character {
  sign: string;
  short: string;
  gear: string;
  /** Where they differ from the title that the character has in a turn. */
  figure?: string;
  /**
   * Replaces the title in the badge beside a gift.
   */
  tag?: string;
}

interface TierCard extends Record<JarGameSide, Character> {
  range: string;
  title: string;
  gifts: JarGameGift[];
}

/**
 * Only wording and sample gifts live here. Titles and budgets come from TIERS, and the tier of a
 * gift from tierOfCoins, so a change of the price limits there has to be repeated by hand in the
 * range texts.
 */
const CARDS: Record<JarGameLevel, TierCard> = {
  1: {
    range: '1 – 9 xu',
    title: 'Tập Sự Đáng Yêu',
    gifts: [KNOWN_GIFTS.gg, KNOWN_GIFTS.heartMe],
    trom: { sign: '🐱', short: 'Leon', gear: 'móc sắt dây thừng', figure: 'Mèo Leon Đeo Mặt Nạ' },
    cuu: { sign: '🕊️', short: 'Hạc Giấy', gear: 'máy bay giấy' },
  },
  2: {
    range: '10 – 99 xu',
    title: 'Siêu Quậy Corgi',
    gifts: [KNOWN_GIFTS.hatAndMustache, KNOWN_GIFTS.corgi],
    trom: { sign: '🐶', short: 'Corgi Trộm', gear: 'càng máy gắp thú + xích' },
    cuu: { sign: '👑', short: 'Corgi Thần', gear: 'máy bay hai tầng cánh' },
  },
  3: {
    range: '100 – 499 xu',
    title: 'Boss Công Nghệ',
    gifts: [KNOWN_GIFTS.sunglasses, KNOWN_GIFTS.swan],
    trom: { sign: '🕶️', short: 'Boss Leon', gear: 'càng robot thuỷ lực' },
    cuu: { sign: '🦢', short: 'Thiên Nga', gear: 'phản lực pha lê' },
  },
  4: {
    range: '≥ 500 xu',
    title: 'Huyền Thoại Tối Cao',
    gifts: [KNOWN_GIFTS.leonAndLion, KNOWN_GIFTS.firePhoenix],
    trom: {
      sign: '🦁',
      short: 'Sư Tử UFO',
      gear: 'gắp năng lượng thiên hà',
      figure: 'Sư Tử & Leon UFO',
      tag: 'Leon & Sư Tử UFO',
    },
    cuu: { sign: '🔥', short: 'Phượng Hoàng', gear: 'phi thuyền phượng hoàng' },
  },
};

/**
 * The first entry of a side in TIERS is its title.
 */
const titleOf = (tier: JarGameLevel, side: JarGameSide) => TIERS[tier][side][0];

export const giftPictures = (gifts: readonly JarGameGift[]): HTMLElement[] =>
  gifts.map(({ anh }) => picture(anh, { lazy: true }));

/**
 * The tier follows from the price alone, and the side picks the character. In tier 4 the trom side
 * has a tag and reads "Bậc 4 · 🦁 Leon & Sư Tử UFO"; a character without one shows its title.
 */
export function nhanBacQua(side: JarGameSide, coins: number): HTMLElement {
  const tier = tierOfCoins(coins);
  const { sign, tag = titleOf(tier, side) } = CARDS[tier][side];
  return el('span', { className: `tc-nhan cap-${tier}` }, `Bậc ${tier} · ${sign} ${tag}`);
}

/**
 * Shared by the picture buttons and the text buttons, so both start a trial in the same way. The
 * data value joins side and tier, as in trom:4.
 */
function trialButton(phe: JarGameSide, cap: JarGameLevel, className: string, content: Node | string) {
  const button = el('button', { type: 'button', className, data: { tcThu: `${phe}:${cap}` } }, content);
  button.onclick = async () => {
    const options = { body: { phe, cap }, fallback: 'Không bắn thử được trò chơi' };
    const { ok, error } = await whileBusy(button, () => callApi('/api/lop-phu/tro-choi-thu', options));
    // Success needs no message here; only a failure is told, with the fallback text given in the
    // options.
    if (!ok) thongBao(error, 'loi');
  };
  return button;
}

function figureOf(tier: JarGameLevel, side: JarGameSide): HTMLElement {
  const { station, aircraft } = gameArtOf(tier);
  // The trom side is pictured by its station and the cuu side by its aircraft, both from the
  // artwork of the same tier.
  const button = trialButton(
    side,
    tier,
    'tc-hinh',
    picture(side === 'trom' ? station : aircraft, { lazy: true }),
  );
  // The fuller name is used where a card has one: tier 1 of trom says "Mèo Leon Đeo Mặt Nạ", while
  // its cuu side falls back to the title.
  button.title = `Bấm để xem thử ${CARDS[tier][side].figure ?? titleOf(tier, side)}`;
  return button;
}

function lineOf(tier: JarGameLevel, side: JarGameSide): HTMLElement {
  const { sign, gear } = CARDS[tier][side];
  // The budget belongs to the tier, so both sides show the same number of coins and only the verb
  // differs.
  const reach = `${side === 'trom' ? 'trộm' : 'trả'} tới ${formatNumber(TIERS[tier].budget)} xu`;
  // Only the lowest tier of the trom side carries this warning.
  const caveat = side === 'trom' && tier === 1 ? ', dễ trượt' : '';
  return el(
    'p',
    { className: 'hint' },
    `${sign} `,
    el('b', {}, titleOf(tier, side)),
    ` (${gear}, ${reach}${caveat})`,
  );
}

/**
 * Each tier gets two ways to try each character, the picture and the labelled button below, which
 * makes four trial buttons a cell.
 */
function cellOf(tier: JarGameLevel): HTMLElement {
  const card = CARDS[tier];
  const buttons = SIDES.map(side =>
    trialButton(side, tier, 'btn btn-sm', `${card[side].sign} Thử ${card[side].short}`),
  );
  return el(
    'div',
    { className: `tc-o tc-bac cap-${tier}` },
    el(
      'div',
      { className: 'tc-anh' },
      el('b', { className: 'tc-nhan' }, card.range),
      ...giftPictures(card.gifts),
    ),
    el('div', { className: 'tc-doi' }, ...SIDES.map(side => figureOf(tier, side))),
    el('h3', {}, `Bậc ${tier} · ${card.title}`),
    ...SIDES.map(side => lineOf(tier, side)),
    el('div', { className: 'tc-doi' }, ...buttons),
  );
}

/**
 * Builds new elements at each call. The literal list keeps the numbers typed as levels, where the
 * keys of CARDS would come back as strings.
 */
export const tierCells = (): HTMLElement[] => ([1, 2, 3, 4] as const).map(cellOf);
