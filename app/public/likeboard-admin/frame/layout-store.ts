import { guarded } from '../../../common/guarded.ts';
import type { OverlayLayersState, OverlayLayoutConfig, OverlayLayoutPatch } from '../../../types/layers.ts';
import { callApi } from '../../shared/lib/api.ts';
import type { Channel } from '../../shared/lib/channel.ts';
import { thongBao } from '../../shared/lib/layers/toast.ts';
import { saveOnNewest } from '../../shared/lib/save-on-newest.ts';

type Edit = (config: OverlayLayoutConfig) => OverlayLayoutPatch | undefined;

/** The page's copy of the overlay's state. The layout lives on the server: every change is a save. */
export class LayoutStore {
  st: OverlayLayersState | null = null;
  private readonly drawers: ((state: OverlayLayersState) => void)[] = [];

  constructor(socket: Channel) {
    socket.on('lop-phu', state => this.take(state));
    void callApi<OverlayLayersState>('/api/lop-phu').then(({ ok, data }) => {
      if (ok && !this.st) this.take(data);
    });
  }

  get config(): OverlayLayoutConfig | undefined {
    return this.st?.config;
  }

  onDraw(draw: (state: OverlayLayersState) => void): void {
    this.drawers.push(draw);
  }

  /** A change of lists is a function of the lists that it changes. Null when it failed or changes nothing. */
  async luu(change: OverlayLayoutPatch | Edit): Promise<OverlayLayoutConfig | null> {
    const reply = await saveOnNewest('/api/lop-phu', this.config ?? null, change);
    if (!reply) return null;
    if (reply.ok) {
      const config = reply.data;
      this.take({ config, tong: this.st?.tong ?? {} });
      return config;
    }
    thongBao('Không lưu được cài đặt lớp phủ', 'loi');
    this.veTatCa(); // a switch has already moved under the user's hand
    return null;
  }

  veTatCa(): void {
    const { st } = this;
    if (!st) return;
    for (const draw of this.drawers) guarded('overlay settings', () => draw(st));
    window.dispatchEvent(new CustomEvent('lop-phu-ve', { detail: st }));
  }

  private take(state: OverlayLayersState): void {
    this.st = state;
    this.veTatCa();
  }
}
