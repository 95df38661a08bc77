import type { OverlayLayersState, OverlayLayoutPatch } from '../../../types/layers.ts';
import type { Channel } from '../../shared/lib/channel.ts';
import { ConfigStore } from '../../shared/lib/config-store.ts';

/** The screen overlay's layout. */
export class LayoutStore extends ConfigStore<OverlayLayersState, OverlayLayoutPatch> {
  constructor(socket: Channel) {
    super('/api/lop-phu', 'Không lưu được cài đặt lớp phủ');
    socket.on('lop-phu', this.hear);
  }

  override veTatCa(): void {
    super.veTatCa();
    if (this.st) window.dispatchEvent(new CustomEvent('lop-phu-ve', { detail: this.st }));
  }

  /** Changed lists show once they are answered: the server fills in what they lack. */
  protected override patchOf(change: Parameters<LayoutStore['luu']>[0]): OverlayLayoutPatch | null {
    return typeof change === 'function' ? null : change;
  }
}
