// The gift catalogue on this page: the picker for the rule form, and the card that fires a test gift.
import type { GiftRow } from '../../../types/rows.ts';
import { type Channel, onReconnect } from '../../shared/lib/channel.ts';
import { byId } from '../../shared/lib/dom.ts';
import { nhomTheoTen, timQua } from '../../shared/lib/gifts/gift-list.ts';
import { chon } from '../../shared/lib/gifts/gift-picker.ts';
import { countOf, countToFire, defaultTestGift, fireTestGift } from '../../shared/lib/gifts/test-gift.ts';
import { vzlIcon } from '../../shared/lib/icon-markup.ts';
import { formatNumber } from '../../shared/lib/vietnamese.ts';
import { caches, onRead, readAgain } from '../lib/caches.ts';

/**
 * Keeps one gift, held in a module variable, as the subject of the test card, and lends the same
 * picker to the rule form. Reads of the catalogue land in `caches`, and the callback registered
 * for them fills an empty choice. A change of gift goes through `setComboGift`, which redraws
 * name, picture and total together, so the card shows what `fire` will send. `startGifts` has to
 * run first, because the card's other functions look up elements that it builds.
 */
export interface ComboGift {
  id: string;
  name: string;
  price: number | null;
  image: string | null;
}

/** With so few gifts the catalogue still holds only what the app came with. */
const OPENING_CATALOGUE = 60;

/**
 * Null as long as nothing is chosen. A catalogue read fills it only while it is null, so the
 * user's own choice survives later reads.
 */
let comboGift: ComboGift | null = null;

const comboMarkup = () => `
  <header class="card-head"><h2 class="flex items-center gap-2">${vzlIcon('gift-test')} Bắn thử quà (combo)</h2></header>
  <p class="hint mb-4" title="Giả lập đúng một lượt tặng có số lượng, y như TikTok gửi khi một người tặng liền tay. Luật thắng chạy thật lên overlay hiệu ứng của nó — kể cả luật theo khoảng giá trị, vì tổng được tính bằng giá quà × số lượng.">Giả lập một lượt tặng có số lượng; luật thắng chạy thật lên overlay.</p>
  <div class="flex flex-wrap items-end gap-3">
    <div class="field min-w-[200px] flex-1">
      <span id="combo-nhan">Món quà — bấm để đổi</span>
      <button type="button" id="combo-qua" class="btn h-10 justify-start" aria-labelledby="combo-nhan combo-ten">
        <img id="combo-anh" class="h-[30px] w-[30px] object-contain" alt="" referrerpolicy="no-referrer" hidden>
        <span id="combo-khong-anh" class="opacity-40">${vzlIcon('gift-catalog')}</span>
        <span id="combo-ten" class="min-w-0 flex-1 truncate text-left">Đang tải kho quà…</span><span aria-hidden="true">▾</span>
      </button>
    </div>
    <label class="field w-[110px]"><span>Số lượng</span>
      <input type="number" id="combo-so-luong" class="input h-10" min="1" max="9999" value="1"></label>
    <div class="field min-w-[120px]"><span>Tổng giá trị</span>
      <output id="combo-tong" class="input flex h-10 items-center font-semibold" for="combo-so-luong">—</output></div>
    <button type="button" id="combo-ban" data-every-click class="btn btn-primary h-10">${vzlIcon('gift-test', 'vzl-icon--sm')} Bắn thử</button>
  </div>
  <p id="combo-ghi-chu" class="mt-3 min-h-[20px] text-sm" role="status"></p>`;

/** Builds the card "Bắn thử quà (combo)" into its section and begins to follow the catalogue. */
export function startGifts(section: HTMLElement, channel: Channel): void {
  section.innerHTML = comboMarkup();
  // Registered ahead of the first `loadGifts` below, so that read can already supply the default
  // gift.
  onRead('gifts', pickDefaultComboGift);
  byId('combo-qua').onclick = () => void openGiftPicker('combo');
  byId('combo-so-luong').oninput = renderComboTotal;
  byId('combo-ban').onclick = () => void fire();
  // An address that fails to load gives way to the icon. `showPicture(null)` leaves `src` alone,
  // so this handler cannot set off another load and another error.
  byId('combo-anh').onerror = () => showPicture(null);
  channel.on('gifts-updated', () => void loadGifts());
  // Announcements sent while the connection was down are missed, so the catalogue is read again
  // once it is back.
  onReconnect(channel, loadGifts);
  void loadGifts();
}

