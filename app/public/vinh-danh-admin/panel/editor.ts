// The editor of the open card.
import { frameOf, LOWEST_RANK } from '../../../common/honour/cards.ts';
import type { FrameCatalogueEntry, HonourCard, HonourPeriod } from '../../../types/honour.ts';
import { markChosen } from '../../likeboard-admin/frame/controls.ts';
import { el, setText } from '../../shared/lib/dom.ts';
import { iconNode } from '../../shared/lib/icon-markup.ts';
import { patchList } from '../../shared/lib/keyed-list.ts';
import { hoiDialog } from '../../shared/lib/layers/question.ts';
import { showPicture } from '../../shared/lib/picture.ts';
import { RANK_FRAMES_BASE } from '../../shared/lib/rank-frames/player.ts';
import { CardFields } from './fields.ts';
import type { HonourStore } from './store.ts';

const PERIODS: [HonourPeriod, string][] = [
  ['phien', 'Buổi live này'],
  ['tuan', 'Tuần này'],
  ['thang', 'Tháng này'],
];
/**
 * The index starts at 0 and ranks at 1, so the first pair is [1, "Top 1"] and the last one is
 * LOWEST_RANK itself.
 */
const RANKS = Array.from({ length: LOWEST_RANK }, (_, index): [number, string] => [
  index + 1,
  `Top ${index + 1}`,
]);

const isManual = (card: HonourCard) => card.cheDo === 'tay';
const hasLabel = (card: HonourCard) => card.duoi === 'nhan' || card.duoi === 'ca-hai';

/**
 * Label and hint share the first cell; the controls follow it as siblings, so a row can hold
 * several, as the one for period and rank does.
 */
const row = (label: string, hint: string, ...controls: HTMLElement[]) =>
  el('div', { className: 'lp-dong' }, el('div', {}, el('b', {}, label), el('small', {}, hint)), ...controls);

/**
 * The field nguon has two selects here, one in the manual row and one in the automatic row. Both
 * are kept up to date from the card and fields.only shows one of them, so switching the mode keeps
 * the chosen period.
 */
const personRows = (fields: CardFields) => [
  row('Tên thẻ', '', fields.text('ten', 'Tên thẻ')),
  row(
    'Chế độ',
    '',
    fields.buttons('cheDo', [
      ['tu-dong', 'Tự động'],
      ['tay', 'Bằng tay'],
    ]),
  ),
  fields.only(
    isManual,
    row('@ID TikTok', 'Người cần vinh danh', fields.text('tiktokId', '@ID TikTok', '@ngoc.anh_99')),
  ),
  fields.only(isManual, row('Số xu tính trong', '', fields.list('nguon', 'Số xu tính trong', PERIODS))),
  fields.only(
    card => !isManual(card),
    row(
      'Xếp theo xu',
      'Ai thả nhiều xu nhất',
      fields.list('nguon', 'Xếp theo xu', PERIODS),
      fields.list('hang', 'Hạng', RANKS),
    ),
  ),
  row('Tên hiển thị', 'Để trống = tên TikTok', fields.text('tenHien', 'Tên hiển thị', 'Tên TikTok')),
];

/**
 * The label's text field is shown only for nhan and ca-hai. For the other choices it is hidden
 * rather than removed, so it goes on following the card.
 */
const textRows = (fields: CardFields) => [
  row(
    'Dưới tên',
    '',
    fields.list('duoi', 'Dưới tên', [
      ['xu', 'Số xu'],
      ['nhan', 'Chữ'],
      ['ca-hai', 'Chữ + xu'],
      ['khong', 'Không'],
    ]),
    fields.only(hasLabel, fields.text('nhan', 'Chữ dưới tên', 'KING')),
  ),
  row(
    'Bố cục',
    '',
    fields.buttons('boCuc', [
      ['doc', 'Tên dưới'],
      ['ngang', 'Tên bên phải'],
    ]),
  ),
];

/**
 * A top frame's thumbnail comes from its rank, so hang 2 leads to layers/top-2/ring.png. Other
 * frames use their preview, or the full picture where there is none.
 */
const thumbnailOf = (frame: FrameCatalogueEntry): string =>
  frame.loai === 'top-frames'
    ? `${RANK_FRAMES_BASE}/layers/top-${frame.hang}/ring.png`
    : (frame.xemTruoc ?? frame.anh);

/**
 * The constructor builds every control except the frame tiles, and draw then updates them in
 * place. A change goes out as a patch for this card's id.
 */
export class CardEditor {
  readonly element: HTMLElement;
  private readonly fields: CardFields;
  private readonly styleRow: HTMLElement;
  private readonly grid = el('div', { className: 'tiles vd-luoi' });
  /**
   * Outlives the single draw, so that patchList can find the existing buttons by frame code
   * instead of building them anew.
   */
  private readonly tiles = new Map<string | number, HTMLElement>();
  private readonly chooseFrame: (code: string) => unknown;

  constructor(id: string, store: HonourStore) {
    this.fields = new CardFields(patch => store.save(id, patch));
    this.chooseFrame = khung => store.save(id, { khung });
    const styles = this.fields.buttons('kieuKhung', [
      ['dong', 'Động (SVGA)'],
      ['tinh', 'Tĩnh (PNG)'],
    ]);
    this.styleRow = row('Kiểu khung', 'Cùng bố cục, cùng ô tên', styles);
    const remove = el(
      'button',
      { type: 'button', className: 'btn btn-sm btn-danger' },
      iconNode('delete', 'vzl-icon--xs'),
      'Xoá thẻ',
    );
    // The question comes first: a refusal ends the chain before store.remove is reached.
    remove.onclick = async () => (await hoiDialog('Xoá thẻ này?', 'Xoá', true)) && store.remove(id);
    this.element = el(
      'div',
      { className: 'vd-sua' },
      ...personRows(this.fields),
      ...textRows(this.fields),
      this.styleRow,
      row('Cỡ', '', this.fields.size()),
      row('Chọn khung', '', this.grid),
      el('footer', {}, remove),
    );
  }

  draw(card: HonourCard, catalogue: FrameCatalogueEntry[]): void {
    const worn = frameOf(card.khung, catalogue);
    this.fields.draw(card);
    // The choice between moving and still applies to v3 frames alone. The row is hidden as well
    // when no worn frame is found.
    this.styleRow.hidden = worn?.loai !== 'v3';
    // The frame's code is handed over as id, the key by which its tile is recognised on the next
    // draw.
    patchList(
      this.grid,
      catalogue.map(frame => ({ id: frame.ma, frame })),
      {
        cells: this.tiles,
        // Runs for a new tile only and leaves it empty for update to fill. The click handler holds
        // just the code, so it stays right when the frame's name or picture changes.
        create: ({ id }) =>
          el(
            'button',
            { type: 'button', className: 'tile', onclick: () => this.chooseFrame(id) },
            el('span'),
            el('b'),
          ),
        update(tile, { frame }) {
          tile.title = frame.ten;
          // Relies on the order in create: the span for the picture is the first child and the b
          // for the name is the last.
          showPicture(tile.firstElementChild!, thumbnailOf(frame), { lazy: true, fallback: '🖼️' });
          setText(tile.lastElementChild, frame.ten);
          // Compared by identity, so frameOf has to return an entry of this very catalogue; a copy
          // would leave every tile unmarked.
          markChosen(tile, frame === worn);
        },
      },
    );
  }
}
