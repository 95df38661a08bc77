// The card of the steal-and-return game: its switch, how a turn is called, and with which gifts.
import { KNOWN_GIFTS, TRO_CHOI_MAC_DINH } from '../../../common/jar/game-gifts.ts';
import type { JarGameConfig, JarGameGift, JarGameSide } from '../../../types/jar.ts';
import { byId, el } from '../../shared/lib/dom.ts';
import { thongBao } from '../../shared/lib/layers/toast.ts';
import { formatNumber } from '../../shared/lib/vietnamese.ts';
import { whenChanged } from '../../shared/lib/when-changed.ts';
import { choice, toggle } from '../frame/controls.ts';
import type { AdminPage } from '../frame/page.ts';
import { gameGiftOf, isSameGift, refusalToAdd } from './rules.ts';
import { giftPictures, nhanBacQua, SIDES, tierCells } from './tiers.ts';

/**
 * The settings field that holds each side's call gift. The side's own name is the field of its
 * gift list.
 */
const CALL_GIFT = { trom: 'kichTrom', cuu: 'kichCuu' } as const;
const REMOVE = 'Bỏ món quà này';

/** The server merges field by field, so a change of one side never undoes one of the other. */
const luuTc = (page: AdminPage, troChoi: Partial<JarGameConfig>) => void page.luu({ hu: { troChoi } });

/**
 * Undefined as long as the page has no state.
 */
const gameOf = (page: AdminPage) => page.layState()?.config.hu.troChoi;

/**
 * The game is read when the gift is picked, not when the store opens, so a change made in between
 * is taken into account. Without a state the pick is dropped.
 */
function pickGift(page: AdminPage, take: (gift: JarGameGift, game: JarGameConfig) => void): void {
  page.moKhoQua({
    chonQua(picked) {
      const game = gameOf(page);
      if (game) take(gameGiftOf(picked), game);
    },
  });
}

/**
 * The list is saved whole, with the new gift at its end, because a save replaces the side's field.
 * A refused gift gives a message and no save.
 */
function themQuaTroChoi(page: AdminPage, side: JarGameSide): void {
  pickGift(page, (gift, game) => {
    const refusal = refusalToAdd(game[side], gift);
    if (refusal) thongBao(refusal, 'loi');
    else luuTc(page, { [side]: [...game[side], gift] });
  });
}

function changeCallGift(page: AdminPage, side: JarGameSide): void {
  pickGift(page, (gift, game) => {
    // The new gift is compared with the call gift of the opposite side: for trom it is checked
    // against kichCuu and saved as kichTrom. A gift that called both sides could not tell which
    // one is meant.
    if (isSameGift(gift, side === 'trom' ? game.kichCuu : game.kichTrom))
      thongBao('Hai phe phải dùng hai quà gọi khác nhau', 'loi');
    else luuTc(page, { [CALL_GIFT[side]]: gift });
  });
}

/**
 * Returns two siblings, the picture and the text, for the caller to spread into its own box.
 * Anything in more follows the price on the same line.
 */
function describe(gift: JarGameGift, ...more: (Node | string)[]): HTMLElement[] {
  const price = el('small', {}, `${formatNumber(gift.kimCuong)} xu`, ...more);
  return [
    el('span', { className: 'tc-anh' }, ...giftPictures([gift])),
    el('span', {}, el('b', {}, gift.ten), price),
  ];
}

interface SideGifts {
  gifts: JarGameGift[];
  callGift: JarGameGift;
}

function drawSide(page: AdminPage, side: JarGameSide, { gifts, callGift }: SideGifts): void {
  const rows = gifts.map((gift, index) => {
    // Removes by position in the list as it was drawn: with three gifts, the button at index 1
    // saves those at 0 and 2.
    const onclick = () => luuTc(page, { [side]: gifts.filter((_, at) => at !== index) });
    const look = {
      className: 'btn btn-sm btn-ghost btn-icon',
      title: REMOVE,
      attrs: { 'aria-label': REMOVE },
    };
    const remove = el('button', { type: 'button', ...look, onclick }, '×');
    return el(
      'div',
      { className: 'tc-qua' },
      ...describe(gift, ' · ', nhanBacQua(side, gift.kimCuong)),
      remove,
    );
  });
  if (rows.length === 0)
    rows.push(el('div', { className: 'hint' }, 'Chưa có món quà nào. Bấm "+ Thêm quà" hoặc "Mặc định".'));
  byId(`hu-tc-ds-${side}`).replaceChildren(...rows);
  // The call gift is drawn without a remove button, since a side can change it but not be left
  // without one.
  byId(`tc-kich-${side}`).replaceChildren(...describe(callGift));
}

/**
 * Connects the controls once and then redraws them from each state the page hands out. The
 * handlers only save; what the card shows follows from the next draw.
 */
export function startJarGame(page: AdminPage): void {
  const card = byId('hu-tro-choi');
  byId('hu-tc-anh').append(...giftPictures([KNOWN_GIFTS.leonAndLion, KNOWN_GIFTS.corgi]));
  byId('hu-tc-bac').append(...tierCells());
  for (const side of SIDES) {
    // Stands until the first draw puts the real call gift in its place.
    byId(`tc-kich-${side}`).textContent = 'Chưa chọn';
    byId(`hu-tc-them-${side}`).onclick = () => themQuaTroChoi(page, side);
    // Replaces this side's whole list, while its call gift and the other side stay as they are.
    byId(`hu-tc-mac-dinh-${side}`).onclick = () => luuTc(page, { [side]: [...TRO_CHOI_MAC_DINH[side]] });
    // Both buttons must be in the card's markup, or this line throws and the rest of the card is
    // not set up.
    card.querySelector<HTMLElement>(`[data-doi-kich="${side}"]`)!.onclick = () => changeCallGift(page, side);
  }
  const drawSwitch = toggle('hu-tc-bat', bat => luuTc(page, { bat }));
  const drawMode = choice<JarGameConfig['cheDo']>('hu-tc-che-do', cheDo => luuTc(page, { cheDo }), 'cheDo');
  const sides = SIDES.map(side => {
    const draw = whenChanged((chosen: SideGifts) => drawSide(page, side, chosen));
    // Only the two fields that belong to the side are passed on, so flipping the switch or the
    // mode hands drawSide's wrapper the same gifts as before.
    return (game: JarGameConfig) => draw({ gifts: game[side], callGift: game[CALL_GIFT[side]] });
  });

  page.onDraw(({ config: { hu } }) => {
    drawSwitch(hu.troChoi.bat);
    drawMode(hu.troChoi.cheDo);
    card.classList.toggle('dang-tat', !hu.troChoi.bat);
    card.dataset['cheDo'] = hu.troChoi.cheDo;
    for (const draw of sides) draw(hu.troChoi);
  });
}