/** Gives whether the catalogue could be read; a failure leaves everything as it was. */
export function loadGifts(): Promise<boolean> {
  return readAgain('gifts').then(
    () => true,
    () => false,
  );
}

/** "rule" writes the chosen gift's name into the rule form, "combo" makes it the gift of the test. */
export async function openGiftPicker(target: 'rule' | 'combo'): Promise<void> {
  // The catalogue is read before each opening; if that fails, no picker appears and the present
  // choice stays.
  if (!(await loadGifts())) return;
  const { gifts } = caches;
  const ghiChu = gifts.length <= OPENING_CATALOGUE ? ' · kho đầy đủ tự về sau buổi live đầu tiên' : '';
  // No answer, or an empty list, leaves `pick` undefined, and neither target is touched.
  const [pick] = (await chon({ kho: gifts, nhieu: false, gop: true, ghiChu })) ?? [];
  if (!pick) return;
  if (target === 'rule') writeIntoRule(pick.ten);
  else setComboGift(comboGiftOf(timQua(gifts, pick)));
}

function writeIntoRule(name: string): void {
  const field = byId<HTMLInputElement>('rule-event-value');
  field.value = name;
  // Setting `value` from a script raises no event of its own. This one bubbles, so listeners on
  // the field or on the form around it react as if the name had been typed.
  field.dispatchEvent(new Event('input', { bubbles: true }));
}

function comboGiftOf(gift: GiftRow | null): ComboGift | null {
  if (!gift) return null;
  const [namesakes] = nhomTheoTen(caches.gifts.filter(row => row.name === gift.name));
  // `||` instead of `??`, so an empty address also falls through to the picture of a gift with the
  // same name.
  const image = gift.image_url || namesakes?.image_url || null;
  return { id: gift.id, name: gift.name, price: gift.diamond_count, image };
}

/** The test is never without a gift once the catalogue holds any. */
export function pickDefaultComboGift(): void {
  // The second test also protects `cheapest`: `reduce` without a start value throws on an empty
  // array.
  if (comboGift || caches.gifts.length === 0) return;
  // An unknown price counts as 1e9, so such a gift loses to one with an ordinary price. With
  // prices null, 5 and 5 the first 5 wins, as the comparison is strict.
  const price = (gift: GiftRow) => gift.diamond_count ?? 1e9;
  const cheapest = () => caches.gifts.reduce((best, gift) => (price(gift) < price(best) ? gift : best));
  setComboGift(comboGiftOf(defaultTestGift(caches.gifts) ?? cheapest()));
}

export function setComboGift(gift: ComboGift | null): void {
  // Assigned before the redraw, since `renderComboTotal` reads the variable and gets no argument.
  comboGift = gift;
  byId('combo-ten').textContent = gift?.name ?? 'Chọn quà';
  showPicture(gift?.image ?? null);
  renderComboTotal();
}

function showPicture(address: string | null): void {
  const picture = byId<HTMLImageElement>('combo-anh');
  // Picture and icon are switched as a pair, so exactly one of them is visible.
  picture.hidden = !address;
  byId('combo-khong-anh').hidden = Boolean(address);
  if (address) picture.src = address;
}

export function renderComboTotal(): void {
  const total = byId('combo-tong');
  // Three cases: no gift, a gift of unknown price, a known price. A price of 0 is known and gives
  // a total of 0; a price of 5 with a count of 20 gives 100.
  if (!comboGift) total.textContent = '—';
  else if (comboGift.price === null) total.textContent = 'chưa biết giá';
  else {
    const value = comboGift.price * countOf(byId<HTMLInputElement>('combo-so-luong'));
    total.innerHTML = `<i class="diamond"></i>${formatNumber(value)}`;
  }
}

async function fire(): Promise<void> {
  if (!comboGift) return note('Chọn một món quà trước đã.', false);
  // Name and count are held before the request, because another gift may be picked while it runs;
  // the message must name the one that was fired.
  const { name } = comboGift;
  const count = countToFire(byId<HTMLInputElement>('combo-so-luong'));
  const { ok } = await fireTestGift(comboGift, count);
  if (ok) note(`Đã bắn ${name} ×${count}. Luật nào khớp sẽ chạy trên overlay hiệu ứng của nó.`, true);
  else note('Không bắn được — mất kết nối tới server.', false);
}

function note(text: string, ok: boolean): void {
  const line = byId('combo-ghi-chu');
  line.textContent = text;
  // Both classes are set on each call, so the colour of the previous message does not linger.
  line.classList.toggle('text-ok', ok);
  line.classList.toggle('text-danger', !ok);
}
