// Trying the effects out, their sizes and the volumes.
import { LIMITS } from '../../../common/temple/layout.ts';
import { wait } from '../../../common/waiting.ts';
import type { SizedEffectKind, TempleTestKind, TempleVolumes } from '../../../types/temple.ts';
import { whileBusy } from '../../shared/lib/busy-button.ts';
import { byId, el } from '../../shared/lib/dom.ts';
import { field, notice, noticeFailure } from '../../shared/lib/setup-page/page.ts';
import { percentSlider } from '../../shared/lib/setup-page/slider.ts';
import { isTouched } from '../../shared/lib/touched.ts';
import { callTemple, type TempleState } from '../frame/temple-state.ts';
import { sliderParts, sliderRow } from './slider-row.ts';

/**
 * Builds the buttons that try the effects out, the sliders for their sizes and those for the
 * volumes. A test goes to the server as `/thu`; a size or a volume is saved through the temple's
 * state, in a patch that holds only the one value that moved. Each slider also follows the
 * temple's state, but is left alone while the user is at it.
 */
const TEST_PAUSE_MS = 1500;

type Test<Kind = TempleTestKind> = [kind: Kind, label: string, nameInNotice: string];

const SIZED_TESTS: Test<SizedEffectKind>[] = [
  ['nghi-le', '🙏 Dâng quà', 'dâng quà (4 bậc nghi lễ)'],
  ['danh-hieu', '🎉 Lên danh hiệu', 'lên danh hiệu'],
  ['nang-cap', '🏯 Nâng cấp chùa', 'nâng cấp chùa'],
  ['cong-trinh', '🏗 Xong công trình', 'xong một phần công trình'],
  ['tao-nghiep', '😼 Tạo Nghiệp', 'Tạo Nghiệp (4 bậc, không trừ xu thật)'],
  ['xin-xam', '🎋 Xin xăm', 'xin xăm'],
  ['combo-mo', '🔥 Combo gõ mõ', 'combo gõ mõ'],
];

const SMALL_TESTS: Test[] = [
  ['loi-hua', '🙏 Lời hứa', 'xong mốc kèm lời hứa'],
  ['den', '🪷 Thả đèn', 'thả đèn hoa đăng'],
  ['go-mo', '🪵 Gõ mõ', 'gõ mõ'],
];

const VOLUMES: [keyof TempleVolumes, string][] = [
  ['hieuUng', 'Chuông / mõ hiệu ứng'],
  ['mo', 'Tiếng gõ mõ thả tim'],
  ['giong', 'Giọng đọc cảm ơn quà'],
];

async function runTest(temple: TempleState, [loai, , name]: Test): Promise<void> {
  const { obs } = await temple.call('/thu', { loai });
  // The test has been accepted either way; `obs` only decides whether the notice asks for the
  // source to be added.
  const where = obs ? ' và OBS.' : '. Chưa thấy nguồn chua.live trong OBS — thêm nguồn để xem trên live.';
  notice(`Đã chạy thử hiệu ứng ${name} trên khung này${where}`);
}

function testButton(temple: TempleState, test: Test): HTMLElement {
  const [kind, label] = test;
  const button = el('button', { type: 'button', className: 'btn btn-sm', data: { thu: kind } }, label);
  button.onclick = () =>
    whileBusy(button, async () => {
      // Caught inside, so the pause follows a failed test as well and the button stays busy for
      // another 1500 ms.
      await runTest(temple, test).catch(noticeFailure);
      await wait(TEST_PAUSE_MS);
    });
  return button;
}

function addSizeRow(temple: TempleState, test: Test<SizedEffectKind>): void {
  const [loai, label] = test;
  const id = `co-hieu-ung-${loai}`;
  const resize = async (percent: number) => {
    // `save` gives false instead of throwing and has already shown the reason, so only the preview
    // is skipped here.
    if (!(await temple.save({ coHieuUng: { [loai]: percent } }))) return;
    // The size is saved; its showing is a courtesy that may fail unseen.
    await callTemple('/thu', { loai, chiXemTruoc: true }).catch(() => {});
  };
  const reset = el('button', { type: 'button', className: 'btn btn-sm btn-icon btn-ghost' }, '↺');
  reset.title = 'Về cỡ gốc 100%';
  // The reset goes the way of a released slider: 100 is saved first, then the effect is shown at
  // that size.
  reset.onclick = () => resize(100);
  byId('hieu-ung').append(
    sliderRow(testButton(temple, test), ...sliderParts(id, label, LIMITS.effectSize), reset),
  );
  // Takes the slider by its id, so the row has to be in the page first.
  const show = percentSlider(id, { onRelease: resize });
  // A state that arrives during a drag must not pull the handle back, so a touched slider skips
  // `show`.
  temple.onState(({ coHieuUng }) => isTouched(field(id)) || show(coHieuUng[loai]));
}

export function startEffects(temple: TempleState): void {
  for (const test of SIZED_TESTS) addSizeRow(temple, test);
  byId('thu-nho').append(...SMALL_TESTS.map(test => testButton(temple, test)));
}

export function startVolumes(temple: TempleState): void {
  for (const [name, label] of VOLUMES) {
    const id = `am-${name}`;
    byId('am-luong').append(sliderRow(label, ...sliderParts(id, label, LIMITS.volume)));
    const show = percentSlider(id, { onRelease: percent => temple.save({ amLuong: { [name]: percent } }) });
    temple.onState(({ amLuong }) => isTouched(field(id)) || show(amLuong[name]));
  }
}
