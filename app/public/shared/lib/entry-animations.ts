/** Only these end: finishing an infinite animation throws. */
const ENTRY_NAMES = new Set(['rise', 'fade-scale', 'fade-in']);

function entryAnimations(root: Element | Document): Animation[] {
  const all = root instanceof Document ? root.getAnimations() : root.getAnimations({ subtree: true });
  return all.filter(animation => ENTRY_NAMES.has((animation as CSSAnimation).animationName));
}

function finish(animation: Animation): void {
  try {
    animation.finish();
  } catch {
    // One that cannot be finished must not leave the blocks after it transparent.
  }
}

export function chotHoatAnhVao(root: Element | Document = document): void {
  if (document.visibilityState === 'visible') return;
  entryAnimations(root).forEach(finish);
}

/** The whole page: what already moves before the user's eyes plays on. */
export function quetCaTrang(): void {
  const visible = document.visibilityState === 'visible';
  for (const animation of entryAnimations(document)) {
    const isUnderWay = visible && Number(animation.currentTime) > 0;
    if (!isUnderWay) finish(animation);
  }
}
