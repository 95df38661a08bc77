// The band of top donors. It scrolls by one animation of the style sheet, with no work per frame.
import { clamp } from '../../../common/numbers.ts';
import { byId } from '../../shared/lib/dom.ts';
import { type Look, lopBo } from '../play/look.ts';
import { paintPass } from './rows.ts';

const MOST_PASSES = 40;
const PIXELS_PER_SECOND = 70;
const SHORTEST_LOOP_SECONDS = 12;

function fillerCopy(item: HTMLElement): HTMLElement {
  const copy = item.cloneNode(true) as HTMLElement;
  copy.setAttribute('aria-hidden', 'true');
  return copy;
}

export class Ticker {
  private readonly band = byId('ticker');
  private readonly window = byId('ticker-window');
  private readonly track = byId('ticker-track');
  private readonly look: Look;
  private tickerKey = '';
  private firstPass: HTMLElement[] = [];
  private passesPerHalf = 0;

  constructor(look: Look) {
    this.look = look;
    const sizes = new ResizeObserver(() => this.phuKinTicker());
    sizes.observe(this.window);
    document.fonts.addEventListener('loadingdone', () => this.phuKinTicker());
  }

  renderTicker(): void {
    const { ticker, rows, boHienTai, laChua } = this.look;
    this.band.hidden = !ticker?.enabled;
    if (!ticker?.enabled) return;
    const scale = ticker.scale || 1;
    Object.assign(this.band.style, {
      left: `${ticker.x}%`,
      top: `${ticker.y}%`,
      width: `${ticker.width / scale}%`,
      transform: `scale(${scale}) translateX(-50%)`,
    });
    // The place is no part of the key: moving the band must not restart its scroll.
    const key = JSON.stringify([rows, boHienTai, ticker.width, scale]);
    if (key === this.tickerKey) return;
    this.tickerKey = key;
    this.band.className = `ticker ${lopBo(boHienTai)}`;
    byId('ticker-label').textContent = laChua ? 'BẢNG CÔNG ĐỨC' : 'TOP DONATE';
    this.firstPass = paintPass(rows, laChua);
    this.passesPerHalf = 0;
    this.track.replaceChildren(...this.firstPass);
    this.phuKinTicker();
  }

  /** Fills the track with two equal halves, each at least as wide as the window. */
  private phuKinTicker(): void {
    if (this.firstPass.length === 0) return;
    const passWidth = this.firstPass.reduce((sum, item) => sum + item.offsetWidth, 0) || 1;
    const half = clamp(Math.ceil(this.window.clientWidth / passWidth), 1, MOST_PASSES);
    const seconds = Math.max(SHORTEST_LOOP_SECONDS, (passWidth * half) / PIXELS_PER_SECOND);
    this.track.style.setProperty('--loop', `${seconds}s`);
    if (half === this.passesPerHalf) return;
    this.passesPerHalf = half;
    const copies = Array.from({ length: 2 * half - 1 }, () => this.firstPass.map(fillerCopy));
    this.track.replaceChildren(...this.firstPass, ...copies.flat());
  }
}
