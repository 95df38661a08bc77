/*
 * Draws the lanterns that drift over a band of the page. An accepted lantern goes to the Lanterns
 * queue, which decides when it is released and on which lane; the callback given to it here builds
 * the element and returns the way to remove it. The draw method places the band and clears
 * drifting lanterns while it is hidden.
 */
import { PLAIN_TITLE } from '../../../common/donations/merit.ts';
import { randomBetween } from '../../../common/numbers.ts';
import type { LanternSource, TempleEffect } from '../../../types/temple.ts';
import { frameSize } from '../../shared/lib/dom.ts';
import { bandTop } from '../page/fit.ts';
import { art, bold, div, span, styled } from '../page/parts.ts';
import type { PageState } from '../page/state.ts';
import { Lanterns } from './lanterns.ts';

type Lantern = Pick<TempleEffect<'den'>, 'ten' | 'nguon' | 'loi' | 'session'>;

const HEIGHT = 190;
/** Higher than a lantern's words, so that none covers those of the next one. */
const LANE_GAP = 58;
/**
 * A source that is not in this table is shown with the general wording in veDen.
 */
const NGUON_DEN: Record<LanternSource, string> = {
  follow: 'vừa theo dõi',
  share: 'vừa chia sẻ live',
  'cau-an': 'cầu an',
};
const SAMPLE: Lantern = { ten: PLAIN_TITLE, nguon: 'cau-an', loi: 'Đèn hoa đăng trôi ở đây' };

function veDen({ ten, nguon, loi }: Lantern, className: string, belowTop: number): HTMLElement {
  const body = div(
    'lantern-body',
    div('lantern-lotus', div('ripple'), art('sen.svg'), div('flame')),
    div(
      'lantern-words',
      div('one-line', bold(ten || PLAIN_TITLE), ' ', span('lantern-source', NGUON_DEN[nguon] ?? 'thả đèn')),
      loi && div('lantern-wish one-line', loi),
    ),
  );
  return styled(div(`lantern ${className}`, body), {
    lane: `${belowTop}px`,
    period: `${randomBetween(2.4, 3.8)}s`,
  });
}

/** The band on which lanterns drift for follows, shares and wishes. */
export class Lake {
  private readonly box: HTMLElement;
  private readonly state: PageState;
  /**
   * Open to callers, so that lanterns still waiting can be taken out with drop.
   */
  readonly lanterns: Lanterns<Lantern>;

  constructor(box: HTMLElement, state: PageState) {
    this.box = box;
    this.state = state;
    this.lanterns = new Lanterns(state.clock, (lantern, lane) => {
      // Lanes 0, 1 and 2 start at 0, 58 and 116px, which leaves 74px of the band's height for the
      // lowest.
      const element = box.appendChild(veDen(lantern, 'drifting', lane * LANE_GAP));
      // May run on an element that draw has already taken out; remove does nothing then.
      return () => element.remove();
    });
    // The sample has no drifting class, so the clearing in draw leaves it in place.
    if (state.preview) box.append(veDen(SAMPLE, 'sample', 40));
  }

  draw(): void {
    const { ho } = this.state.khung;
    this.box.hidden = !this.state.shows('ho');
    // Shown again, they would all start from the left at once.
    if (this.box.hidden) for (const lantern of this.box.querySelectorAll('.drifting')) lantern.remove();
    this.box.style.top = `${bandTop(ho, HEIGHT, frameSize())}px`;
    styled(this.box, { scale: ho.scale, 'sample-x': `${ho.x}%` });
  }

  nhanDen(lantern: Lantern): void {
    // Lanterns that come while the band is off are dropped rather than queued, so they do not all
    // follow when it is shown again.
    if (this.state.shows('ho')) this.lanterns.add(lantern);
  }
}
