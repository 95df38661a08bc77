/*
 * Shows one group of cards at a time. Choosing a group lights its button, hides the cards whose
 * space-separated data attribute lacks its name, puts the name in page memory and announces it in
 * a window event. A click on a button also closes the open rule.
 */
import { markChosen } from '../../likeboard-admin/frame/controls.ts';
import { byId } from '../../shared/lib/dom.ts';
import { recall, remember } from '../../shared/lib/page-memory.ts';
import type { EntryStore } from './store.ts';

const GROUP_KEY = 'vp-nhom';

const keyOf = (button: HTMLElement): string => button.dataset['vpNhomChon'] ?? '';

/** The four tabs, each of which shows some of the section's cards. */
export class Groups {
  nhomHienTai = 'user';
  private readonly buttons = [...byId('vp-nhom').querySelectorAll('button')];

  constructor(store: EntryStore) {
    for (const button of this.buttons) {
      button.onclick = () => {
        this.chonNhom(keyOf(button));
        store.open(null);
      };
    }
    const last = recall(GROUP_KEY);
    // A remembered name counts only while a button still carries it; otherwise the choice falls
    // back to 'user'.
    this.chonNhom(this.buttons.map(keyOf).find(key => key === last) ?? 'user');
  }

  chonNhom(name: string): void {
    for (const button of this.buttons) markChosen(button, keyOf(button) === name);
    for (const card of byId('muc-vaophong').querySelectorAll<HTMLElement>('[data-vp-nhom]'))
      card.classList.toggle('vp-nhom-an', !card.dataset['vpNhom']?.split(' ').includes(name));
    remember(GROUP_KEY, name);
    this.nhomHienTai = name;
    // Sent last, because listeners read nhomHienTai and must find the new name there.
    dispatchEvent(new CustomEvent('vp-nhom-doi', { detail: name }));
  }
}
