// Draws the wheel for the player and for the settings' thumbnails. It keeps no time and knows of no spin.
import { atLast } from '../../../common/again.ts';
import { chon } from '../../../common/clean.ts';
import type { WheelSkin, WheelStyle } from '../../../types/wheel.ts';
import { gocDich, oDuoiKim } from './angles.ts';
import { drawClassic } from './classic.ts';
import type { WheelFrame } from './face.ts';
import { apart, type Pen } from './pen.ts';
import { loadWheelFiles, SKINS, type WheelFiles } from './skin-files.ts';
import { drawSkinned } from './skinned.ts';

const KIEU: readonly { id: WheelStyle; ten: string }[] = [
  { id: '1', ten: 'Cổ điển' },
  { id: 'thien-than', ten: 'Thiên thần' },
  { id: 'ac-quy', ten: 'Ác quỷ' },
];

const AT_REST: WheelFrame = {
  kieu: '1',
  kim: 'tren',
  goc: 0,
  o: ['…', '…'],
  oSang: null,
  rung: 0,
  dangQuay: false,
  thoiGian: 0,
  anhNguoi: null,
};

export class BanhXe {
  readonly KIEU = KIEU;
  readonly oDuoiKim = oDuoiKim;
  readonly gocDich = gocDich;
  private readonly files = new Map<WheelSkin, WheelFiles>();
  private readonly listeners: ((skin: WheelSkin) => void)[] = [];

  /** Both skins load at once, so that a change of style never shows an empty beat. */
  constructor() {
    for (const skin of SKINS) void atLast(() => this.load(skin));
  }

  /** One frame onto a cleared square canvas whose side is `size` device pixels. */
  ve(pen: Pen, size: number, state: Partial<WheelFrame>): void {
    const frame = { ...AT_REST, ...state };
    if (frame.o.length < 2) frame.o = AT_REST.o;
    const skin = chon(frame.kieu, SKINS, null);
    apart(pen, () =>
      skin ? drawSkinned(pen, size, frame, skin, this.files.get(skin)) : drawClassic(pen, size, frame),
    );
  }

  /** Tells of each skin whose loading has ended, well or not. */
  khiKhungSan(listener: (skin: WheelSkin) => void): void {
    this.listeners.push(listener);
  }

  private async load(skin: WheelSkin): Promise<void> {
    try {
      this.files.set(skin, await loadWheelFiles(skin));
    } finally {
      for (const listener of this.listeners) listener(skin);
    }
  }
}
