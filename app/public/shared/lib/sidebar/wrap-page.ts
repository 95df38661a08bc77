import { el } from '../dom.ts';

/**
 * Moves everything that the page has drawn into a scrolling column beside the rail. Newer engines move it
 * without restarting frames, media and animations.
 */
export function wrapPage(rail: HTMLElement): void {
  const { body } = document;
  const content = el('div', { className: 'app-content' });
  const drawn = [...body.childNodes];
  body.append(content);
  for (const node of drawn) {
    if (content.moveBefore) content.moveBefore(node, null);
    else content.append(node);
  }
  body.className = 'vzl-hai-cot';
  body.prepend(rail);
}
