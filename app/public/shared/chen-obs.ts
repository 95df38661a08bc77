// Puts a button "Chèn vào OBS" beside every read-only field that shows one of the app's OBS addresses. It scans
// the page, since pages fill their fields late and redraw their lists.
import { laTrangObs } from '../../common/obs-pages.ts';
import type { InsertedSource, InsertFailure } from '../../types/obs.ts';
import { callApi } from './lib/api.ts';
import styles from './lib/chen-obs.css' with { type: 'text' };
import { addStyles, el } from './lib/dom.ts';
import { tenNguon } from './lib/obs-source-name.ts';

declare global {
  var __vzlChenObs: boolean | undefined;
}

const SCAN_MS = 1000;
const SUCCESS_MS = 9000;

const ICON = `<svg viewBox="0 0 24 24" width="15" height="15" fill="none" stroke="currentColor" stroke-width="2"
  stroke-linecap="round" aria-hidden="true"><rect x="2.5" y="4" width="19" height="13" rx="2"/><path
  d="M8 21h8M12 17v4M12 7.5v6M9 10.5h6"/></svg>`;

const bold = (text: string) => el('b', {}, text);

/** One read-only address and its button. */
interface Place {
  field: HTMLInputElement;
  button: HTMLButtonElement;
  label: HTMLElement;
}

const removals = new WeakMap<Element, number>();

/** The one result box under the field's row. Each message replaces the last, together with its removal. */
function showResult({ field }: Place, ...content: (Node | string)[]): HTMLElement {
  const row = field.parentElement ?? field;
  const below = row.nextElementSibling;
  const isBox = below instanceof HTMLElement && below.classList.contains('chen-obs-hop');
  const box = isBox ? below : el('div', { className: 'chen-obs-hop', attrs: { role: 'status' } });
  if (!isBox) row.after(box);
  clearTimeout(removals.get(box));
  box.replaceChildren(...content);
  return box;
}

function showSuccess(place: Place, source: InsertedSource): void {
  const { capNhat, ten, canh, rong, cao, manRong, manCao } = source;
  const size = `${rong}×${cao}, phủ kín màn hình ${manRong}×${manCao}, nằm trên cùng.`;
  const box = showResult(
    place,
    `✓ Đã ${capNhat ? 'cập nhật' : 'chèn'} nguồn `,
    bold(ten),
    ' vào cảnh ',
    bold(canh),
    ` — ${size}`,
  );
  box.classList.add('ok');
  removals.set(
    box,
    window.setTimeout(() => box.remove(), SUCCESS_MS),
  );
}

const setupSteps = () =>
  el(
    'ol',
    {},
    el('li', {}, 'Mở ', bold('OBS Studio'), ' (bản 28 trở lên).'),
    el(
      'li',
      {},
      'Vào ',
      bold('Công cụ (Tools) → Cài đặt máy chủ WebSocket'),
      ', tick ',
      bold('Bật máy chủ WebSocket'),
      ', cổng ',
      bold('4455'),
      '.',
    ),
    el(
      'li',
      {},
      'Có bật ',
      bold('xác thực'),
      ' thì bấm ',
      bold('Hiện thông tin kết nối'),
      ', chép mật khẩu dán vào ô dưới. Rồi bấm lại.',
    ),
  );

function passwordRow(place: Place): HTMLElement {
  const password = el('input', {
    type: 'password',
    className: 'input',
    placeholder: 'Mật khẩu WebSocket của OBS (nếu có)',
    autocomplete: 'off',
  });
  const save = async () => {
    // Whatever comes of it, the insert that follows shows it.
    await callApi('/api/obs', { method: 'PUT', body: { matKhau: password.value, bat: true } });
    await insert(place);
  };
  password.addEventListener('keydown', event => {
    if (event.key !== 'Enter') return;
    event.preventDefault(); // a form around the field must not send itself
    void save();
  });
  const button = el(
    'button',
    { type: 'button', className: 'btn btn-primary', onclick: save },
    'Lưu & chèn lại',
  );
  return el('div', { className: 'chen-obs-mat-khau' }, password, button);
}

function showFailure(place: Place, error: string, canCaiDat: boolean): void {
  const help = canCaiDat ? [setupSteps(), passwordRow(place)] : [];
  showResult(place, `⚠ ${error}`, ...help).classList.remove('ok');
}

async function insert(place: Place): Promise<void> {
  const { field, button, label } = place;
  const url = field.value.trim();
  const ten = tenNguon(url);
  if (!ten || button.disabled) return;
  button.disabled = true;
  const oldLabel = label.textContent;
  // the shorter words must not move the row
  button.style.minWidth = `${button.offsetWidth}px`;
  label.textContent = 'Đang chèn…';
  const reply = await callApi<InsertedSource & InsertFailure>('/api/obs/chen', {
    body: { url, ten },
    fallback: 'Chưa chèn được vào OBS.',
  });
  if (reply.noAnswer) showResult(place, '⚠ Không gọi được app — thử lại.');
  else if (reply.ok) showSuccess(place, reply.data);
  else showFailure(place, reply.error, reply.data.canCaiDat === true);
  button.disabled = false;
  label.textContent = oldLabel;
}

function addButton(field: HTMLInputElement): void {
  field.dataset['chenObs'] = '1';
  const label = el('span', {}, 'Chèn vào OBS');
  const button = el('button', {
    type: 'button',
    className: 'chen-obs btn',
    title:
      'Tạo nguồn Browser trong cảnh OBS đang phát — 1080×1920, phủ kín màn hình (cần bật WebSocket trong OBS)',
  });
  button.insertAdjacentHTML('afterbegin', ICON);
  button.append(label);
  button.addEventListener('click', () => void insert({ field, button, label }));
  const buttons = [...(field.parentElement?.querySelectorAll('button') ?? [])];
  (buttons.find(({ textContent }) => /Sao chép|Chép/.test(textContent ?? '')) ?? field).after(button);
}

/** The donor page and the webhook have addresses that may end like an overlay's. */
const isOverlay = (address: string): boolean =>
  address.startsWith(`${location.origin}/`) &&
  laTrangObs(new URL(address).pathname) &&
  tenNguon(address) !== '';

function scan(): void {
  for (const field of document.querySelectorAll<HTMLInputElement>('input[readonly]')) {
    if (!field.dataset['chenObs'] && isOverlay(field.value)) addButton(field);
  }
}

if (!globalThis.__vzlChenObs) {
  globalThis.__vzlChenObs = true;
  addStyles('chen-obs-styles', styles);
  scan();
  // A field that appears gets its button before it is painted, so the row does not jump; one whose address is
  // filled in later is found by the clock.
  new MutationObserver(scan).observe(document.documentElement, { childList: true, subtree: true });
  setInterval(scan, SCAN_MS);
}
