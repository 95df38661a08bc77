/*
 * Plays the join and level-up banner on one stage that is built at first use and kept. A turn
 * writes its content, loads the dress of the old and the new tier, charges in the old one, bursts
 * into the new one, holds and leaves. Turns either cut in or go through a short queue, and a
 * sample can stand at rest in between. Performance, sample and end draw their token from the same
 * Generations, so after every wait a turn must check that it is still current before it touches
 * the stage again.
 */
import { bacTimDoi } from '../../../common/room-entry/tiers.ts';
import { Generations, type IsCurrent, wait } from '../../../common/waiting.ts';
import type { BannerPlace } from '../../../types/room-entry.ts';
import type { LevelUpBannerTurn, ToEntryPreview } from '../../../types/room-entry-preview.ts';
import { byId } from '../../shared/lib/dom.ts';
import { guarded } from '../../shared/lib/guarded.ts';
import { napAnh, taiAnh } from '../stage/loading.ts';
import { bakedFrame } from './baked-frame.ts';
import { datNoiDung, ganAnh } from './content.ts';
import { chayCanvasHieuUng, stopEffects } from './effects.ts';
import { phatAmThangCap } from './fanfare.ts';
import { taoSanKhau } from './markup.ts';
import { anhTimBac, joinPictures, type Rise, THONG_TIN_BAC } from './turn.ts';

const HOLD_MS = { join: 5000, levelUp: 4300 };
const LEAVE_MS = 480;
const COUNT_MS = 840;
const GAP_MS = 180;
const MOST_WAITING = 15;
/** The two of a join fly in this tier's colours. */
const FLIGHT_TIER = 3;
const ID_TAM_AN = ['vp-khung', 'vp-top', 'vp-gioi-khung', 'vp-gioi-video'];

/** What the stage wears in one tier. */
interface Dress {
  palette: number;
  badge: string;
  frame: HTMLCanvasElement;
}

async function dressOf(tier: number, isJoin: boolean): Promise<Dress> {
  const badge = anhTimBac(tier);
  // The badge is awaited just to have it loaded before it is worn; its result is dropped, and the
  // stage later uses the URL.
  const [frame] = await Promise.all([bakedFrame(tier, isJoin), napAnh(badge)]);
  return { palette: tier, badge, frame };
}

/** The page's own frames keep out of a performance's way. */
function tamAnKhungTinh(isHidden: boolean): void {
  // A page need not have these elements; a missing one is skipped.
  for (const id of ID_TAM_AN) document.getElementById(id)?.toggleAttribute('data-tc-an', isHidden);
}

function showProgress(percent: number, text: string): void {
  byId('tc-thanh-ray').style.setProperty('--tc-pt', `${percent}%`);
  byId('tc-so-phan-tram').textContent = text;
}

function countUp(isCurrent: IsCurrent): void {
  const start = performance.now();
  const count = () => {
    if (!isCurrent()) return;
    const done = (performance.now() - start) / COUNT_MS;
    // The bar is sent to its end on the first frame, and the number alone climbs: 420 ms in, done
    // is 0.5 and the text reads 84%.
    showProgress(100, done < 1 ? `${Math.round(68 + 32 * done)}%` : '100% · THĂNG CẤP!');
    if (done < 1) requestAnimationFrame(count);
  };
  requestAnimationFrame(count);
}

/** Congratulates a viewer who joins the fan club or rises in it. */
export class LevelUpBanner {
  readonly bacTimDoi = bacTimDoi;
  readonly anhTimBac = anhTimBac;
  readonly THONG_TIN_BAC = THONG_TIN_BAC;
  private readonly theHe = new Generations();
  private sanKhau: HTMLElement | null = null;
  private viTriCfg: BannerPlace | null = null;
  private hangDoi: LevelUpBannerTurn[] = [];
  private isWorkingQueue = false;
  private dangDienThat = false;

  /** Plays at once, and never rejects. */
  dien(turn: LevelUpBannerTurn = {}): Promise<void> {
    // Emptied first, or a queue at work would go on with the old turns after this one.
    this.hangDoi = [];
    return this.dienMotLuot(turn);
  }

  phat(turn: LevelUpBannerTurn = {}, cuts = true): void {
    if (cuts) return void this.dien(turn);
    // When the queue is full the oldest waiting turn is dropped: a sixteenth pushes out the first.
    this.hangDoi = [...this.hangDoi, turn].slice(-MOST_WAITING);
    // The worker raises its flag before its first await, so a second call in the same moment
    // cannot start a second worker.
    if (!this.isWorkingQueue) void this.chayHangDoi();
  }

  /** A sample at rest stays. */
  dung(): void {
    this.hangDoi = [];
    if (this.dangDienThat) this.end();
  }

  /** Shows the banner at rest, unless one is playing. */
  async mau(turn: LevelUpBannerTurn = {}): Promise<void> {
    if (this.dangDienThat) return;
    const isCurrent = this.theHe.next();
    const { newTier, isJoin } = datNoiDung(this.stage(), turn);
    const after = await dressOf(newTier, isJoin);
    // Another sample, a performance or an end may have come while the dress was loading.
    if (!isCurrent()) return;
    showProgress(100, '100%');
    this.wear(after, 'hien da-dot-pha tc-mau');
  }

