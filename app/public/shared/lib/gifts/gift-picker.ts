// The dialog that chooses one or many gifts of the catalogue.
import type { GiftRow } from '../../../../types/rows.ts';
import { el, esc } from '../dom.ts';
import { addLayerStyles } from '../layers/layer-styles.ts';
import { openDialog } from '../layers/open-dialog.ts';
import { type GiftPick, nhomTheoTen } from './gift-list.ts';
import { doc, khop, SEARCH_HINT } from './gift-search.ts';
import { isPicked, pickOf, type Selection, selectionOf, togglePick } from './gift-selection.ts';
import { addGiftStyles, oQua } from './gift-tile.ts';

/**
 * Only an explicit false in `nhieu` gives the single choice, which has no footer; when absent it
 * counts as true.
 */
export interface PickerOptions {
  kho: readonly GiftRow[];
  daChon?: readonly GiftPick[];
  /** Several gifts at once; otherwise the first click chooses and closes. */
  nhieu?: boolean;
  /** One tile for all gifts of a name. */
  gop?: boolean;
  tieuDe?: string;
  /** Stands behind the number of gifts. */
  ghiChu?: string;
}

const EMPTY_CATALOGUE =
  'Kho quà trống. Danh sách quà do chính trang LIVE của TikTok tải xuống, nên app chỉ thu thập được khi bạn bấm Kết nối vào một phòng đang LIVE. Kết nối một lần là kho tự đầy và được lưu lại.';

/** Cheapest first, gifts without a price last. */
function pickable(catalogue: readonly GiftRow[]): GiftRow[] {
  const price = (gift: GiftRow) => gift.diamond_count ?? Number.MAX_SAFE_INTEGER;
  // `filter` gives a new array, so the sort leaves the caller's catalogue in its order.
  return catalogue
    .filter(gift => gift.name)
    .sort((a, b) => price(a) - price(b) || a.name.localeCompare(b.name, 'vi'));
}

/** One opening of the dialog. */
class GiftPicker {
  readonly dialog: HTMLElement;
  private readonly search = el('input', {
    className: 'input',
    type: 'search',
    placeholder: SEARCH_HINT,
    attrs: { 'aria-label': 'Tìm quà' },
  });
  /**
   * Kept for the whole opening, even when `body` shows the text for an empty catalogue; `draw`
   * then works on a grid that stands nowhere.
   */
  private readonly grid = el('div', { className: 'kq-luoi' });
  private readonly chosenCount = el('span', { className: 'hint kq-dem' });
  private readonly options: PickerOptions;
  /**
   * Takes the picks, or null for giving up. The picker does not close itself; `chon` ties this to
   * the answer of the open dialog.
   */
  private readonly answer: (picks: GiftPick[] | null) => void;
  private readonly gifts: GiftRow[];
  private readonly selection: Selection;
  /** What the search leaves, in the order of the tiles. */
  private shown: GiftRow[] = [];

  /**
   * The order matters: `head`, `body` and `footer` read the options and gifts set before them, and
   * `draw` also needs the selection.
   */
  constructor(options: PickerOptions, answer: (picks: GiftPick[] | null) => void) {
    this.options = options;
    this.answer = answer;
    this.gifts = pickable(options.kho);
    this.selection = selectionOf(options.daChon ?? []);
    this.search.oninput = () => this.draw();
    this.grid.onclick = event => this.click(event);
    this.dialog = el('div', { className: 'kq-hop' }, this.head(), this.search, this.body());
    if (options.nhieu !== false) this.dialog.append(this.footer());
    this.draw();
  }

  focus(): void {
    this.search.focus();
  }

  private head(): HTMLElement {
    const { nhieu = true, tieuDe = 'Kho quà TikTok', ghiChu = '' } = this.options;
    const names = new Set(this.gifts.map(gift => gift.name)).size;
    const hint = nhieu ? 'bấm để chọn / bỏ chọn' : 'bấm để chọn';
    const count = names ? `${names} quà — ${hint}${ghiChu}` : '';
    return el(
      'div',
      { className: 'dialog-head' },
      el('div', {}, el('h2', { className: 'card-title' }, tieuDe), el('p', { className: 'hint' }, count)),
      button('Đóng', 'btn btn-sm', () => this.answer(null)),
    );
  }

  /**
   * Decided by the catalogue, not by the search: a search that finds nothing leaves an empty grid
   * and not this text.
   */
  private body(): HTMLElement {
    return this.gifts.length > 0
      ? this.grid
      : el('p', { className: 'empty-state kq-trong' }, EMPTY_CATALOGUE);
  }

  private footer(): HTMLElement {
    return el(
      'div',
      { className: 'dialog-actions' },
      this.chosenCount,
      button('Bỏ chọn hết', 'btn', () => this.clear()),
      button('Xong', 'btn btn-primary', () => this.answer([...this.selection.values()])),
    );
  }

  private draw(): void {
    const query = doc(this.search.value);
    // The search comes before the grouping, so a group covers only the matches: with one name at 1
    // and at 399, the search "10-500" leaves the second row, and its tile shows 399 instead of
    // 1–399.
    const found = this.gifts.filter(gift => khop(gift, query));
    this.shown = this.options.gop ? nhomTheoTen(found) : found;
    // This becomes markup, so id and name are escaped here. The fresh tiles carry no marks until
    // `drawMarks` has run.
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
    this.chosenCount.textContent = `Đã chọn ${this.selection.size} món`;
  }

  /**
   * Also drops the chosen gifts that the present search hides.
   */
  private clear(): void {
    this.selection.clear();
    this.drawMarks();
  }

  private click(event: Event): void {
    const tile = (event.target as Element).closest('.kq-o');
    // Finds the gift by the tile's place, which works because `oQua` gives one element for each
    // entry of `shown`. A grouped tile stands for the first gift of its group, whose id it
    // carries.
    const gift = tile && this.shown[[...this.grid.children].indexOf(tile)];
    if (!gift) return;
    if (this.options.nhieu === false) {
      this.answer([pickOf(gift)]);
      return;
    }
    togglePick(this.selection, gift);
    this.drawMarks();
  }
}

const button = (text: string, className: string, onclick: () => void) =>
  el('button', { type: 'button', className, onclick }, text);

/**
 * Gives up the dialog that was opened last; does nothing until there has been one.
 */
let closeLast = () => {};

/** The chosen gifts, or null when the dialog was closed without "Xong". A page has one such dialog at a time. */
export function chon(options: PickerOptions): Promise<GiftPick[] | null> {
  addLayerStyles();
  addGiftStyles();
  closeLast();
  // The arrow function is needed: `answer` is declared only in the next statement, and passing it
  // directly would throw. For the same reason the constructor must not call it.
  const picker = new GiftPicker(options, picks => answer(picks));
  const { answer, answered } = openDialog<GiftPick[]>(picker.dialog);
  closeLast = () => answer(null);
  // Comes after `openDialog` has taken the dialog, since an element outside the document cannot
  // take the focus.
  picker.focus();
  return answered;
}
