/*
 * Builds the logo block by letting the browser probe the candidate paths: each load error moves on
 * to the next one, and when none is left a text mark replaces the image.
 */
import { el } from '../dom.ts';

const LOGO_CANDIDATES = [
  '/shared/logo.png',
  '/shared/logo.jpg',
  '/shared/logo.jpeg',
  '/shared/logo.webp',
  '/shared/logo.svg',
];

/** The logo, whichever of the files exists first, beside the product's name. */
export function brandBlock(): HTMLElement {
  const logo = el('img', { className: 'nav-logo', alt: '', width: 44, height: 44 });
  const block = el(
    'div',
    { className: 'nav-hieu' },
    logo,
    el('div', {}, el('b', { className: 'nav-ten' }, 'Velmora'), el('small', {}, 'LIVE CONTROL')),
  );
  const candidates = LOGO_CANDIDATES.values();
  const tryNext = () => {
    const { value } = candidates.next();
    if (value) logo.src = value;
    else logo.replaceWith(el('span', { className: 'nav-logo nav-logo-chu' }, 'VZL'));
  };
  logo.onerror = tryNext;
  logo.onload = () => {
    // More than 5% wider than tall counts as a wide logo: 200 by 100 gets the class, 104 by 100
    // does not.
    if (logo.naturalWidth > logo.naturalHeight * 1.05) block.classList.add('has-logo');
  };
  tryNext();
  return block;
}
