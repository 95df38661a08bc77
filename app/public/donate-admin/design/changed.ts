import type { DonateFrameMessages } from '../../../types/donations.ts';
import { byId } from '../../shared/lib/dom.ts';

declare global {
  interface WindowEventMap {
    /** The theme that is chosen, saved or not. */
    'vzl-bo-doi': CustomEvent<DonateFrameMessages['vzl-bo-draft']>;
    'vzl-congduc-doi': CustomEvent<DonateFrameMessages['vzl-congduc-draft']>;
  }
}

export function announce<Name extends 'vzl-bo-doi' | 'vzl-congduc-doi'>(
  name: Name,
  detail: WindowEventMap[Name]['detail'],
): void {
  window.dispatchEvent(new CustomEvent(name, { detail }));
}

/** A value that a script has changed counts like one that was typed. */
export function markChanged(): void {
  byId('config-form').dispatchEvent(new Event('input', { bubbles: true }));
}
