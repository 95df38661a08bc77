// A tile's name takes at most two lines; a longer one runs to and fro on a single line.

const MAX_LINES = 2;
const USUAL_LINE_PX = 14;
/** Left and right of the name together. */
const PADDING_PX = 8;
const SPEED_PX_PER_S = 22;
const SHORTEST_SWEEP_S = 3;
const SCROLLING = 'is-scrolling';

export function doCuon(label: HTMLElement): void {
  const name = label.firstElementChild as HTMLElement;
  name.classList.remove(SCROLLING);
  const lineHeight = Number.parseFloat(getComputedStyle(name).lineHeight) || USUAL_LINE_PX;
  if (name.offsetHeight <= MAX_LINES * lineHeight + 2) return;
  name.classList.add(SCROLLING);
  const overflow = Math.max(0, name.scrollWidth - (label.clientWidth - PADDING_PX));
  const seconds = Math.max(SHORTEST_SWEEP_S, overflow / SPEED_PX_PER_S);
  name.style.setProperty('--sweep-by', `${-Math.ceil(overflow)}px`);
  name.style.setProperty('--sweep-time', `${seconds.toFixed(1)}s`);
}
