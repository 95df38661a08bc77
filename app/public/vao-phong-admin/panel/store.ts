import type {
  PoolClip,
  RoomEntryConfig,
  RoomEntryPatch,
  RoomEntryRule,
  RoomEntryRuleDraft,
  RoomEntryState,
} from '../../../types/room-entry.ts';
import { callApi } from '../../shared/lib/api.ts';
import { guarded } from '../../shared/lib/guarded.ts';
import { thongBao } from '../../shared/lib/layers/toast.ts';
import { saveOnNewest } from '../../shared/lib/save-on-newest.ts';

/** Makes a patch of the configuration as it is when the save goes out; null saves nothing. */
type Edit = (config: RoomEntryConfig) => RoomEntryPatch | null;

/** The server's state as the panel last heard it, and the way back to the server. */
export class EntryStore {
  st: RoomEntryState | null = null;
  /** The id of the one rule whose card is open. */
  moRong: string | null = null;
  private readonly drawers: ((state: RoomEntryState) => void)[] = [];
  private readonly openers: (() => void)[] = [];
  private saves: Promise<unknown> = Promise.resolve();
  private unanswered = 0;
  /** The reply to a save can be ahead of the announced state. */
  private newest: RoomEntryConfig | null = null;

  get dsLuat(): RoomEntryRule[] {
    return this.st?.config.quyTac ?? [];
  }

  clipOf({ videoId }: RoomEntryRule): PoolClip | undefined {
    return this.st?.khoVideo.find(({ id }) => id === videoId);
  }

  take(state: RoomEntryState): void {
    this.st = state;
    if (this.unanswered === 0) this.newest = state.config;
    this.veTatCa();
  }

  onDraw(draw: (state: RoomEntryState) => void): void {
    this.drawers.push(draw);
  }

  onOpen(hear: () => void): void {
    this.openers.push(hear);
  }

  open(ruleId: string | null): void {
    if (ruleId === this.moRong) return;
    this.moRong = ruleId;
    for (const hear of this.openers) hear();
    this.veTatCa();
  }

  /**
   * Lists travel whole, so saves go out one by one, each built on the one before: a field that is left by
   * pressing a button must not lose to that button. Gives the stored configuration, or null.
   */
  luu(change: RoomEntryPatch | Edit): Promise<RoomEntryConfig | null> {
    this.unanswered++;
    const save = this.saves.then(() => this.send(change)).finally(() => this.unanswered--);
    this.saves = save.catch(error => console.error('[room entry]', error));
    return save;
  }

  suaLuat(id: string, changes: RoomEntryRuleDraft): Promise<RoomEntryConfig | null> {
    return this.luu(({ quyTac }) => ({
      quyTac: quyTac.map(rule => (rule.id === id ? { ...rule, ...changes } : rule)),
    }));
  }

  /** Asks for a test once all that was edited before it is stored. */
  async rehearse<Reply>(path: string, body: object, fallback: string) {
    await this.saves;
    return callApi<Reply>(`/api/vao-phong/${path}`, { body, fallback });
  }

  private veTatCa(): void {
    const { st } = this;
    if (st) for (const draw of this.drawers) guarded('room entry', () => draw(st));
  }

  private async send(change: RoomEntryPatch | Edit): Promise<RoomEntryConfig | null> {
    const reply = await saveOnNewest('/api/vao-phong', this.newest, change);
    if (!reply) return null;
    if (reply.ok) {
      this.newest = reply.data;
      return reply.data;
    }
    thongBao('Không lưu được cài đặt', 'loi');
    this.veTatCa(); // the controls have already moved under the user's hand
    return null;
  }
}
