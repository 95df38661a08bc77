import { el } from '../../shared/lib/dom.ts';
import { isBeingEdited } from '../host/blocks.ts';

const GAP_PX = 40;
const PX_PER_SECOND = 60;
const SHORTEST_PASS_S = 4;

/** A cell's line of text. One that is too long scrolls sideways instead of shrinking. */
export class CellLabel {
  text = '';
  private readonly strip = el('div', { className: 'qo-chu' });
  readonly element = el('div', { className: 'qo-nhan' }, this.strip);
  /** Also tells when a hidden board appears, or a font arrives. */
  private readonly sizes = new ResizeObserver(() => this.measure());

  veChu(text: string): void {
    this.text = text;
    if (isBeingEdited(this.element)) return;
    const span = el('span', {}, text);
    this.element.classList.remove('cuon');
    this.element.replaceChildren(this.strip);
    this.strip.replaceChildren(span);
    this.stop();
    this.sizes.observe(span);
  }

  stop(): void {
    this.sizes.disconnect();
  }

  private measure(): void {
    const [span, copy] = this.strip.querySelectorAll('span');
    if (!span?.offsetWidth) return;
    const scrolls = span.offsetWidth > this.element.clientWidth;
    if (!scrolls) copy?.remove();
    else if (!copy) this.strip.append(span.cloneNode(true));
    const seconds = Math.max(SHORTEST_PASS_S, (span.offsetWidth + GAP_PX) / PX_PER_SECOND);
    this.strip.style.animationDuration = `${seconds}s`;
    this.element.classList.toggle('cuon', scrolls);
  }
}
