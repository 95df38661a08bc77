// The dialog "Kho quà TikTok": the catalogue at the left, the suggestions at the right.
import { boDau } from '../../../common/fold-text.ts';
import type { PickedGift } from '../../../types/layers-preview.ts';
import type { GiftRow } from '../../../types/rows.ts';
import { el } from '../../shared/lib/dom.ts';
import { foldedNames, nhanGia, nhomTheoTen } from '../../shared/lib/gifts/gift-list.ts';
import { openDialog } from '../../shared/lib/layers/open-dialog.ts';
import { picture } from '../../shared/lib/picture.ts';
import { closeButton, emptyNote, giftTile, searchedTiles } from './gift-dialog.ts';
import { pickOfRow, type Suggestion, type SuggestionSources, suggestions } from './suggestions.ts';

/**
 * Tiles and suggestion rows both end in this one callback, which closes the dialog with the gift.
 */
type Choose = (gift: PickedGift) => void;

/** Up to here the catalogue is only what the app comes with. */
const STARTER_ROWS = 60;

/**
 * Counts distinct names, not rows: three rows of which two are called Rose give "2 quà". An empty
 * catalogue gives no line, since the grid then shows its own note.
 */
function countLine(catalogue: readonly GiftRow[]): string {
  if (catalogue.length === 0) return '';
  // The limit is inclusive: 60 rows still get the hint, 61 do not.
  const more = catalogue.length <= STARTER_ROWS ? ' · kho đầy đủ tự về sau buổi live đầu tiên' : '';
  return `${new Set(catalogue.map(gift => gift.name)).size} quà${more}`;
}

function veKho({ catalogue, rules }: SuggestionSources, found: GiftRow[], choose: Choose): HTMLElement[] {
  // Tests the whole catalogue and not `found`, so that a search without a match does not claim
  // that nothing has been stored.
  if (catalogue.length === 0)
    return [emptyNote('Kho quà chưa có gì. Kho đầy đủ tự về sau buổi LIVE đầu tiên app đọc được.')];
  // Names are folded here because they are compared with folded names below. A gift rule without a
  // value applies to any gift; it is left out, as it would otherwise have to mark the whole grid.
  const ruled = new Set(
    rules.filter(rule => rule.event_type === 'gift' && rule.event_value).map(rule => boDau(rule.event_value)),
  );
  return nhomTheoTen(found).map(gift => {
    const price = nhanGia(gift);
    const coin = price && el('span', { className: 'gift-coin' }, price);
    const tile = giftTile(gift, coin, () => choose(pickOfRow(gift)));
    // A gift can answer to several folded names, and one that has a rule is enough for the mark.
    // The tile stays clickable either way; only its class and tooltip change.
    if (!foldedNames(gift).some(name => ruled.has(name))) return tile;
    tile.classList.add('co-luat');
    tile.title += ' — đang có luật hiệu ứng';
    return tile;
  });
}

/**
 * A row without `pick` is still shown, but disabled, with the reason as its tooltip. Being
 * switched off is a separate matter: such a row is only styled differently, and its gift can still
 * be chosen.
 */
function suggestionRow(row: Suggestion, choose: Choose): HTMLElement {
  const { pick } = row;
  return el(
    'button',
    {
      type: 'button',
      className: row.isOff ? 'lp-goi-y tat' : 'lp-goi-y',
      disabled: !pick,
      title: pick ? 'Bấm để chọn món này cho ô' : (row.whyNoPick ?? ''),
      onclick: () => pick && choose(pick),
    },
    el('span', { className: 'lp-anh' }, picture(row.picture, { fallback: row.emoji, lazy: true })),
    el('span', {}, el('b', {}, row.name), el('small', {}, row.detail), el('small', {}, `▶ ${row.action}`)),
  );
}

function veLuat(sources: SuggestionSources, choose: Choose): HTMLElement {
  // An empty heading yields no `h4`, so the rules follow without a title when no game stands above
  // them.
  const rows = suggestions(sources).flatMap(({ heading, rows }) => [
    heading && el('h4', {}, heading),
    ...rows.map(row => suggestionRow(row, choose)),
  ]);
  // Looks at the rules alone, so the note also appears beneath filled groups of the jar game or
  // the wheel.
  if (sources.rules.length === 0)
    rows.push(emptyNote('Chưa có luật Trò chơi Tự Động nào. Tạo luật ở trang Phát Video Tự Động.'));
  const link = el(
    'a',
    { href: '/admin/#luat', title: 'Mở trang Phát Video Tự Động để sửa luật' },
    'Sửa luật',
  );
  return el(
    'aside',
    { className: 'lp-kho-cot' },
    el('header', {}, el('h3', {}, 'Gợi ý quà · Trò chơi & luật'), link),
    el('div', { className: 'lp-kho-luat' }, ...rows),
  );
}

/** The picked gift, or null when the dialog was closed. */
export function askForGift(sources: SuggestionSources): Promise<PickedGift | null> {
  // The arrow is needed because `answer` is declared below and the tiles are drawn before that.
  // Passing `answer` itself would read it too early and throw.
  const choose: Choose = gift => answer(gift);
  const { search, grid } = searchedTiles(sources.catalogue, found => veKho(sources, found, choose));
  const title = el('h2', { className: 'card-title' }, 'Kho quà TikTok');
  const count = el('p', { className: 'hint' }, countLine(sources.catalogue));
  const dialog = el(
    'div',
    { className: 'kq-hop lp-kho', attrs: { 'aria-label': 'Kho quà TikTok' } },
    el(
      'div',
      { className: 'dialog-head' },
      el('div', {}, title, count),
      closeButton(() => answer(null)),
    ),
    el(
      'div',
      { className: 'lp-kho-than' },
      el('div', { className: 'lp-kho-cot' }, search, grid),
      veLuat(sources, choose),
    ),
  );
  const { answer, answered } = openDialog<PickedGift>(dialog);
  search.focus();
  return answered;
}
