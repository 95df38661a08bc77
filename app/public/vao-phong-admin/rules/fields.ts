// The fields of an open rule.
import { frameThumbnail, tierBadge, topFolder } from '../../../common/room-entry/artwork.ts';
import {
  isOrdinary,
  LOI_CHAO_GOC,
  showsClip,
  showsFrame,
  topRankOf,
} from '../../../common/room-entry/rules.ts';
import type { RoomEntryRule, RoomEntryRuleDraft } from '../../../types/room-entry.ts';
import { afterPause } from '../../shared/lib/delayed-save.ts';
import { type ElementOptions, el } from '../../shared/lib/dom.ts';
import { iconNode } from '../../shared/lib/icon-markup.ts';
import { hoiDialog } from '../../shared/lib/layers/question.ts';
import { vzlVol } from '../../shared/lib/slider-fill.ts';
import { moChonVideo } from '../clips/clip-picker.ts';
import type { Trimmer } from '../clips/trimmer.ts';
import { anhVideo, button, image, segments } from '../panel/parts.ts';
import type { EntryStore } from '../panel/store.ts';
import { moChonKhung } from './frame-picker.ts';
import { bannerDescription, displaysOf, frameName, khungCoSan, LOAI, TOP_SETS } from './words.ts';

const VOLUME_PAUSE_MS = 120;
const TRIM_HINT = 'Kéo khung đỏ trên dải hình để chọn đoạn · kéo mép phải để đổi độ dài (5–10 giây)';

type Save = (changes: RoomEntryRuleDraft) => unknown;
type Content = (Node | string)[];

/**
 * Made with a div because the content may hold several controls. The variant below uses a real
 * label, where a click on the text reaches its single control.
 */
const field = (label: string, ...content: Content) =>
  el('div', { className: 'field' }, el('span', {}, label), ...content);

const labelled = (label: string, control: Node) =>
  el('label', { className: 'field' }, el('span', {}, label), control);

const line = (...content: Content) => el('div', { className: 'vp-dong' }, ...content);

const caption = (text: string) => el('span', { className: 'vp-ten' }, text);

function wide(part: HTMLElement): HTMLElement {
  part.classList.add('vp-rong');
  return part;
}

function input(options: ElementOptions<'input'>, save: (text: string) => unknown): HTMLInputElement {
  // The options are spread last, so a className among them replaces the default one. That is why
  // the level boxes spell out the full list of classes.
  const box = el('input', { className: 'input input-sm', ...options });
  box.onchange = () => save(box.value);
  // leaving the field lets the card show what was stored
  box.onkeydown = ({ key, isComposing }) => {
    // Enter during composition confirms the text of an input method and must not leave the field.
    if (key === 'Enter' && !isComposing) box.blur();
  };
  return box;
}

/**
 * Only the fields that fit the rule's kind are built: a list of ids for 'user', nothing for
 * 'tat-ca', and a range of levels for the rest.
 */
function condition({ loai, users, tu, den }: RoomEntryRule, save: Save): HTMLElement[] {
  if (loai === 'user') {
    const ids = el('textarea', {
      className: 'input',
      rows: 2,
      placeholder: 'morvantine, fan_cung_01',
      value: users.join(', '),
    });
    // A run of commas, semicolons and white space counts as one separator, so 'an, binh' followed
    // by a line break and 'chi' gives three ids.
    ids.onchange = () => save({ users: ids.value.split(/[\s,;]+/) });
    return [wide(labelled('@ID TikTok (cách nhau bằng dấu phẩy hoặc xuống dòng)', ids))];
  }
  if (loai === 'tat-ca') return [];
  const level = { className: 'input input-sm vp-so', type: 'number', min: '0', max: '100' };
  const from = input({ ...level, ariaLabel: 'Từ', value: String(tu ?? 1) }, text =>
    save({ tu: Number(text) }),
  );
  const open = { placeholder: '∞', title: 'Để trống = không giới hạn' };
  // The upper limit is sent as typed, unlike the lower one. Number would turn an empty box into 0,
  // while here it stays an empty string and can mean no limit.
  const to = input({ ...level, ...open, ariaLabel: 'đến', value: String(den ?? '') }, text =>
    save({ den: text }),
  );
  return [field('Khoảng cấp', line('Từ', from, 'đến', to))];
}

function audience(rule: RoomEntryRule, save: Save): HTMLElement[] {
  const name = input({ value: rule.ten, maxLength: 40, placeholder: 'Ví dụ: Đại gia cấp 30+' }, ten =>
    save({ ten }),
  );
  return [
    wide(labelled('Tên luật', name)),
    wide(
      field(
        'Áp dụng cho',
        segments(LOAI, rule.loai, loai => save({ loai })),
      ),
    ),
    ...condition(rule, save),
  ];
}

/**
 * A tier rule gets a fixed banner picture and no greeting, and a rule that shows no frame gets
 * nothing. The others get a greeting field along with their look, which is a set to choose from
 * for a top rule and a frame picker for an ordinary one.
 */
