// The dialog that chooses one or many gifts of the catalogue. A page has one; it is built on first use.
import { boDau } from '../../../common/fold-text.ts';
import type { GiftRow } from '../../../types/rows.ts';
import { el, esc } from './dom.ts';
import { dongKhiBamNen } from './float-layer.ts';
import { foldedNames, type GiftPick, nhomTheoTen } from './gift-catalogue.ts';
import { doc, GOI_Y, khop } from './gift-search.ts';
import { addGiftStyles, oQua } from './gift-tile.ts';

/**
 * An absent `nhieu` counts as true, so the single choice has to be asked for with an explicit
 * false.
 */
export interface PickerOptions {
  kho: readonly GiftRow[];
  /**
   * Copied into a selection when the dialog opens, so clicks never change the caller's array.
   */
  daChon?: readonly GiftPick[];
  /** Several gifts at once; otherwise the first click chooses and closes. */
  nhieu?: boolean;
  /** One tile for all gifts of a name. */
  gop?: boolean;
  tieuDe?: string;
  /** Stands behind the number of gifts. */
  ghiChu?: string;
}

export const KHO_TRONG =
  'Kho quà trống. Danh sách quà do chính trang LIVE của TikTok tải xuống, nên app chỉ thu thập được khi bạn bấm Kết nối vào một phòng đang LIVE. Kết nối một lần là kho tự đầy và được lưu lại.';

/** The chosen gifts in the order in which they were chosen. */
export type Selection = Map<string, GiftPick>;

/**
 * The prefix keeps ids and names apart in one map: a pick with id 12 has the key "#12", one
 * without an id has "@" and its folded name.
 */
const keyOf = ({ id, ten }: GiftPick): string => (id ? `#${id}` : `@${boDau(ten)}`);
const pickOf = (gift: GiftRow): GiftPick => ({ id: gift.id || null, ten: gift.name });
const nameKeys = (gift: GiftRow): string[] => foldedNames(gift).map(name => `@${name}`);

/**
 * Picks with the same key become one: ids 7, 9, 7 give two entries, with 7 still first but holding
 * the last pick's name.
 */
export const selectionOf = (picks: readonly GiftPick[]): Selection =>
  new Map(picks.map(pick => [keyOf(pick), { id: pick.id || null, ten: pick.ten }]));

/** A pick from before ids were stored still marks every gift of its name. */
export const isPicked = (selection: Selection, gift: GiftRow): boolean =>
  [keyOf(pickOf(gift)), ...nameKeys(gift)].some(key => selection.has(key));

export function togglePick(selection: Selection, gift: GiftRow): void {
  const pick = pickOf(gift);
  if (selection.delete(keyOf(pick))) return;
  // `filter` is used for its deletes: it goes through all the names, where `some` would stop at
  // the first hit.
  const oldPicks = nameKeys(gift).filter(key => selection.delete(key));
  if (oldPicks.length === 0) selection.set(keyOf(pick), pick);
}

/** Cheapest first, gifts without a price last. */
function pickable(catalogue: readonly GiftRow[]): GiftRow[] {
  // A price of 0 is kept and sorts first; two gifts without a price differ by 0, so their names
  // decide.
  const price = (gift: GiftRow) => gift.diamond_count ?? Number.MAX_SAFE_INTEGER;
  return catalogue
    .filter(gift => gift.name)
    .sort((a, b) => price(a) - price(b) || a.name.localeCompare(b.name, 'vi'));
}

/**
 * The elements are built once and serve every opening, while `open` replaces the state of the last
 * one. `settle` is set as long as a caller waits, and only `close` answers it.
 */
class GiftPicker {
  private readonly title = el('h2', { className: 'card-title' });
  private readonly count = el('p', { className: 'hint' });
  private readonly search = el('input', { className: 'input', type: 'search', placeholder: GOI_Y });
  private readonly grid = el('div', { className: 'kq-luoi' });
  private readonly empty = el('p', { className: 'empty-state kq-trong', textContent: KHO_TRONG });
  private readonly chosenCount = el('span', { className: 'hint kq-dem' });
  private readonly footer: HTMLElement;
  private readonly layer: HTMLElement;

  private options: PickerOptions = { kho: [] };
  private gifts: GiftRow[] = [];
  /** What the search leaves, in the order of the tiles. */
  private shown: GiftRow[] = [];
  private selection: Selection = new Map();
  private focusBefore: Element | null = null;
  private settle: ((picks: GiftPick[] | null) => void) | null = null;

