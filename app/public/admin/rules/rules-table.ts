// The table of the rules: what fires each, what it does, and its switch and buttons.
import type { ListedRule } from '../../../types/rows.ts';
import { callApi } from '../../shared/lib/api.ts';
import { whileBusy } from '../../shared/lib/busy-button.ts';
import { byId, el, esc } from '../../shared/lib/dom.ts';
import { icon } from '../../shared/lib/gifts/gift-tile.ts';
import { vzlIcon } from '../../shared/lib/icon-markup.ts';
import { arrange } from '../../shared/lib/keyed-list.ts';
import { hoiDialog } from '../../shared/lib/layers/question.ts';
import { thongBao } from '../../shared/lib/layers/toast.ts';
import { showSkeleton } from '../lib/blocks.ts';
import { caches, onRead, refresh, shownOf } from '../lib/caches.ts';
import { describeRange, EVENT_LABELS } from '../lib/rule-texts.ts';
import { danhSachNguoiChoi } from './player-fields.ts';
import { openRuleForm } from './rule-form.ts';
import { moTaHanhDong } from './rule-words.ts';
import { banThuLuat } from './test-fire.ts';
import { volumeIcon } from './volume-field.ts';

/**
 * Draws the cached rules as table rows and carries out what their buttons ask. A row is kept under
 * a text made from its rule, so a redraw builds only the rows whose text is new. Rows also show
 * overlays and gifts, which that text does not follow, so news of either drops the kept rows. The
 * switch and the delete button do not alter their row; they send a request and read the rules
 * again, and the table is redrawn from that. The container from tableMarkup must be in the page
 * before startRulesTable runs.
 */
const TABLE = 'luat-bang';
/**
 * In the order of the cells in rowOf; the count also gives the width of the row for an empty
 * table.
 */
const COLUMNS = ['Tên hiệu ứng', 'Kích hoạt', 'Hành động', 'Phát ra', 'Bật', 'Thao tác'];

/** The rows, each by what it shows of its rule. Drawing hundreds anew takes a slow PC seconds. */
let drawn = new Map<string, HTMLElement>();

export const tableMarkup = `<div id="${TABLE}" class="luat-bang"></div>`;

export function startRulesTable(): void {
  showSkeleton(TABLE, 3, 'skel-row');
  // a gift's picture lies on TikTok's servers; without it the gift's name stands there
  byId(TABLE).addEventListener('error', ({ target }) => nameInstead(target), true);
  onRead('rules', () => renderRules(caches.rules));
  onRead('channels', drawAgain);
  onRead('gifts', drawAgain);
}

/**
 * Error events do not bubble, so the listener on the container has to catch them on the way down.
 * The alt text goes in as a plain string, which replaceWith turns into a text node and not into
 * markup.
 */
function nameInstead(picture: EventTarget | null): void {
  if (picture instanceof HTMLImageElement) picture.replaceWith(picture.alt);
}

/** The rows show overlays and gifts too; before the first rules there is nothing to draw. */
function drawAgain(): void {
  // Without this, an unchanged rule would get its old row back, with the old overlay or gift in
  // it.
  drawn.clear();
  // A table exists only once rules have been drawn; until then the skeleton stays.
  if (byId(TABLE).querySelector('table')) renderRules(caches.rules);
}

/** Reads the rules anew and draws them. */
export const loadRules = (): Promise<void> => refresh('rules');

export function renderRules(rules: readonly ListedRule[]): void {
  const shown = rules.map(rule => [shownOf(rule), rule] as const);
  // The old map is still read while the new one is built. With one of 200 rules changed, 199 rows
  // are taken over and one is made; rows of deleted rules are left out and so forgotten.
  drawn = new Map(shown.map(([text, rule]) => [text, drawn.get(text) ?? rowOf(rule)]));
  const none = el('tr', {}, el('td', { colSpan: COLUMNS.length, className: 'hint' }, 'Chưa có luật nào.'));
  // Without rules, a single hint row takes the place of the list.
  arrange(byId(TABLE).querySelector('tbody') ?? newTable(), rules.length > 0 ? [...drawn.values()] : [none]);
}

/** Gives its body. */
function newTable(): HTMLElement {
  const head = el('tr', {}, ...COLUMNS.map(name => el('th', { scope: 'col' }, name)));
  const body = el('tbody');
  // Replacing the children also removes the skeleton.
  byId(TABLE).replaceChildren(el('table', { className: 'table' }, el('thead', {}, head), body));
  return body;
}

/**
 * The buttons hold the rule object the row was built from, and a reused row keeps that older
 * object. The text from shownOf must therefore differ whenever something the row or its buttons
 * need differs.
 */
function rowOf(rule: ListedRule): HTMLTableRowElement {
  const name = el(
    'b',
    { className: 'cat-chu block max-w-[160px]', title: rule.name ?? '' },
    rule.name || '—',
  );
  const action = moTaHanhDong(rule);
  const cells = [
    [name],
    [triggerOf(rule), el('div', { className: 'duoi' }, eventLabel(rule), ...nhanNguoiChoi(rule))],
    [el('span', { className: 'cat-chu block max-w-[230px]', title: action }, action)],
    [placeOf(rule), outputOf(rule)],
    [switchOf(rule)],
    [buttonsOf(rule)],
  ];
  // turn finds the redrawn row again by this id.
  return el('tr', { data: { luat: String(rule.id) } }, ...cells.map(parts => el('td', {}, ...parts)));
}

