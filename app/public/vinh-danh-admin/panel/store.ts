/*
 * Keeps the panel's cards in step with the server and remembers whose editor is open. States
 * arrive over the socket and reach the listeners added with onDraw, while edits leave as requests
 * through the inherited ask. A save goes through inTurn along with its patch, and withPatch
 * defines how such a patch is laid over a state.
 */
import type { HonourCard, HonourState } from '../../../types/honour.ts';
import type { Channel } from '../../shared/lib/channel.ts';
import { thongBao } from '../../shared/lib/layers/toast.ts';
import { ServerState } from '../../shared/lib/server-state.ts';

export type CardPatch = Partial<Omit<HonourCard, 'id'>>;

const fallback = 'Lỗi máy chủ';

export class HonourStore extends ServerState<HonourState, CardPatch & { id: string }> {
  /** The card whose editor is open, "" for none. Only the first state opens one. */
  dangMo: string | undefined;

  constructor(socket: Channel) {
    super('/api/vinh-danh');
    socket.on('vinh-danh', this.hear);
    this.onDraw(({ the }) => {
      // Fills in undefined only. The "" left by closing an editor stays, and a first state without
      // cards also sets "", so later ones open nothing by themselves.
      this.dangMo ??= the[0]?.id ?? '';
    });
  }

  toggleEditor(id: string): void {
    this.dangMo = this.dangMo === id ? '' : id;
    this.veTatCa();
  }

  async save(id: string, patch: CardPatch): Promise<void> {
    // The id comes last so that nothing in the patch can replace it.
    const the = { ...patch, id };
    const request = { body: { the }, fallback, unreachable: 'Không lưu được' };
    const { ok, error } = await this.inTurn(the, () => this.ask('/config', request));
    if (!ok) thongBao(error, 'loi');
  }

  async add(): Promise<void> {
    const { ok, data, error } = await this.ask('/the', { method: 'POST', fallback });
    if (!ok) return thongBao(error, 'loi');
    // The new card is taken to be the last in the answer, and its editor is opened at once.
    this.dangMo = data.the.at(-1)?.id ?? '';
    this.veTatCa();
  }

  remove(id: string): Promise<unknown> {
    return this.ask(`/the/${encodeURIComponent(id)}`, { method: 'DELETE' });
  }

  emptySession(): Promise<unknown> {
    return this.ask('/dat-lai', { method: 'POST' });
  }

  protected withPatch(state: HonourState, patch: CardPatch & { id: string }): HonourState {
    // Builds new objects and leaves the given state as it was; a patch for an unknown id changes
    // no card.
    return { ...state, the: state.the.map(card => (card.id === patch.id ? { ...card, ...patch } : card)) };
  }
}