  constructor() {
    const button = (text: string, className: string, onclick: () => void) =>
      el('button', { type: 'button', className, textContent: text, onclick });
    this.footer = el(
      'div',
      { className: 'dialog-actions' },
      this.chosenCount,
      button('Bỏ chọn hết', 'btn', () => this.clear()),
      button('Xong', 'btn btn-primary', () => this.close([...this.selection.values()])),
    );
    this.search.setAttribute('aria-label', 'Tìm quà');
    this.search.oninput = () => this.draw();
    // One handler on the grid, because `draw` replaces the tiles and would take handlers of their
    // own with them.
    this.grid.onclick = event => this.click(event);
    const head = el('div', {}, this.title, this.count);
    const close = button('Đóng', 'btn btn-sm', () => this.close(null));
    const dialog = el(
      'div',
      { className: 'dialog kq-hop', attrs: { role: 'dialog', 'aria-modal': 'true' } },
      el('div', { className: 'dialog-head' }, head, close),
      this.search,
      this.grid,
      this.empty,
      this.footer,
    );
    this.layer = el('div', { className: 'vzl-lop-mo', hidden: true }, dialog);
    dongKhiBamNen(this.layer, () => this.close(null));
    document.body.append(this.layer);
  }

  open(options: PickerOptions): Promise<GiftPick[] | null> {
    // A caller that still waits gets null. This has to come first: it gives the focus back, so
    // that `focusBefore` below does not become the search field of this same dialog.
    this.close(null);
    this.options = options;
    this.gifts = pickable(options.kho);
    this.selection = selectionOf(options.daChon ?? []);
    this.focusBefore = document.activeElement;
    this.search.value = '';
    this.drawFrame();
    this.draw();
    this.layer.hidden = false;
    this.search.focus();
    document.addEventListener('keydown', this.onKey);
    // The executor runs at once, so `settle` is set before a click or a key can arrive.
    return new Promise(resolve => {
      this.settle = resolve;
    });
  }

  /**
   * An arrow function in a field keeps `this` bound and gives adding and removing the listener the
   * same function.
   */
  private readonly onKey = (event: KeyboardEvent): void => {
    if (event.key === 'Escape') this.close(null);
  };

  /**
   * Answers at most once for an opening: `settle` is cleared before anything else, so a repeated
   * call does nothing. The focus is back in its place before the caller goes on.
   */
  private close(picks: GiftPick[] | null): void {
    const { settle } = this;
    if (!settle) return;
    this.settle = null;
    this.layer.hidden = true;
    document.removeEventListener('keydown', this.onKey);
    if (this.focusBefore instanceof HTMLElement) this.focusBefore.focus({ preventScroll: true });
    settle(picks);
  }

  private drawFrame(): void {
    const { nhieu = true, tieuDe = 'Kho quà TikTok', ghiChu = '' } = this.options;
    // Counts names, not rows, whether or not the tiles are grouped: three rows with two names show
    // 2.
    const names = new Set(this.gifts.map(gift => gift.name)).size;
    const hint = nhieu ? 'bấm để chọn / bỏ chọn' : 'bấm để chọn';
    this.title.textContent = tieuDe;
    this.count.textContent = names ? `${names} quà — ${hint}${ghiChu}` : '';
    this.footer.hidden = !nhieu;
    this.grid.hidden = names === 0;
    this.empty.hidden = names > 0;
  }

  private draw(): void {
    const query = doc(this.search.value);
    const found = this.gifts.filter(gift => khop(gift, query));
    this.shown = this.options.gop ? nhomTheoTen(found) : found;
    // Tiles and `shown` must keep the same order and number, since marks and clicks pair them by
    // index.
    this.grid.innerHTML = this.shown
      .map(gift => oQua(gift, { data: `data-id="${esc(gift.id)}" data-ten="${esc(gift.name)}"` }))
      .join('');
    this.drawMarks();
  }

  /** Leaves the tiles in place, so that focus and pictures stay. */
  private drawMarks(): void {
    this.shown.forEach((gift, index) => {
      const chosen = isPicked(this.selection, gift);
      this.grid.children[index]?.classList.toggle('kq-chon', chosen);
      this.grid.children[index]?.setAttribute('aria-pressed', String(chosen));
    });
    // Counts the whole selection, including gifts that the search hides.
    this.chosenCount.textContent = `Đã chọn ${this.selection.size} món`;
  }

  private clear(): void {
    this.selection.clear();
    this.drawMarks();
  }

  private click(event: Event): void {
    const tile = (event.target as Element).closest('.kq-o');
    // A click between the tiles finds no tile and ends at the check below.
    const gift = tile && this.shown[[...this.grid.children].indexOf(tile)];
    if (!gift) return;
    if (this.options.nhieu === false) {
      this.close([pickOf(gift)]);
      return;
    }
    togglePick(this.selection, gift);
    this.drawMarks();
  }
}

let picker: GiftPicker | null = null;

/** The chosen gifts, or null when the dialog was closed without "Xong". */
export function chon(options: PickerOptions): Promise<GiftPick[] | null> {
  addGiftStyles();
  // Built on the first call and not at import, since the constructor needs `document.body`.
  picker ??= new GiftPicker();
  return picker.open(options);
}
