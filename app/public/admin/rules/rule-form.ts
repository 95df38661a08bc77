// The rule editor: one form for a new rule and for a stored one. The server's refusals are shown as
// they come.
import type { ListedRule } from '../../../types/rows.ts';
import { type ApiReply, callApi } from '../../shared/lib/api.ts';
import { whileBusy } from '../../shared/lib/busy-button.ts';
import { byId } from '../../shared/lib/dom.ts';
import { thongBao } from '../../shared/lib/layers/toast.ts';
import { warnOfLostPicture } from '../../shared/lib/media/unplayable.ts';
import { giayRaChu } from '../../shared/lib/seconds.ts';
import { openGiftPicker } from '../cards/gifts.ts';
import { renderVideoOptions } from '../cards/library.ts';
import { datGiayObs, veDanhSachCanh } from '../cards/obs-scene.ts';
import { renderRuleChannelOptions } from '../cards/overlays.ts';
import { chotHoatAnh } from '../lib/blocks.ts';
import { caches, refresh } from '../lib/caches.ts';
import { parseRangeValue, VALUE_FIELD } from '../lib/rule-texts.ts';
import { chosenAction, countOpening, fieldValue, setFieldValue, watchOpening } from './fields.ts';
import { changedFields, docLuat, numberRefusal, rememberOpened } from './form-values.ts';
import { dungNgheAm } from './listening.ts';
import { capNhatNguoiChoiUI, datNguoiChoi } from './player-fields.ts';
import { capNhatXemLuat, tatXemLuat } from './preview.ts';
import { doDaiAm, napDanhSachAm, quenThuVienCu, startSoundAction, veDanhSachAm } from './sound-action.ts';
import { banThuForm } from './test-fire.ts';
import { setRuleVolume } from './volume-field.ts';

/**
 * Moves one rule between the editor's fields and the server. Opening fills the trigger fields,
 * then the action fields, from a stored rule or with defaults for a new one, and only then shows
 * the blocks that fit the chosen event type and action. The rule-id field carries the state that
 * saving depends on: filled, it leads to an update, empty, to a new rule. An answer that arrives
 * after another rule was opened must leave the form alone, which the checks from watchOpening see
 * to.
 */
const COMBO_HINTS = {
  am_thanh: 'Lặp: tặng 5 cái thì đoạn âm thanh phát nối tiếp 5 lượt. Tối đa 20 lượt.',
  obs_canh: 'Lặp: tặng 5 cái thì giữ cảnh gấp 5 lần số giây, combo lên thêm thì cộng nối. Tối đa 20 lần.',
  video: 'Tối đa 20 lần cho một lượt tặng.',
};

const form = () => byId<HTMLFormElement>('rule-form');

export function startRuleForm(): void {
  startSoundAction();
  // Enter in a field would put a half-made rule on air
  form().onsubmit = event => event.preventDefault();
  byId('rule-luu').onclick = () => void save();
  byId('rule-them').onclick = () => void addRule();
  byId('rule-huy').onclick = closeForm;
  byId('rule-kho-qua').onclick = () => void openGiftPicker('rule');
  // Only visibility changes here; a value typed for the earlier event type stays in its field.
  byId('rule-event-type').onchange = () => {
    updateValueFieldUI();
    capNhatNguoiChoiUI();
  };
  byId('rule-nguoi-choi').onchange = capNhatNguoiChoiUI;
  // The cutter loads a file only while am_thanh is the chosen action, so doDaiAm has to run again
  // on each change. It also ends a sound that is being listened to.
  byId('rule-hanh-dong').onchange = () => {
    capNhatHanhDongUI();
    doDaiAm();
    void capNhatXemLuat();
  };
  byId('rule-video-id').onchange = () => {
    const clip = caches.videos.find(({ id }) => String(id) === fieldValue('rule-video-id'));
    if (clip) warnOfLostPicture(clip);
  };
  byId('rule-channel-id').onchange = () => void capNhatXemLuat();
  byId('rule-volume').oninput = () => setRuleVolume(fieldValue('rule-volume'));
  byId('luat-ban-thu').onclick = () => void banThuForm();
}

