import { messageOf } from '../../../../common/message-of.ts';
import type { JarDesignState } from '../../../../types/jar.ts';
import { byId, setText } from '../../../shared/lib/dom.ts';
import type { AdminPage } from '../../frame/page.ts';
import { DesignForm } from './form.ts';
import { startGuide } from './guide.ts';
import { askDesigner, isPending, say } from './service.ts';
import { Shelf } from './shelf.ts';

const POLL_MS = 5000;
const SENDING = 'Đang gửi ý tưởng…';
const WAITING = 'Xong sẽ tự hiện trong kho bên dưới.';
const RESTING = 'Dịch vụ thiết kế đang tạm nghỉ.';

/** The card "Thiết kế hũ riêng": orders a jar from the cloud service, and waits for it. */
export class JarDesigner {
  private readonly form = new DesignForm(() => this.submit());
  private readonly button = byId<HTMLButtonElement>('hu-ai-tao');
  private readonly shelf: Shelf;
  private state: JarDesignState | undefined;
  private refreshing: Promise<void> = Promise.resolve();
  private refreshes = 0;
  private isSending = false;
  /** The service took an order that the list does not show yet: a second press would order it twice. */
  private isUnlisted = false;
  /** What was last said of the service itself; it is taken back once it no longer holds. */
  private condition = '';

  constructor(page: AdminPage) {
    this.shelf = new Shelf(page, () => this.refresh());
    startGuide(byId('hu-ai'));
    byId('hu-ai-lam-moi').onclick = () => this.refreshes > 0 || this.refresh();
    page.onDraw(() => this.state && this.shelf.draw(this.state.thietKe ?? []));
    setInterval(() => this.poll(), POLL_MS);
    this.refresh();
  }

  private get pending() {
    return this.state?.thietKe?.find(isPending);
  }

  private poll(): void {
    if (!document.hidden && this.refreshes === 0 && (!this.state?.sanSang || this.pending || this.isUnlisted))
      this.refresh();
  }

  /** Waits behind one that is under way, whose answer may be older than the change that asks for this one. */
  private refresh(): Promise<void> {
    this.refreshes++;
    this.refreshing = this.refreshing.then(() => this.read()).finally(() => this.refreshes--);
    return this.refreshing;
  }

  private async read(): Promise<void> {
    const { isUnlisted } = this;
    try {
      this.state = await askDesigner<JarDesignState>('');
      if (isUnlisted) this.isUnlisted = false;
      this.tellCondition(this.pending ? WAITING : this.state.sanSang ? '' : RESTING);
      this.draw();
    } catch (error) {
      // the order stands, whatever keeps the list from being read
      if (!this.isUnlisted) this.tellCondition(messageOf(error));
    }
  }

  private tellCondition(text: string): void {
    if (text || byId('hu-ai-bao').textContent === this.condition) say(text);
    this.condition = text;
  }

  private draw(): void {
    const { state, pending, isSending } = this;
    const isMaking = this.isUnlisted || pending !== undefined;
    const isBusy = isSending || isMaking;
    const stage = pending?.trangThai === 'DANG_CHAY' ? 'Đang tạo hũ của bạn…' : 'Ý tưởng đang chờ dựng…';
    setText(this.button, isSending ? 'Đang gửi…' : isMaking ? 'Đang thiết kế…' : 'Tạo hũ');
    this.button.disabled = isBusy || !state?.sanSang;
    byId('hu-ai-demo-stage').classList.toggle('is-creating', isBusy);
    setText(byId('hu-ai-process-title'), isSending ? SENDING : stage);
    this.form.drawHints(state?.goiYPhongCach?.muc ?? []);
    this.shelf.draw(state?.thietKe ?? []);
  }

  private async submit(): Promise<void> {
    if (this.button.disabled) return;
    this.isSending = true;
    this.draw();
    say(SENDING);
    try {
      await askDesigner('', await this.form.request());
      this.form.forgetId();
      this.isUnlisted = true;
      say('Đã gửi. Hũ xong sẽ tự vào kho.');
    } catch (error) {
      say(messageOf(error));
    }
    await this.refresh();
    this.isSending = false;
    this.draw();
  }
}
