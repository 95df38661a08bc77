// The section "Vòng quay may mắn": it drives the wheel by hand, sets it up and lists its spins.
import { wait } from '../../../common/waiting.ts';
import type { WheelHistoryEntry } from '../../../types/wheel.ts';
import type { Channel } from '../../shared/lib/channel.ts';
import { byId, el, setText } from '../../shared/lib/dom.ts';
import { thongBao } from '../../shared/lib/layers/toast.ts';
import { formatTime } from '../../shared/lib/vietnamese.ts';
import { startOptions } from './options.ts';
import { RuleList } from './rule-list.ts';
import { SetEditor } from './set-editor.ts';
import { postToWheel, WheelStore } from './store.ts';

const DOUBLE_PRESS_MS = 800;

/**
 * Reports a failure itself and returns whether it worked, so callers only have to add what follows
 * a success.
 */
async function command(path: string, body: object, failure: string): Promise<boolean> {
  const { ok, error } = await postToWheel(path, body, failure);
  if (!ok) thongBao(error, 'loi');
  return ok;
}

/** Gives the way to draw the pause. A hand spin waits for `saveAll`, and so turns what the fields show. */
function startControls(saveAll: () => Promise<unknown>): (isPaused: boolean) => void {
  const spin = byId<HTMLButtonElement>('vq-bat-dau');
  const pause = byId('vq-tam-dung');
  spin.onclick = async () => {
    spin.disabled = true;
    // The spin is sent only after the pending edits are saved; sent at once, it could turn the
    // earlier slots. The button does not wait for this chain: it is released after the fixed
    // pause, even if saving takes longer.
    void saveAll().then(() => command('quay', { nhanh: false }, 'Không quay được'));
    await wait(DOUBLE_PRESS_MS);
    spin.disabled = false;
  };
  // Asks for the opposite of the state last drawn, which is read from the class. The click does
  // not change that class; it changes when the next state arrives.
  pause.onclick = () =>
    command('tam-dung', { tamDung: !pause.matches('.dang-dung') }, 'Không đổi được trạng thái vòng quay');
  // Nothing is said here on a failure, because `command` has already shown it.
  byId('vq-ket-thuc').onclick = async () => {
    if (await command('ket-thuc', {}, 'Không kết thúc được'))
      thongBao('Đã kết thúc — bỏ mọi lượt đang chờ', 'xong');
  };
  // The class set here is also what the pause button reads when pressed, so it must follow the
  // reported state.
  return isPaused => {
    pause.classList.toggle('dang-dung', isPaused);
    setText(pause, isPaused ? 'Tiếp tục' : 'Tạm dừng');
    setText(
      byId('vq-trang-thai'),
      isPaused
        ? 'Đang tạm dừng — quà mới xếp hàng chờ, bấm Tiếp tục để quay'
        : 'Quà khớp luật là vòng quay tự hiện và quay',
    );
  };
}

function historyRow({ luc, nguoi, nguon, qua, ketQua }: WheelHistoryEntry): HTMLElement {
  // A spin without a person is either one made by hand in the app, marked by the source `tay`, or
  // of unknown origin, shown as a dash.
  const who = nguoi ?? (nguon === 'tay' ? 'Bấm trong app' : '—');
  // Keeps the first five characters, so 14:05:33 becomes 14:05.
  const hoursAndMinutes = formatTime(luc).slice(0, 5);
  return el(
    'div',
    {},
    el('time', {}, hoursAndMinutes),
    el('span', {}, qua ? `${who} · ${qua}` : who),
    el('b', {}, ketQua),
  );
}

/**
 * Replaces the whole list each time, so entries need no keys, and an emptied history shows the
 * note again.
 */
function drawHistory(history: WheelHistoryEntry[]): void {
  const none = el('p', { className: 'hint' }, 'Chưa có lượt quay nào.');
  byId('vq-lich-su').replaceChildren(...(history.length > 0 ? history.map(historyRow) : [none]));
}

export function startWheelPanel(socket: Channel): void {
  const store = new WheelStore(socket);
  const drawOptions = startOptions(store);
  const sets = new SetEditor(store);
  const rules = new RuleList(socket, store);
  // The order matters: `flush` hands over what the slot editor still holds, and only then is
  // `saved` read, so that the promise awaited is the one in force after the flush.
  const drawPause = startControls(() => {
    sets.flush();
    return store.saved;
  });

  // One config feeds all three parts, so the options, the rules and the slots show the same state.
  store.onDraw(({ config }) => {
    drawOptions(config);
    rules.draw(config);
    sets.draw(config);
  });
  // A field is spared while it has the focus, and catches up afterwards.
  byId('muc-vongquay').addEventListener('focusout', () => setTimeout(() => store.veTatCa()));
  // The history arrives on its own as well as within the full state; either way it is complete and
  // replaces what is shown.
  socket.on('vong-quay-lich-su', drawHistory);
  socket.on('vong-quay', ({ tamDung, lichSu }) => {
    drawPause(tamDung);
    drawHistory(lichSu);
  });
}
