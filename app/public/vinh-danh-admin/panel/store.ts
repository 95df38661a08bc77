// The panel's one state, and its requests to the server.
import type { FrameCatalogueEntry, HonourCard, HonourState, ShownCard } from '../../../types/honour.ts';
import { type ApiOptions, callApi } from '../../shared/lib/api.ts';
import type { Channel } from '../../shared/lib/channel.ts';
import { thongBao } from '../../shared/lib/layers/toast.ts';

export type CardPatch = Partial<Omit<HonourCard, 'id'>>;

export interface PanelView {
  cards: ShownCard[];
  catalogue: FrameCatalogueEntry[];
  /** The card whose editor is open. */
  dangMo: string | undefined;
}

export class HonourStore {
  private readonly draw: (view: PanelView) => void;
  /** Shown over the state until they are answered, so that a state in between flips no control back. */
  private readonly unanswered = new Set<CardPatch & { id: string }>();
  private st: HonourState | undefined;
  private dangMo: string | undefined;
  private broadcasts = 0;

  constructor(socket: Channel, draw: (view: PanelView) => void) {
    this.draw = draw;
    socket.on('vinh-danh', state => {
      this.broadcasts++;
      this.keep(state);
      this.redraw();
    });
    void this.request('').then(() => this.redraw());
  }

  toggleEditor(id: string): void {
    this.dangMo = this.dangMo === id ? undefined : id;
    this.redraw();
  }

  async save(id: string, patch: CardPatch): Promise<void> {
    const the = { ...patch, id };
    this.unanswered.add(the);
    const { ok, error } = await this.request('/config', { body: { the }, unreachable: 'Không lưu được' });
    this.unanswered.delete(the);
    if (!ok) thongBao(error, 'loi');
    this.redraw();
  }

  async add(): Promise<void> {
    const { ok, data, error } = await this.request('/the', { method: 'POST' });
    if (!ok) return thongBao(error, 'loi');
    this.dangMo = data.the.at(-1)?.id;
    this.redraw();
  }

  async remove(id: string): Promise<void> {
    await this.request(`/the/${encodeURIComponent(id)}`, { method: 'DELETE' });
    this.redraw();
  }

  async emptySession(): Promise<void> {
    await this.request('/dat-lai', { method: 'POST' });
    this.redraw();
  }

  /** Every change is broadcast too, and in order; an answer that a broadcast has overtaken may be the older one. */
  private async request(path: string, options: ApiOptions = {}) {
    const { broadcasts } = this;
    const reply = await callApi<HonourState>(`/api/vinh-danh${path}`, {
      fallback: 'Lỗi máy chủ',
      ...options,
    });
    if (reply.ok && broadcasts === this.broadcasts) this.keep(reply.data);
    return reply;
  }

  private keep(state: HonourState): void {
    // only the first state opens a card: an editor that the streamer closed stays closed
    if (!this.st) this.dangMo = state.the[0]?.id;
    this.st = state;
  }

  private redraw(): void {
    if (!this.st) return;
    const patches = [...this.unanswered];
    const cards = this.st.the.map(card =>
      Object.assign({}, card, ...patches.filter(({ id }) => id === card.id)),
    );
    this.draw({ cards, catalogue: this.st.khung, dangMo: this.dangMo });
  }
}
