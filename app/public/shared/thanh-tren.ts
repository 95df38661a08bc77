// The title bar of the frameless app windows, beside the system's own caption buttons.
import { el } from './lib/dom.ts';
import { pageNameOf } from './lib/window-title.ts';

interface WindowControlsOverlay extends EventTarget {
  readonly visible: boolean;
}

const { windowControlsOverlay: overlay } = navigator as { windowControlsOverlay?: WindowControlsOverlay };

function build(): void {
  const logo = el('img', { src: '/shared/logo.png', alt: '', draggable: false });
  logo.onerror = () => logo.remove();
  const bar = el(
    'div',
    { className: 'vzl-thanh-tren', attrs: { 'aria-hidden': 'true' } },
    logo,
    el('b', {}, 'Velmora'),
    el('span', {}, pageNameOf(document.title)),
  );
  document.documentElement.classList.add('co-thanh-tren');
  // Not into the body: the sidebar moves its children, and an animated ancestor would carry the bar along.
  const place = () => document.documentElement.append(bar);
  if (document.body) place();
  else document.addEventListener('DOMContentLoaded', place, { once: true });
}

/** App windows are created hidden: the overlay is there from the start and reports visible only later. */
function buildOnceVisible(controls: WindowControlsOverlay): void {
  if (!controls.visible) return;
  controls.removeEventListener('geometrychange', onChange);
  build();
}

const onChange = () => overlay && buildOnceVisible(overlay);

overlay?.addEventListener('geometrychange', onChange);
onChange();
