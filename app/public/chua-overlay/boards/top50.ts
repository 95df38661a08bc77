/*
 * Runs the season's top temples past in an endless band. The same items fill two strips, one
 * behind the other, so that the copy follows when the first strip has gone by. Each draw sets the
 * box width, fills the strips and only then measures them, because the loop time depends on the
 * real width of the content.
 */
import { roundTo } from '../../../common/numbers.ts';
import type { RankedTemple } from '../../../types/temple.ts';
import { frameSize } from '../../shared/lib/dom.ts';
import { templeInitial } from '../page/figures.ts';
import { bandTop, spotOf } from '../page/fit.ts';
import { div, fill, merit, photo, roof, rooflessFrame, styled } from '../page/parts.ts';
import { putAt } from '../page/placement.ts';
import type { PageState } from '../page/state.ts';

const HEIGHT = 92;
const PIXELS_PER_SECOND = 55;
const SHORTEST_LOOP_SECONDS = 12;

const templeItem = ({ hang, ten, kc, anh, cuaToi }: RankedTemple): HTMLElement =>
  div(
    `top-temple rank-${hang}${cuaToi ? ' own' : ''}`,
    div('top-rank', hang === 1 && '👑', `${hang}`),
    div('avatar', templeInitial(ten), photo(anh, '', true)),
    div('', div('top-name one-line', ten), merit(kc)),
    cuaToi && div('own-label', 'CHÙA CỦA BẠN'),
  );

/** The marquee of the season's best temples. */
export class Top50Bar {
  private readonly box: HTMLElement;
  private readonly state: PageState;
  private readonly season = div('top-season one-line');
  private readonly strip = div('strip');
  private readonly copy = div('strip');
  private readonly track = div('track', this.strip, this.copy);
  private readonly runner = div('runner', this.track);
  private loopSeconds = SHORTEST_LOOP_SECONDS;

  constructor(box: HTMLElement, state: PageState) {
    this.box = box;
    this.state = state;
    // The copy repeats the same temples, so screen readers are told to skip it.
    this.copy.setAttribute('aria-hidden', 'true');
    const sign = div('top-sign', roof(), div('gilded', 'TOP 50'), div('', 'CHÙA'), this.season);
    box.append(rooflessFrame('', sign, this.runner));
  }

  draw(): void {
    const { top50, khung } = this.state;
    this.box.hidden = !this.state.shows('top50') || !top50;
    if (this.box.hidden || !top50) return;
    const frame = frameSize();
    // Divided by the scale because the box is scaled when placed: in a frame 1080 wide, a rong of
    // 50 at scale 0.5 gives 1080px of layout, which appear as 540.
    this.box.style.width = `${Math.round((frame.width * khung.top50.rong) / 100 / khung.top50.scale)}px`;
    putAt(this.box, { ...spotOf(khung.top50, frame), y: bandTop(khung.top50, HEIGHT, frame) });
    this.season.textContent = `Mùa ${top50.mua?.ten || 'này'}`;
    for (const strip of [this.strip, this.copy]) fill(strip, top50.ds, () => top50.ds.map(templeItem));
    // A strip shorter than the runner would let its copy pop into view at every turn.
    styled(this.track, { 'runner-width': `${this.runner.offsetWidth}px` });
    // The speed stays even whatever the length: a strip of 1100px takes 20 s. One of 330px would
    // take 6 s and gets the minimum of 12.
    this.setLoop(Math.max(SHORTEST_LOOP_SECONDS, roundTo(this.strip.offsetWidth / PIXELS_PER_SECOND, 1)));
  }

  /** The strip goes on from where it stands. */
  private setLoop(seconds: number): void {
    // Until a length other than the starting one comes up, no inline duration is set and the
    // stylesheet's own applies.
    if (seconds === this.loopSeconds) return;
    const [marquee] = this.track.getAnimations();
    // Milliseconds over seconds, so the result is a thousand times the turns; the factor cancels
    // out below. At 5000 ms of a 20 s loop this is 250, and with a new loop of 30 s the time
    // becomes 7500 ms, still a quarter of the way.
    const turns = Number(marquee?.currentTime) / this.loopSeconds;
    this.loopSeconds = seconds;
    this.track.style.animationDuration = `${seconds}s`;
    if (marquee) marquee.currentTime = turns * seconds;
  }
}
