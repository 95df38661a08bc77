// The preview beside the rules: one effect overlay, as OBS loads it, but silent.
import type { RuleAction } from '../../../types/rows.ts';
import type { Channel } from '../../shared/lib/channel.ts';
import { byId } from '../../shared/lib/dom.ts';
import { UNPLAYABLE } from '../../shared/lib/media/unplayable.ts';
import { recall, remember } from '../../shared/lib/page-memory.ts';
import { caches, onRead } from '../lib/caches.ts';
import { fillSelect } from '../lib/fill-select.ts';
import { chosenAction, chosenChannel } from './fields.ts';
import { kenhDangXem, statusMarkup, theoKenh } from './overlay-status.ts';

type Shape = 'ngang' | 'doc';

const SHAPE_KEY = 'vzl-luat-xem-ti';
/** After loading, the overlay page still has to join its channel, or the first clip would miss it. */
const JOIN_MS = 700;
const LONGEST_LOAD_MS = 4000;

const INSTEAD_OF_PICTURE: Record<RuleAction, string> = {
  video: '',
  obs_canh: 'Luật này chuyển cảnh OBS — xem kết quả trong OBS.',
  am_thanh: 'Luật này phát âm thanh ra loa máy — nghe ở loa.',
};

export const previewMarkup = () => `
  <aside class="luat-xem panel grid grid-cols-[minmax(0,1fr)] gap-3" aria-labelledby="luat-xem-ten">
    <div class="flex items-center justify-between gap-2"><h3 id="luat-xem-ten" class="whitespace-nowrap">Xem trước</h3>
      <div class="seg" role="radiogroup" aria-label="Khung hình">
        <button type="button" class="seg-btn" role="radio" data-ti="ngang">Ngang 16:9</button>
        <button type="button" class="seg-btn" role="radio" data-ti="doc">Dọc 9:16</button></div></div>
    <label class="flex items-center gap-2"><span class="label">Overlay</span>
      <select id="luat-xem-kenh" class="input input-sm"></select></label>
    <div id="luat-xem-hop" class="stage luat-khung">
      <iframe id="luat-xem-khung" title="Xem trước overlay hiệu ứng" tabindex="-1"></iframe>
      <p id="luat-xem-chu" hidden></p></div>
    ${statusMarkup()}
    <button type="button" id="luat-ban-thu" class="btn btn-primary" hidden>Bắn thử luật đang sửa</button>
    <p class="hint">Bấm ▶ trên một dòng là hiệu ứng chạy ở đây (khung tự chuyển sang overlay của luật đó). Nguồn overlay trong OBS đang mở thì trên live cũng hiện. Khung này tắt tiếng.</p>
  </aside>`;

const select = () => byId<HTMLSelectElement>('luat-xem-kenh');
const frame = () => byId<HTMLIFrameElement>('luat-xem-khung');
const shapeButtons = () => document.querySelectorAll<HTMLElement>('.luat-xem [data-ti]');

/** The page in the frame, and when it can take a clip. */
let shown: { address: string; ready: Promise<void> } = { address: '', ready: Promise.resolve() };

export function startPreview(channel: Channel): void {
  for (const button of shapeButtons()) button.onclick = () => tiXemLuat(button.dataset['ti']);
  select().onchange = () => void xemLuat('video', Number(select().value));
  tiXemLuat(recall(SHAPE_KEY));
  // a clip that starts is what the user wants to see, whatever rule was tried before it
  let onAir = 0;
  channel.on('playback-activity', ({ channelId, playId }) => {
    if (channelId !== kenhDangXem()) return;
    onAir = playId;
    cover('');
  });
  // a second source may report its clip when the next one is on air
  channel.on('playback-failed', ({ channelId, playId }) => {
    if (channelId === kenhDangXem() && playId === onAir) cover(UNPLAYABLE);
  });
  onRead('channels', veChonKenhXem);
}

/** Words in place of the picture, or none. */
function cover(text: string): void {
  byId('luat-xem-chu').textContent = text;
  byId('luat-xem-chu').hidden = !text;
}

/** Anything but "doc" is the wide frame. */
export function tiXemLuat(shape: unknown): void {
  const chosen: Shape = shape === 'doc' ? 'doc' : 'ngang';
  remember(SHAPE_KEY, chosen);
  byId('luat-xem-hop').classList.toggle('doc', chosen === 'doc');
  for (const button of shapeButtons()) {
    const isChosen = button.dataset['ti'] === chosen;
    button.classList.toggle('is-active', isChosen);
    button.setAttribute('aria-checked', String(isChosen));
  }
}

/** Follows the list of effect overlays. */
export function veChonKenhXem(): void {
  const { channels } = caches;
  const options = channels.map(({ id, slug }) => ({ value: id, text: slug }));
  fillSelect('luat-xem-kenh', options, kenhDangXem());
  if (channels.some(({ id }) => id === kenhDangXem())) return;
  theoKenh(null);
  void xemLuat();
}

/** Points the preview at an overlay; settles when the frame can take a clip. */
export async function xemLuat(action: RuleAction = 'video', channelId: number | null = null): Promise<void> {
  const text = INSTEAD_OF_PICTURE[action];
  cover(text);
  if (text) return;
  const { channels } = caches;
  const withId = (wanted: number | null) => channels.find(({ id }) => id === wanted);
  const channel = withId(channelId) ?? withId(kenhDangXem()) ?? channels[0];
  if (!channel) return;
  theoKenh(channel.id);
  select().value = String(channel.id);
  await show(`/morvantine/${encodeURIComponent(channel.slug)}?xemTruoc=1`);
}

/** A page that is still loading is waited for, also by the second who asks for it. */
function show(address: string): Promise<void> {
  if (shown.address === address) return shown.ready;
  const ready = new Promise<void>(resolve => {
    const timeout = setTimeout(resolve, LONGEST_LOAD_MS);
    const loaded = () => {
      clearTimeout(timeout);
      setTimeout(resolve, JOIN_MS);
    };
    frame().addEventListener('load', loaded, { once: true });
  });
  shown = { address, ready };
  frame().src = address;
  return ready;
}

/** While the rule editor is open, the preview shows what its rule will play on. */
export const capNhatXemLuat = (): Promise<void> => xemLuat(chosenAction(), chosenChannel());

/** The rule in the editor is gone, and what was said about it with it. */
export function tatXemLuat(): void {
  byId('luat-ban-thu').hidden = true;
  cover('');
}