/** Opens the editor on a stored rule, or on a new one. */
export function openRuleForm(rule: ListedRule | null): void {
  countOpening();
  const isSameRule = watchOpening();
  hienRa(form());
  showError('');
  fillTrigger(rule);
  fillAction(rule);
  // Comes after both fills, because it reads the action and the event type back from the fields.
  capNhatHanhDongUI();
  // An edit sends changedFields(), while a new rule is sent whole and needs nothing to compare
  // with.
  if (rule) rememberOpened(rule);
  byId('luat-ban-thu').hidden = false;
  void capNhatXemLuat();
  // fillAction has already drawn the list from the library in memory; this draws it again from a
  // fresh one. For a rule without a sound, undefined keeps what was picked meanwhile, where null
  // would go back to the first file.
  void napDanhSachAm().then(() => {
    if (isSameRule()) veDanhSachAm(rule?.sound_id ?? undefined);
  });
  bringToTop(form());
  byId('rule-name').focus({ preventScroll: true });
}

/** A block shown while the window is hidden must not wait for its animation. */
export function hienRa(block: HTMLElement): void {
  block.hidden = false;
  chotHoatAnh(block);
}

function fillTrigger(rule: ListedRule | null): void {
  byId('rule-tieu-de').textContent = rule ? `Đang sửa: ${rule.name || `luật #${rule.id}`}` : 'Thêm luật mới';
  setFieldValue('rule-id', rule?.id);
  setFieldValue('rule-name', rule?.name);
  setFieldValue('rule-event-type', rule?.event_type ?? 'gift');
  // The combo hint written here still follows the action left from before; capNhatHanhDongUI
  // writes it again once fillAction has set the new one.
  updateValueFieldUI();
  // A range is stored in the same event_value as a single value. It is split into the two range
  // fields, and the single field is emptied so that the raw range text does not show up there.
  const isRange = rule?.event_type === 'gift_range';
  const { min, max } = parseRangeValue(isRange ? rule.event_value : null);
  setFieldValue('rule-event-value', isRange ? '' : rule?.event_value);
  setFieldValue('rule-range-min', min || '1');
  setFieldValue('rule-range-max', max);
  setFieldValue('rule-repeat-combo', rule?.repeat_combo ? '1' : '0');
  datNguoiChoi(rule?.nguoi_choi);
}

function fillAction(rule: ListedRule | null): void {
  setFieldValue('rule-hanh-dong', rule?.hanh_dong ?? 'video');
  setRuleVolume(rule?.volume ?? 100);
  setFieldValue('rule-am-tu', giayRaChu(rule?.am_tu_ms ?? 0));
  setFieldValue('rule-am-den', giayRaChu(rule?.am_den_ms));
  // Only a missing fade becomes 100; a stored 0 stays 0.
  setFieldValue('rule-am-fade-vao', rule?.am_fade_vao_ms ?? 100);
  setFieldValue('rule-am-fade-ra', rule?.am_fade_ra_ms ?? 100);
  // Has to run before veDanhSachAm, which draws from that library and hands the chosen file to the
  // cutter. The segment fields are filled earlier still, because the cutter draws what they hold.
  quenThuVienCu(rule?.sound_id ?? null);
  veDanhSachAm(rule?.sound_id ?? null);
  veDanhSachCanh(rule?.obs_canh ?? '');
  // Ten seconds is for a new rule alone; a stored value is handed over untouched.
  datGiayObs(rule ? rule.obs_giay : 10);
  renderVideoOptions(rule?.video_id ?? caches.videos[0]?.id);
  // a stored rule without an overlay plays on the first one
  renderRuleChannelOptions(rule && (rule.channel_id ?? caches.channels[0]?.id));
}

