// The small controls of the sections. Each is wired once and gives the way to draw it.
import { afterPause } from '../../shared/lib/delayed-save.ts';
import { byId, markActive, setText } from '../../shared/lib/dom.ts';
import { setField } from '../../shared/lib/touched.ts';

const TYPING_PAUSE_MS = 450;

/** `dang-chon` is this page's mark for whatever is chosen; the theme lights a button by `is-active`. */
export function markChosen(button: Element, isChosen: boolean): void {
  button.classList.toggle('dang-chon', isChosen);
  markActive(button, isChosen);
}

/** Buttons of which one is lit; each names its choice in `value`, or in the data attribute `key`. */
export function choice<Value extends string>(id: string, choose: (value: Value) => unknown, key?: string) {
  const buttons = [...byId(id).querySelectorAll('button')];
  const choiceOf = (button: HTMLButtonElement) => (key ? button.dataset[key] : button.value) as Value;
  for (const button of buttons) button.onclick = () => choose(choiceOf(button));
  return (chosen: Value) => {
    for (const button of buttons) markChosen(button, choiceOf(button) === chosen);
  };
}

export function toggle(id: string, set: (on: boolean) => unknown) {
  const box = byId<HTMLInputElement>(id);
  box.onchange = () => set(box.checked);
  return (on: boolean) => {
    box.checked = on;
  };
}

/** A `.lp-buoc`: a number between "−" and "+". */
export function stepper(id: string, step: (way: -1 | 1) => unknown) {
  const box = byId(id);
  const [less, more] = box.querySelectorAll('button');
  less!.onclick = () => step(-1);
  more!.onclick = () => step(1);
  return (value: number, can: { less: boolean; more: boolean }) => {
    setText(box.querySelector('output'), String(value));
    less!.disabled = !can.less;
    more!.disabled = !can.more;
  };
}

/** Saves a text once the typing pauses or the field is left, for what the field stood for at the keystroke. */
export function saveTyping<Target = undefined>(
  field: HTMLInputElement,
  save: (text: string, target: Target) => unknown,
  targetNow: () => Target = () => undefined as Target,
  pauseMs = TYPING_PAUSE_MS,
): void {
  let typed: { text: string; target: Target } | undefined;
  const send = afterPause(pauseMs, () => typed && save(typed.text, typed.target));
  field.addEventListener('blur', send.flush);
  field.addEventListener('change', send.flush);
  field.addEventListener('input', () => {
    const target = targetNow();
    if (target !== typed?.target) send.flush();
    typed = { text: field.value, target };
    send();
  });
}

/**
 * A typed field that stands for whichever thing is open. It keeps what the user types until it is left, or until
 * another thing opens under it; then it shows what is stored.
 */
export function boundField(
  field: HTMLInputElement,
  save: (text: string, id: string) => Promise<unknown>,
  pauseMs = TYPING_PAUSE_MS,
) {
  let stored = { text: '', id: '' };
  let saves = 0;
  const showStored = () => {
    if (saves === 0) setField(field, stored.text);
  };
  const send = async (text: string, id: string) => {
    saves++;
    await save(text, id);
    saves--;
    showStored();
  };
  saveTyping(field, send, () => stored.id, pauseMs);
  field.addEventListener('blur', showStored);
  return (text: string, id: string): void => {
    if (id !== stored.id) field.value = text;
    stored = { text, id };
    showStored();
  };
}

/** A `.lp-bao`: shows the latest notice for a moment. */
export function noticeLine(id: string, durationMs = 3500) {
  const line = byId(id);
  let timer: ReturnType<typeof setTimeout> | undefined;
  return (text: string, kind?: 'loi'): void => {
    line.textContent = text;
    line.classList.toggle('loi', kind === 'loi');
    line.hidden = false;
    clearTimeout(timer);
    timer = setTimeout(() => line.toggleAttribute('hidden', true), durationMs);
  };
}
