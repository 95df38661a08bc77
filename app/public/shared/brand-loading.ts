// Turns every loading placeholder of a page into the animated logo, whenever and by whomever it is inserted.
import { brandArt } from './lib/brand-art.ts';
import { el } from './lib/dom.ts';

declare global {
  var vzlBrandLoading: boolean | undefined;
}

/**
 * These get the artwork itself. The first selector also matches the loaders that decorate() puts
 * into placeholders, which is how those receive theirs.
 */
const FULL = '.vzl-brand-loader, #app-loading .ring';
const PLACEHOLDERS = '.tile-spinner, .tile-loading, .skel:not(.skel-line), .cv-anh, .nav-ban-nut';
const TARGETS = `${FULL}, ${PLACEHOLDERS}`;
const SMALL = '.skel-row, .nav-ban-nut';

function decorate(target: HTMLElement): void {
  // The mark is set before anything is inserted, so an element met by both the first sweep and the
  // observer is decorated once.
  if (target.dataset['brandMotion']) return;
  target.dataset['brandMotion'] = 'layers-v3';
  if (target.matches(FULL)) {
    target.append(brandArt());
    return;
  }
  // The loader inside is hidden from screen readers, so the skeleton itself announces the loading.
  if (target.matches('.skel')) {
    target.setAttribute('role', 'status');
    target.setAttribute('aria-label', 'Đang tải');
  }
  const size = target.matches(SMALL) ? 'small' : 'tile';
  const loader = el('span', {
    className: `vzl-brand-loader vzl-brand-loader--${size}`,
    attrs: { 'aria-hidden': 'true' },
  });
  // The observer reports the new loader, which then gets its artwork.
  target.prepend(loader);
}

function decorateWithin(root: Element | Document): void {
  // querySelectorAll finds only descendants, so an inserted element has to be tested itself.
  if (root instanceof HTMLElement && root.matches(TARGETS)) decorate(root);
  root.querySelectorAll<HTMLElement>(TARGETS).forEach(decorate);
}

function start(): void {
  const observer = new MutationObserver(changes => {
    for (const node of changes.flatMap(change => [...change.addedNodes])) {
      if (node instanceof Element) decorateWithin(node);
    }
  });
  // Observing has to begin before the first sweep: the loaders which that sweep inserts get their
  // artwork only through the observer.
  observer.observe(document.documentElement, { childList: true, subtree: true });
  decorateWithin(document);
}

if (!globalThis.vzlBrandLoading) {
  globalThis.vzlBrandLoading = true;
  start();
}
