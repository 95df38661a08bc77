/*
 * Shows a card for each template beside a colour input, and holds the chosen theme with an
 * optional accent that overrides the theme's own. Stored settings enter through set, which redraws
 * the cards and announces the theme to the page. A click takes the same path through pick, which
 * also marks the page as changed, so loading settings does not count as an edit.
 */
import { TEMPLATES, type Theme, themeOf } from '../../../common/donations/themes.ts';
import { byId, el } from '../../shared/lib/dom.ts';
import { field, onPress } from '../../shared/lib/setup-page/page.ts';
import { announce, markChanged } from './changed.ts';

function swatchOf({ id, accent, folder, symbol = '' }: Theme): HTMLElement {
  const dot = el('i', { css: { background: accent } });
  if (!folder) return el('span', { className: `swatch tk-${id}` }, symbol, dot);
  const mascot = el('img', { src: `/donate-overlay/${id}/vay-tay.webp`, alt: '' });
  const css = { backgroundImage: `url("/donate-overlay/${id}/hoa-van.webp"), var(--accent)` };
  return el('span', { className: `swatch tk-${id}`, css }, mascot, dot);
}

/** The choice of theme and accent colour. */
export class ThemeGrid {
  theme = themeOf(null);
  /** Empty stands for the theme's own. */
  private customAccent = '';
  private readonly colour = field('page-accent');
  private readonly cards = new Map(TEMPLATES.map(theme => [theme, this.cardOf(theme)]));

  constructor() {
    byId('theme-grid').append(...this.cards.values());
    this.colour.oninput = () => {
      this.customAccent = this.colour.value.toLowerCase();
    };
    // Picking the current theme again passes no accent to set, and that is what clears the custom
    // one.
    onPress('reset-accent', () => this.pick(this.theme));
    this.render();
  }

  get accent(): string {
    return this.customAccent || this.theme.accent;
  }

  set(themeId: unknown, accent = ''): void {
    this.theme = themeOf(themeId);
    // A colour input holds only the six-digit form, so "#FFF" is dropped and the theme's accent
    // applies.
    this.customAccent = /^#[0-9a-f]{6}$/i.test(accent) ? accent.toLowerCase() : '';
    this.render();
    announce('vzl-bo-doi', { bo: this.theme.id });
  }

  /** The temple's setup page sends people here to choose its theme. */
  followTempleLink(): void {
    if (location.hash !== '#chon-bo-chua') return;
    // Drops the hash without adding a history entry, so a reload does not choose the theme again.
    history.replaceState(null, '', location.pathname + location.search);
    // Picking would erase a custom accent, so a theme already in place is left alone.
    if (this.theme.id !== 'chua') this.pick(themeOf('chua'));
    byId('theme-grid').scrollIntoView({ behavior: 'smooth', block: 'center' });
  }

  private pick({ id }: Theme): void {
    this.set(id);
    markChanged();
  }

  private cardOf(theme: Theme): HTMLElement {
    const options = { className: 'theme-card', attrs: { role: 'radio' }, onclick: () => this.pick(theme) };
    return el('button', { type: 'button', value: theme.id, ...options }, swatchOf(theme), theme.name);
  }

  private render(): void {
    // Cards are matched by object identity: a copy of a template would leave them all unchecked.
    for (const [theme, card] of this.cards) card.setAttribute('aria-checked', String(theme === this.theme));
    this.colour.value = this.accent;
    byId('tc-poster').classList.toggle('chosen', this.theme.id === 'chua');
  }
}