/** The window does not scroll beside the sidebar; its content column does. */
function bringToTop(block: HTMLElement): void {
  const column = block.closest('.app-content') ?? document.scrollingElement;
  if (!column) return;
  // Both tops are measured from the window, so the column's own top is taken off. With the column
  // at 60 and the block at 400, it scrolls by 400 - 60 - 16 = 324, which leaves the block 16
  // pixels below the column's top.
  const top = column === document.scrollingElement ? 0 : column.getBoundingClientRect().top;
  column.scrollTop += block.getBoundingClientRect().top - top - 16;
}

/** Shows what the chosen event type asks for. */
export function updateValueFieldUI(): void {
  const type = fieldValue('rule-event-type');
  // An event type without an entry asks for no value, and the whole value block is hidden.
  const { label, input } = VALUE_FIELD[type] ?? { label: '', input: null };
  byId('rule-gia-tri').hidden = !input;
  byId('rule-gia-tri-nhan').textContent = label;
  byId('rule-gia-tri-don').hidden = input === 'range';
  byId('rule-gia-tri-khoang').hidden = input !== 'range';
  byId('rule-gia-tri-goi-y').hidden = input !== 'range';
  byId('rule-kho-qua').hidden = type !== 'gift';
  // This only picks the on-screen keyboard; it does not check what is typed.
  byId<HTMLInputElement>('rule-event-value').inputMode = input === 'number' ? 'numeric' : 'text';
  byId('rule-combo').hidden = type !== 'gift' && type !== 'gift_range';
  byId('rule-combo-goi-y').textContent = COMBO_HINTS[chosenAction()];
}

/** Shows the fields of the chosen action alone. */
export function capNhatHanhDongUI(): void {
  const action = chosenAction();
  // A block may serve several actions, their names parted by spaces: "video am_thanh" shows it for
  // both.
  for (const block of form().querySelectorAll<HTMLElement>('[data-hanh-dong]'))
    block.hidden = !block.dataset['hanhDong']!.split(' ').includes(action);
  byId('rule-volume-nhan').textContent =
    action === 'am_thanh' ? 'Âm lượng âm thanh này' : 'Âm lượng video này';
  // The combo hint depends on the action as well as on the event type.
  updateValueFieldUI();
}

function showError(text: string): void {
  byId('rule-loi').textContent = text;
}

function send(): Promise<ApiReply<unknown>> {
  const id = fieldValue('rule-id');
  const request = { fallback: 'Lưu thất bại' };
  return id
    ? callApi(`/api/triggers/${id}`, { ...request, method: 'PUT', body: changedFields() })
    : callApi('/api/triggers', { ...request, body: { ...docLuat(), enabled: 1 } });
}

async function save(): Promise<void> {
  const refusal = numberRefusal();
  if (refusal) return showError(refusal);
  // Taken before the request, so that it stands for the rule that was being saved.
  const isSameRule = watchOpening();
  const reply = await whileBusy(byId('rule-luu'), send);
  // The toast appears even when another rule is open by now; the form's own error line is written
  // only for the same rule.
  if (!reply.ok) thongBao(reply.error, 'loi');
  if (isSameRule()) {
    showError(reply.error);
    if (reply.ok) closeForm();
  }
  // The table is read again whichever rule is open, since the stored rules have changed.
  if (reply.ok) await refresh('rules');
}

function closeForm(): void {
  // Ends the listening before the form, with its listen button, goes out of sight.
  dungNgheAm();
  tatXemLuat();
  form().hidden = true;
  // the browser would hold the rules where they were, below a tall form and almost out of the window
  bringToTop(byId('luat-bang'));
  // from where the keyboard goes on to the rules
  byId('rule-them').focus({ preventScroll: true });
}

/** One library with something in it is enough: a sound rule needs no clip. */
async function addRule(): Promise<void> {
  // The sounds are asked for only when there is no clip. If that read fails, the list known from
  // before still counts.
  const isEmpty = caches.videos.length === 0 && (await napDanhSachAm()).length === 0;
  if (isEmpty) thongBao('Tải lên ít nhất 1 video hoặc 1 file âm thanh trước đã', 'loi');
  else openRuleForm(null);
}