  /** Also stops a sample that is still loading. */
  boMau(): void {
    if (!this.dangDienThat) this.end();
  }

  /** What is null follows the name frame. */
  datViTri(place: BannerPlace | null = null): void {
    // Remembered even while there is no stage; stage() applies it once it has built one. A null
    // value removes the property, while 0 is kept as a real value.
    this.viTriCfg = place;
    const { x, cach, co } = place ?? {};
    const set = (name: string, value: number | null | undefined, unit: string) =>
      this.sanKhau?.style.setProperty(name, value == null ? null : value + unit);
    set('--x', x, '%');
    set('--cach', cach, '%');
    set('--co', co, '');
  }

  khungChinh(): HTMLElement | null {
    return this.sanKhau?.hidden === false ? byId('tc-cum-chinh') : null;
  }

  private stage(): HTMLElement {
    if (this.sanKhau) return this.sanKhau;
    const stage = taoSanKhau();
    // Must be set before the placing, which writes through this field.
    this.sanKhau = stage;
    this.datViTri(this.viTriCfg);
    return stage;
  }

  private async chayHangDoi(): Promise<void> {
    this.isWorkingQueue = true;
    // Turns queued during a performance are picked up by the same loop, since it looks at the
    // field anew each time.
    for (let turn = this.hangDoi.shift(); turn; turn = this.hangDoi.shift()) {
      await this.dienMotLuot(turn);
      await wait(GAP_MS);
    }
    this.isWorkingQueue = false;
  }

  private async dienMotLuot(turn: LevelUpBannerTurn): Promise<void> {
    this.end();
    const isCurrent = this.theHe.next();
    this.dangDienThat = true;
    tamAnKhungTinh(true);
    // Caught here, so that a failed turn still reaches the clean-up below and the queue moves on
    // to the next.
    await this.perform(turn, isCurrent).catch(error => console.error('[banner]', error));
    // A turn that was cut must leave the stage alone, because it now belongs to its successor.
    if (isCurrent()) this.end();
  }

  private async perform(turn: LevelUpBannerTurn, isCurrent: IsCurrent): Promise<void> {
    const rise = datNoiDung(this.stage(), turn);
    const flyers = rise.isJoin ? Object.values(joinPictures(turn)).map(taiAnh) : [];
    // Both dresses load before anything moves, so the burst does not have to wait for the network.
    // The flyers are merely waited for; their results are not used.
    const [before, after] = await Promise.all([
      dressOf(rise.oldTier, rise.isJoin),
      dressOf(rise.newTier, rise.isJoin),
      ...flyers,
    ]);
    if (!isCurrent()) return;
    this.charge(rise, before, isCurrent);
    // Sound is on unless the turn says false outright; leaving it out counts as on.
    if (turn.amThanh !== false) guarded('fanfare', () => phatAmThangCap(rise));
    await wait(rise.burstMs);
    if (!isCurrent()) return;
    this.wear(after, 'hien da-dot-pha');
    await wait(rise.isJoin ? HOLD_MS.join : HOLD_MS.levelUp);
    if (!isCurrent()) return;
    this.stage().classList.add('ra');
    await wait(LEAVE_MS);
  }

  private charge(rise: Rise, dress: Dress, isCurrent: IsCurrent): void {
    showProgress(22, '68%');
    // A join keeps the frame and badge of its old tier but takes another palette while the two
    // pictures fly. The empty states clear what an earlier turn or sample left behind.
    this.wear(rise.isJoin ? { ...dress, palette: FLIGHT_TIER } : dress, '');
    this.stage().getBoundingClientRect(); // transitions need a laid-out state to start from
    this.stage().classList.add('hien', 'pha-nap');
    countUp(isCurrent);
    guarded('banner effects', () => chayCanvasHieuUng(rise, isCurrent));
  }

  private wear({ palette, badge, frame }: Dress, states: string): void {
    const stage = this.stage();
    stage.dataset['bac'] = String(palette);
    // Replaces the whole class list, so states such as 'pha-nap' or 'ra' do not outlive the phase
    // that set them.
    stage.className = `tc-san-khau ${states}`;
    stage.hidden = false;
    for (const id of ['tc-tim-am', 'tc-anh-tim-chinh', 'tc-tim-nong']) ganAnh(id, badge);
    byId('tc-khung-svg').replaceChildren(frame);
  }

  private end(): void {
    // Makes every earlier token stale, which stops a running performance at its next check and a
    // sample that is still loading.
    this.theHe.next();
    this.dangDienThat = false;
    tamAnKhungTinh(false);
    // Without a stage there are no canvases for stopEffects to clear.
    if (!this.sanKhau) return;
    stopEffects();
    this.sanKhau.hidden = true;
    this.sanKhau.className = 'tc-san-khau';
  }
}

/** Any window of the app may play or stop the banner. */
export function hearBannerMessages(banner: LevelUpBanner): void {
  addEventListener('message', ({ origin, data }) => {
    // Messages of other kinds arrive here too, and their data may be null or a plain string.
    if (origin !== location.origin || data?.loai !== 'vzl-tc-tim-doi') return;
    const message: ToEntryPreview['vzl-tc-tim-doi'] = data;
    if (message.hanhDong === 'dung') banner.dung();
    else banner.phat(message.luot ?? message);
  });
}
