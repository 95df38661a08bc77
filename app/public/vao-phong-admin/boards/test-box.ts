// Lets a made-up viewer enter the room.
import type { EntryTestReply } from '../../../types/room-entry.ts';
import { noticeLine } from '../../likeboard-admin/frame/controls.ts';
import { readCount } from '../../shared/lib/counts.ts';
import { byId } from '../../shared/lib/dom.ts';
import { NO_CONNECTION } from '../panel/parts.ts';
import type { EntryStore } from '../panel/store.ts';

const NOTICE_MS = 4500;

function typedViewer() {
  const field = (name: string) => byId<HTMLInputElement>(`vp-thu-${name}`);
  // Text that gives no count is sent as 0, so a field left blank does not stop the test.
  const number = (name: string) => readCount(field(name).value) ?? 0;
  return {
    ten: field('ten').value,
    id: field('id').value,
    capTang: number('cap'),
    capTimDoi: number('tim'),
    hangTop: number('top'),
    xu: number('xu'),
    hoVe: field('ho-ve').checked,
    superFan: field('super-fan').checked,
  };
}

async function letEnter(store: EntryStore): Promise<[text: string, kind?: 'loi']> {
  const viewer = typedViewer();
  const { ok, data } = await store.rehearse<EntryTestReply>('gia-lap', viewer, NO_CONNECTION);
  // Stays empty when no id was typed, so the sentence that uses it ends without a stray ", @".
  const id = viewer.id && `, @${viewer.id}`;
  if (!ok) return [NO_CONNECTION, 'loi'];
  // The order of these answers matters: a failed request comes first because its data cannot be
  // relied on, then the switch, because with the effect off nothing shows whatever rule matched.
  // The test is for exactly false, so a state not loaded yet does not count as off.
  if (store.st?.config.bat === false)
    return ['Hiệu ứng vào phòng đang TẮT — bật ở đầu mục để thấy trên OBS.', 'loi'];
  if (!data.luat)
    return [`Không luật nào khớp: cấp ${viewer.capTang}, tim đội ${viewer.capTimDoi}${id}.`, 'loi'];
  if (data.luot) return [`Khớp luật “${data.luat}” — đang diễn trên lớp phủ Vào phòng.`];
  // A rule matched but no turn came back, which is told as an error since nothing will show.
  return [`Khớp luật “${data.luat}” nhưng luật chưa có khung / video để hiện.`, 'loi'];
}

export function startTestBox(store: EntryStore): void {
  const notice = noticeLine('vp-thu-bao', NOTICE_MS);
  const run = async () => notice(...(await letEnter(store)));
  byId('vp-thu-chay').onclick = run;
  byId('vp-thu').onkeydown = event => {
    // During composition Enter only confirms the typed word, as Vietnamese input methods may need,
    // and must not start a test.
    if (event.key !== 'Enter' || event.isComposing) return;
    event.preventDefault(); // on the button the key would click as well
    // A key held down still has its default stopped above, but starts a single run.
    if (!event.repeat) void run();
  };
}
