import type { Clock } from '../../../common/clock.ts';
import { lamSachAm, lamSachCoHu, lamSachKhung } from '../../../common/temple/layout.ts';
import type * as Types from '../../../types/temple.ts';
import { isPageShown } from '../../shared/lib/page-shown.ts';
import { SAMPLE } from './samples.ts';

/** A pause whose end is never reported ends by itself. */
const PAUSE_LIMIT_MS = 60_000;
const XEN_MS = 12_000;
const NO_TAPS: Types.TempleTapBoard = { top: [], tong: 0, mucTieu: 0, tienDo: 0 };

/** What the page draws from: the last package, under a setup page's draft and, in a preview, over samples. */
export class PageState {
  readonly clock: Clock;
  readonly preview: boolean;
  draftKhung: Types.TempleFrameLayout | null = null;
  private goi: Partial<Types.TempleOverlayPackage> = {};
  private timDoiDen = 0;

  constructor(clock: Clock, preview: boolean) {
    this.clock = clock;
    this.preview = preview;
  }

  take(goi: Partial<Types.TempleOverlayPackage>): void {
    this.goi = goi;
    this.timDoiDen = goi.timDoi ? this.clock.steady() + PAUSE_LIMIT_MS : 0;
  }

  get hien(): boolean {
    return this.preview || (Boolean(this.goi.batTro) && this.goi.trangThai?.chay !== false);
  }

  shows(key: Types.TempleBoxKey): boolean {
    return this.hien && !this.khung[key].an;
  }

  /** A fan-club level-up is on air on another overlay. */
  get dangTimDoi(): boolean {
    return this.clock.steady() < this.timDoiDen;
  }

  /** Strokes and combo cards come and go with the wooden fish. Off air nobody would see them. */
  get takesLikes(): boolean {
    return this.shows('moGo') && !this.dangTimDoi && isPageShown();
  }

  get khung(): Types.TempleFrameLayout {
    return lamSachKhung(this.draftKhung ?? this.goi.khung);
  }

  get loaiBang(): 'cong-duc' | 'tim' {
    const { noiDung } = this.khung.bang;
    if (noiDung === 'xen') return Math.floor(this.clock.now() / XEN_MS) % 2 === 0 ? 'cong-duc' : 'tim';
    if (noiDung === 'tu-dong') return this.goi.cheDo === 'qua-donate' ? 'tim' : 'cong-duc';
    return noiDung;
  }

  get anh(): string | null {
    return this.goi.anh ?? null;
  }

  get trangThai(): Types.TempleWebState | null {
    return this.goi.trangThai ?? this.sample('trangThai');
  }

  get bangTim(): Types.TempleTapBoard {
    const { bangTim } = this.goi;
    return bangTim?.top?.length ? bangTim : (this.sample('bangTim') ?? { ...NO_TAPS, ...bangTim });
  }

  get congTrinh(): Types.TempleConstructionView | null {
    const { congTrinh = null } = this.goi;
    return congTrinh?.xu ? congTrinh : (this.sample('congTrinh') ?? congTrinh);
  }

  get loiHua(): Types.TemplePromiseView {
    const { tiep = null, cho = [] } = this.goi.loiHua ?? {};
    return (!tiep && cho.length === 0 && this.sample('loiHua')) || { tiep, cho };
  }

  get top50(): Types.TempleTop50View | null {
    return this.goi.top50?.ds?.length ? this.goi.top50 : this.sample('top50');
  }

  /** A channel's volume as a gain. */
  am(channel: keyof Types.TempleVolumes): number {
    return lamSachAm(this.goi.amLuong)[channel] / 100;
  }

  /** An effect's size as a factor. */
  coHu(kind: Exclude<Types.TempleEffectKind, 'den'>): number {
    return (lamSachCoHu(this.goi.coHieuUng)[kind === 'xong-hua' ? 'cong-trinh' : kind] ?? 100) / 100;
  }

  private sample<Key extends keyof typeof SAMPLE>(key: Key): (typeof SAMPLE)[Key] | null {
    return this.preview ? SAMPLE[key] : null;
  }
}
