/*
 * Builds the switch for automatic effects around one announced value. The painter given to it
 * keeps the current state and draws it, and the element and the value are returned together so
 * that the caller can announce changes from elsewhere. A click shows the new state before the
 * server has answered.
 */
import { Announced } from '../announced.ts';
import { callApi } from '../api.ts';
import { el } from '../dom.ts';
import { iconNode } from '../icon-markup.ts';

const ON = 'Hệ thống hiệu ứng tự động đang bật — bấm để tắt hẳn, quà và tương tác sẽ không bắn video nữa.';
const OFF = 'Hệ thống hiệu ứng tự động đang tắt — quà và tương tác không bắn video. Bấm để bật lại.';

export interface EffectsSwitch {
  element: HTMLElement;
  effects: Announced<boolean>;
}

/** The rule engine's master switch. */
export function effectsSwitch(): EffectsSwitch {
  let fxEnabled = true;
  const pill = el('span', { className: 'nav-fx-nut' });
  const element = el(
    'button',
    { id: 'nav-effects', type: 'button', attrs: { role: 'switch' } },
    iconNode('auto-effects', 'vzl-icon--sm'),
    el('span', { className: 'nav-chu' }, 'Hiệu ứng tự động'),
    pill,
  );

  const effects = new Announced<boolean>(enabled => {
    fxEnabled = enabled;
    pill.textContent = enabled ? 'BẬT' : 'TẮT';
    element.title = enabled ? ON : OFF;
    element.classList.toggle('tat', !enabled);
    element.setAttribute('aria-checked', String(enabled));
  });

  element.onclick = async () => {
    // The old state is kept because hear changes fxEnabled. From on, the click paints off and
    // sends enabled: false; if that is refused, on is painted again.
    const before = fxEnabled;
    effects.hear(!before);
    const { ok } = await callApi('/api/controls/effects', { body: { enabled: !before } });
    if (!ok) effects.hear(before);
  };
  effects.hear(true);
  return { element, effects };
}