function frame(store: EntryStore, rule: RoomEntryRule, save: Save): HTMLElement[] {
  const [tier, rank] = [rule.tu ?? 0, topRankOf(rule)];
  if (rule.loai === 'len-cap')
    return [field('Khung (có sẵn)', line(image(tierBadge(tier)), caption(bannerDescription(tier))))];
  if (!showsFrame(rule)) return [];
  const placeholder = rank ? 'Để trống: “Đã thả … xu”' : LOI_CHAO_GOC;
  const greeting = input({ value: rule.loiChao, maxLength: 40, placeholder }, loiChao => save({ loiChao }));
  const change = button('btn btn-sm', () => moChonKhung(store, rule), 'Đổi khung');
  const look = rank
    ? field(
        'Khung (có sẵn)',
        segments(TOP_SETS, rule.kieuTop ?? 'tu-linh', kieuTop => save({ kieuTop })),
        line(image(`${topFolder(rule.kieuTop)}/top-${rank}.png`), caption(khungCoSan(rule))),
      )
    : field('Khung tên', line(image(frameThumbnail(rule.khung)), caption(frameName(rule.khung)), change));
  return [look, labelled('Lời chào dưới tên', greeting)];
}

/** Saves while it is dragged, so that a clip on air follows it. */
function volume({ videoAmLuong }: RoomEntryRule, trimmer: Trimmer, save: Save): HTMLElement {
  const slider = el('input', {
    type: 'range',
    className: 'vol-range',
    step: '5',
    ariaLabel: 'Âm lượng video',
  });
  const [speaker, readout] = [el('span'), el('output')];
  // Brings the icon, the readout, the trimmer's sound and the slider's fill into step with the
  // slider. It runs on each input event and once at the start.
  const show = () => {
    speaker.textContent = slider.valueAsNumber === 0 ? '🔇' : '🔊';
    readout.textContent = `${slider.value}%`;
    trimmer.setVolume(slider.valueAsNumber);
    vzlVol(slider);
  };
  // The slider is read when the save runs and not when it is asked for, so a delayed save carries
  // the latest position.
  const saveSoon = afterPause(VOLUME_PAUSE_MS, () => save({ videoAmLuong: slider.valueAsNumber }));
  // With no limits given, a range runs from 0 to 100, and the step of 5 rounds what is set: a
  // stored 42 shows as 40. Nothing is saved until the user moves the slider.
  slider.value = String(videoAmLuong);
  slider.oninput = () => {
    show();
    saveSoon();
  };
  // Letting go of the slider saves without waiting for the pause to end.
  slider.onchange = saveSoon.flush;
  show();
  return field('Âm lượng video', el('div', { className: 'vp-dong vp-truot' }, speaker, slider, readout));
}

function clipRows(
  store: EntryStore,
  rule: RoomEntryRule,
  trimmer: Trimmer | null,
  save: Save,
): HTMLElement[] {
  const clip = store.clipOf(rule);
  // Kept apart from clip, because a rule can still name a video that the pool no longer holds. The
  // caption tells the three cases apart: none chosen, chosen but gone, and found.
  const isChosen = rule.videoId !== null;
  const chosen = line(
    clip ? anhVideo(clip.filename, 'vp-anh') : el('span', { className: 'vp-anh' }, '▶'),
    caption(clip?.ten ?? (isChosen ? '(video không còn trong kho)' : 'Chưa chọn video')),
    button('btn btn-sm', () => moChonVideo(store, rule), isChosen ? 'Đổi video' : 'Chọn video'),
  );
  // The card makes a trimmer only for a clip that is in the pool, so without one there is nothing
  // to trim or to set the volume of.
  if (!trimmer) return [field('Video', chosen)];
  const hint = el('small', { className: 'hint' }, TRIM_HINT);
  return [
    field('Video', chosen),
    volume(rule, trimmer, save),
    wide(field('Cắt đoạn phát', hint, trimmer.element)),
  ];
}

function deletion(store: EntryStore, { id }: RoomEntryRule): HTMLElement {
  const ask = async () => {
    // The name is looked up at the click, so the question shows the rule's present name. The ||
    // also catches an empty name, which ?? would let through.
    const name = store.dsLuat.find(rule => rule.id === id)?.ten || 'không tên';
    if (await hoiDialog(`Xoá luật “${name}”?`, 'Xoá', true))
      await store.luu(({ quyTac }) => ({ quyTac: quyTac.filter(rule => rule.id !== id) }));
  };
  const remove = button('btn btn-sm btn-danger', ask, iconNode('delete', 'vzl-icon--xs'), 'Xoá luật');
  return el('div', { className: 'vp-rong flex justify-end' }, remove);
}

/**
 * An ordinary rule gets its name and audience first, then the effect, then the delete button. Top
 * and tier rules get the effect alone, so they cannot be renamed or removed here.
 */
export function ruleFields(store: EntryStore, rule: RoomEntryRule, trimmer: Trimmer | null): HTMLElement[] {
  // Each field hands over only what it changes; suaLuat merges that into the stored rule and
  // leaves the rest as it was.
  const save: Save = changes => store.suaLuat(rule.id, changes);
  const effect = [
    field(
      'Hiển thị',
      segments(displaysOf(rule), rule.hien, hien => save({ hien })),
    ),
    ...frame(store, rule, save),
    ...(showsClip(rule) ? clipRows(store, rule, trimmer, save) : []),
  ];
  return isOrdinary(rule) ? [...audience(rule, save), ...effect, deletion(store, rule)] : effect;
}
