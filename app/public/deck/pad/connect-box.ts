// The quick connect box: whose LIVE is read, how that stands, and the button that starts and ends it.
import type { ReaderStatus, ReaderStatusName } from '../../../types/live.ts';
import type { ApiReply } from '../../shared/lib/api.ts';
import { byId } from '../../shared/lib/dom.ts';
import { enterRoom, leaveRoom, usernameIn } from '../../shared/lib/live-room.ts';
import { Deck } from '../page/shared-deck.ts';

type BoxStatus = Pick<ReaderStatus, 'status' | 'username' | 'error'>;

const KN_NHAN: Partial<Record<ReaderStatusName, string>> = {
  connecting: 'Đang vào phòng…',
  reconnecting: 'Đang nối lại…',
  waiting: 'Chờ lên sóng',
  connected: 'ĐANG LIVE',
};
const WITH_REASON: ReaderStatusName[] = ['error', 'reconnecting'];

const NO_APP = 'Mất kết nối tới app.';

const PRESS_GUARD_MS = 900;
/** Widths of the box at which it drops texts. */
const NARROW_PX = 250;
const TINY_PX = 170;

/** In the room or on the way into it: the button leads out then. */
const isEntered = (status: ReaderStatusName): boolean =>
  status === 'connecting' || status === 'connected' || status === 'reconnecting';

function buttonOf(status: ReaderStatusName): [text: string, title: string] {
  if (status === 'connected') return ['Ngắt', 'Ngắt kết nối khỏi phòng LIVE'];
  if (isEntered(status)) return ['Dừng', 'Dừng vào phòng'];
  if (status === 'waiting') return ['Kết nối ngay', 'Thử vào phòng ngay, không chờ lượt dò kế tiếp'];
  return ['Kết nối ngay', 'Vào phòng LIVE của ID này'];
}

export class ConnectBox {
  private readonly frame = byId('ket-noi');
  private readonly field = byId<HTMLInputElement>('kn-id');
  private readonly badge = byId('kn-nhan');
  private readonly button = byId('kn-nut');
  private readonly reason = byId('kn-loi');
  private status: ReaderStatusName = 'idle';
  private pressedAt = Number.NEGATIVE_INFINITY;

  constructor() {
    this.button.onclick = () => void this.press();
    this.field.onkeydown = event => {
      if (event.key === 'Enter' && !event.isComposing && !this.field.readOnly) void this.press();
    };
    new ResizeObserver(() => {
      this.frame.classList.toggle('kn-hep', this.frame.offsetWidth <= NARROW_PX);
      this.frame.classList.toggle('kn-rat-hep', this.frame.offsetWidth <= TINY_PX);
    }).observe(this.frame);
  }

  hear(status: ReaderStatus): void {
    this.paint(status);
  }

  /** What stands here is no longer true; the next status paints over it. */
  loseApp(): void {
    this.showReason(NO_APP);
  }

  /** For the start alone: later on the field may hold what is being typed. */
  suggest(username: string): void {
    if (!this.field.value) this.field.value = username;
  }

  private paint({ status, username, error }: BoxStatus): void {
    this.status = status || 'idle';
    const entered = isEntered(this.status);
    this.frame.dataset['trangThai'] = this.status;
    this.frame.classList.remove('bi-tu-choi');
    if (entered && username) this.field.value = username;
    this.field.readOnly = entered;

    const badge = KN_NHAN[this.status] ?? '';
    this.badge.textContent = badge;
    this.badge.hidden = !badge;

    const [text, title] = buttonOf(this.status);
    this.button.lastElementChild!.textContent = text;
    this.button.title = title;
    this.button.classList.toggle('btn-primary', !entered);
    // During another try the line keeps its place, or a panel that is scrolled to its end would move.
    if (this.status === 'connecting') this.reason.style.visibility = 'hidden';
    else this.showReason(WITH_REASON.includes(this.status) ? error : null);
  }

  private showReason(text: string | null): void {
    this.reason.textContent = text;
    this.reason.hidden = !text;
    this.reason.style.visibility = '';
  }

  private async press(): Promise<void> {
    const now = performance.now();
    if (now - this.pressedAt < PRESS_GUARD_MS) return;
    this.pressedAt = now;
    if (!isEntered(this.status)) return this.enter();
    const question = `Ngắt kết nối khỏi phòng LIVE @${this.field.value}? Hiệu ứng theo quà sẽ ngừng chạy cho tới khi kết nối lại.`;
    if (this.status === 'connected' && !(await Deck.confirmDialog(question, 'Ngắt'))) return;
    this.showRefusal(await leaveRoom());
  }

  private async enter(): Promise<void> {
    const username = usernameIn(this.field, 'Nhập ID TikTok của phòng LIVE trước đã.');
    if (!username) return;
    // The server takes seconds to open Chrome and the room before it reports.
    this.paint({ status: 'connecting', username, error: null });
    this.showRefusal(await enterRoom(username));
  }

  private showRefusal({ ok, error, noAnswer }: ApiReply<unknown>): void {
    if (ok) return;
    this.showReason(error);
    if (!noAnswer) this.frame.classList.add('bi-tu-choi');
  }
}