function markup(html: string): HTMLElement {
  const text = document.createRange().createContextualFragment(html);
  // The title is read before el moves the nodes into the span, because a fragment is empty once it
  // has been inserted.
  return el('span', { className: 'cat-chu block max-w-[170px]', title: text.textContent ?? '' }, text);
}

/**
 * A type without a label is shown by its own key.
 */
const eventLabel = ({ event_type }: ListedRule): string => EVENT_LABELS[event_type] ?? event_type;

function triggerOf({ event_type, event_value }: ListedRule): HTMLElement {
  if (event_type === 'gift') return markup(icon(caches.gifts, { ten: event_value }, { co: 28 }));
  return markup(event_type === 'gift_range' ? describeRange(event_value) : esc(event_value));
}

/** The badge of the player filter, or nothing when everybody may fire the rule. */
export function nhanNguoiChoi({ nguoi_choi }: Pick<ListedRule, 'nguoi_choi'>): HTMLElement[] {
  const badge = (text: string, title: string) => [el('span', { className: 'badge', title }, text)];
  if (nguoi_choi === 'tim-doi') return badge('tim đội', 'Chỉ người có tim đội kích hoạt');
  if (nguoi_choi === 'super-fan') return badge('Super Fan', 'Chỉ Super Fan kích hoạt');
  // The two fixed words are dealt with above; what is left is read as a list of ids. One id is
  // shown itself, while three become "3 user" with the ids in the title.
  const ids = danhSachNguoiChoi(nguoi_choi);
  if (ids.length === 0) return [];
  return badge(ids.length === 1 ? ids[0]! : `${ids.length} user`, ids.join(', '));
}

function placeOf({ hanh_dong, channel_slug }: ListedRule): HTMLElement {
  if (hanh_dong === 'obs_canh') return el('span', { className: 'badge' }, 'OBS');
  if (hanh_dong === 'am_thanh') return el('span', { className: 'badge' }, 'loa máy');
  // A rule without an overlay shows the first one, the same choice the editor makes for it.
  return el('span', { className: 'badge mono' }, channel_slug ?? caches.channels[0]?.slug ?? 'hieuung1');
}

function outputOf({ hanh_dong, volume, repeat_combo }: ListedRule): HTMLElement {
  const line = el('div', { className: 'duoi' });
  if (hanh_dong !== 'obs_canh') {
    // Setting innerHTML replaces the whole content, so the percentage and the combo mark are
    // appended after it.
    line.innerHTML = volumeIcon(volume);
    line.append(`${volume}%`);
  }
  const title = 'Lặp lại hiệu ứng theo số lượng combo';
  if (repeat_combo) line.append(el('span', { title }, ' · ⟳ combo'));
  return line;
}

function switchOf({ id, enabled }: ListedRule): HTMLButtonElement {
  const title = enabled ? 'Đang chạy — bấm để tắt luật này' : 'Đang tắt — bấm để bật lại';
  const look = enabled ? 'badge-ok' : '';
  const button = el('button', { type: 'button', className: `badge ${look}`, title }, enabled ? 'Bật' : 'Tắt');
  // Boolean comes first so that a stored 1 or 0 gives "true" or "false", the words aria-pressed
  // takes.
  button.setAttribute('aria-pressed', String(Boolean(enabled)));
  // Asks for the opposite of the state this row was drawn with.
  button.onclick = () => void whileBusy(button, () => turn(id, !enabled));
  return button;
}

/** Sends the switch alone: the rest of the rule may be open in the editor. */
async function turn(id: number, enabled: boolean): Promise<void> {
  const { ok } = await callApi(`/api/triggers/${id}/enabled`, { method: 'PATCH', body: { enabled } });
  if (!ok) thongBao('Không đổi được trạng thái luật', 'loi');
  // Also after a failure, so that the switch shows what the server holds.
  await loadRules();
  // the switch that was pressed went with the old rows
  const drawnAnew = byId(TABLE).querySelector<HTMLElement>(`[data-luat="${id}"] [aria-pressed]`);
  // Focus falls to the body when the focused button is removed. If it is elsewhere, the user has
  // moved on and is not pulled back.
  if (document.activeElement === document.body) drawnAnew?.focus();
}

function buttonsOf(rule: ListedRule): HTMLElement {
  const button = (icon: string, label: string, title: string, onclick: () => void) => {
    // The button shows only an icon, so its name for screen readers comes from the label.
    const element = el('button', { type: 'button', title, onclick, ariaLabel: label });
    element.className = 'btn btn-sm btn-ghost btn-icon';
    element.innerHTML = vzlIcon(icon, 'vzl-icon--xs');
    return element;
  };
  return el(
    'div',
    { className: 'flex justify-end' },
    button('play', 'Test', 'Test — bắn thử luật này lên overlay', () => void banThuLuat(rule)),
    button('edit', 'Sửa', 'Sửa luật', () => openRuleForm(rule)),
    button('delete', 'Xoá', 'Xoá luật', () => void deleteRule(rule.id)),
  );
}

async function deleteRule(id: number): Promise<void> {
  if (!(await hoiDialog('Xoá luật này?', 'Xoá', true))) return;
  const { noAnswer } = await callApi(`/api/triggers/${id}`, { method: 'DELETE' });
  // Without an answer the table stays as it is. A refusal is an answer too and leads to a fresh
  // read.
  if (noAnswer) return;
  await loadRules();
  // The pressed button goes with its row, so the keyboard continues from the add button.
  byId('rule-them').focus({ preventScroll: true });
}
