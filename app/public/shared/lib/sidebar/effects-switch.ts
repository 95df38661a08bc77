import { goiApi } from '../api.ts';
import { el } from '../dom.ts';
import { iconNode } from '../icon-markup.ts';

const ON = 'Hệ thống hiệu ứng tự động đang bật — bấm để tắt hẳn, quà và tương tác sẽ không bắn video nữa.';
const OFF = 'Hệ thống hiệu ứng tự động đang tắt — quà và tương tác không bắn video. Bấm để bật lại.';

export interface EffectsSwitch {
  element: HTMLElement;
  paintEffects(enabled: boolean): void;
  /** Call it before asking the server; what it gives paints the answer, unless something newer was painted. */
  expectAnswer(): (enabled: boolean) => void;
}

/** The rule engine's master switch. */
export function effectsSwitch(): EffectsSwitch {
  let fxEnabled = true;
  let paints = 0;
  const pill = el('span', { className: 'nav-fx-nut' });
  const element = el(
    'button',
    { id: 'nav-effects', type: 'button', attrs: { role: 'switch' } },
    iconNode('auto-effects', 'vzl-icon--sm'),
    el('span', { className: 'nav-chu' }, 'Hiệu ứng tự động'),
    pill,
  );

  function paintEffects(enabled: boolean): void {
    paints++;
    fxEnabled = enabled;
    pill.textContent = enabled ? 'BẬT' : 'TẮT';
    element.title = enabled ? ON : OFF;
    element.classList.toggle('tat', !enabled);
    element.setAttribute('aria-checked', String(enabled));
  }

  element.onclick = async () => {
    const before = fxEnabled;
    paintEffects(!before);
    const { ok } = await goiApi('/api/controls/effects', { body: { enabled: !before } });
    if (!ok) paintEffects(before);
  };
  paintEffects(true);

  function expectAnswer(): (enabled: boolean) => void {
    const before = paints;
    return enabled => {
      if (paints === before) paintEffects(enabled);
    };
  }
  return { element, paintEffects, expectAnswer };
}
