/*
 * Spreads the stored rules over three lists: ordinary rules, top rules by rank, and the tier rule
 * that is open. On each draw of the store the lists are filtered afresh, and patchList creates,
 * updates or removes cards to match. A new rule is saved first and opened only once the stored
 * config contains it.
 */
import { taoMa } from '../../../common/clean.ts';
import {
  DEFAULT_FRAME,
  isOrdinary,
  PLAIN_EFFECT,
  TOP_RANKS,
  topRankOf,
} from '../../../common/room-entry/rules.ts';
import type { RoomEntryRule, RoomEntryState } from '../../../types/room-entry.ts';
import { byId } from '../../shared/lib/dom.ts';
import { type ListView, patchList } from '../../shared/lib/keyed-list.ts';
import { thongBao } from '../../shared/lib/layers/toast.ts';
import { emptyLine } from '../panel/parts.ts';
import type { EntryStore } from '../panel/store.ts';
import { RuleCard } from './card.ts';
import { letReorder } from './reorder.ts';

function cardList(store: EntryStore, list: HTMLElement, emptyText: string) {
  // The list helper hands back elements, while draw and dispose belong to the card, so this map
  // leads from one to the other.
  const cards = new WeakMap<HTMLElement, RuleCard>();
  const cells: ListView<RoomEntryRule>['cells'] = new Map();
  const tail = emptyLine(emptyText);
  return (rules: RoomEntryRule[], state: RoomEntryState) => {
    tail.hidden = rules.length > 0;
    patchList(list, rules, {
      cells,
      tail,
      create(rule) {
        const card = new RuleCard(store, rule.id);
        cards.set(card.element, card);
        return card.element;
      },
      // The position is counted within this list and not within the full set of stored rules.
      update: (cell, rule) => cards.get(cell)?.draw(rule, rules.indexOf(rule), state),
      removed: cell => cards.get(cell)?.dispose(),
    });
  };
}

async function addRule(store: EntryStore): Promise<void> {
  const frames = store.st?.khung ?? [];
  // The default frame is taken if the state offers it, else the first one offered. With frames A
  // and B and no default among them, A is used; with no frames at all the default name stands.
  const khung = frames.includes(DEFAULT_FRAME) ? DEFAULT_FRAME : (frames[0] ?? DEFAULT_FRAME);
  // The id is made here and not by the server, so the rule can be looked for in the reply.
  const id = taoMa('v');
  const audience = { loai: 'cap', tu: 10, den: null, users: [] };
  const rule = { ...PLAIN_EFFECT, ...audience, id, khung, ten: '', bat: true };
  const saved = await store.luu(({ quyTac }) => ({ quyTac: [...quyTac, rule] }));
  if (!saved) return;
  // A save can succeed and still come back without the new rule, and that is reported as a full
  // list.
  if (!saved.quyTac.some(stored => stored.id === id))
    return thongBao('Danh sách luật đã đầy — xoá bớt một luật rồi thêm lại.', 'loi');
  // Opening comes before the scroll because the search looks for the mo class, which a card
  // carries only while it is open.
  store.open(id);
  byId('vp-luat').querySelector('.mo')?.scrollIntoView({ block: 'nearest' });
}

export function startRuleLists(store: EntryStore): void {
  const drawOrdinary = cardList(store, byId('vp-luat'), 'Chưa có luật nào — bấm “Thêm luật”.');
  const drawTop = cardList(store, byId('vp-tiktok'), 'Chưa có mục nào.');
  const drawTier = cardList(store, byId('vp-len-cap'), '');
  byId('vp-them').onclick = () => addRule(store);
  letReorder(byId('vp-luat'), store);

  store.onDraw(state => {
    const rules = state.config.quyTac;
    // A tier rule has a card only while it is open; with none open the whole box is hidden below.
    const openTier = rules.filter(({ id, loai }) => loai === 'len-cap' && id === store.moRong);
    drawOrdinary(rules.filter(isOrdinary), state);
    // The order follows TOP_RANKS and not the stored list. A rank without a rule yields an empty
    // array, which flatMap drops.
    drawTop(
      TOP_RANKS.flatMap(rank => rules.find(rule => topRankOf(rule) === rank) ?? []),
      state,
    );
    drawTier(openTier, state);
    byId('vp-len-cap').hidden = openTier.length === 0;
  });
}
