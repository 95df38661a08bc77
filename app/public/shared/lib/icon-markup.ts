/** One icon of the shared sprite as markup; a name that the sprite lacks draws nothing. */
export function vzlIcon(ten: string, lop?: string): string {
  const classes = lop ? `vzl-icon ${lop}` : 'vzl-icon';
  return `<svg class="${classes}" aria-hidden="true" focusable="false"><use href="/shared/icons.svg#vzl-${ten}"></use></svg>`;
}

/** The same icon as an element. */
export function iconNode(ten: string, lop?: string): Element {
  const template = document.createElement('template');
  template.innerHTML = vzlIcon(ten, lop);
  return template.content.firstElementChild!;
}

/** Draws the icons that the page's own markup names: <button data-icon="stop">. */
export function drawNamedIcons(): void {
  for (const place of document.querySelectorAll<HTMLElement>('[data-icon]'))
    place.prepend(iconNode(place.dataset['icon']!, 'vzl-icon--xs'));
}
