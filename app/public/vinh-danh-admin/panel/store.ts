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

const request = (path: string, options: ApiOptions = {}) =>
  callApi<HonourState>(`/api/vinh-danh${path}`, { fallback: 'Lỗi máy chủ', ...options });

export class HonourStore {
  private readonly draw: (view: PanelView) => void;
  /** Shown over the state until they are answered, so that a state in between flips no control back. */
  private readonly unanswered = new Set<CardPatch & { id: string }>();
  private st: HonourState | undefined;
  private dangMo: string | undefined;

  constructor(socket: Channel, draw: (view: PanelView) => void) {
    this.draw = draw;
    socket.on('vinh-danh', state => this.take(state));
    void request('').then(({ ok, data }) => ok && !this.st && this.take(data));
  }

  toggleEditor(id: string): void {
    this.dangMo = this.dangMo === id ? undefined : id;
    this.redraw();
  }

  async save(id: string, patch: CardPatch): Promise<void> {
    const the = { ...patch, id };
    this.unanswered.add(the);
    const { ok, data, error } = await request('/config', { body: { the }, unreachable: 'Không lưu được' });
    this.unanswered.delete(the);
    if (ok) return this.take(data);
    thongBao(error, 'loi');
    this.redraw();
  }

  async add(): Promise<void> {
    const { ok, data, error } = await request('/the', { method: 'POST' });
    if (!ok) return thongBao(error, 'loi');
    this.st = data;
    this.dangMo = data.the.at(-1)?.id;
    this.redraw();
  }

  async remove(id: string): Promise<void> {
    const { ok, data } = await request(`/the/${encodeURIComponent(id)}`, { method: 'DELETE' });
    if (ok) this.take(data);
  }

  async emptySession(): Promise<void> {
    const { ok, data } = await request('/dat-lai', { method: 'POST' });
    if (ok) this.take(data);
  }

  private take(state: HonourState): void {
    // only the first state opens a card: an editor that the streamer closed stays closed
    if (!this.st) this.dangMo = state.the[0]?.id;
    this.st = state;
    this.redraw();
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
