// What the setup pages of the donations and the temple share: the notice line, the way to the server, and small kinds of controls.
import { messageOf } from '../../../../common/message-of.ts';
import { callApiOrThrow } from '../api.ts';
import { byId, markActive, setText } from '../dom.ts';
import { timeLimit } from '../time-limit.ts';

export const field = (id: string) => byId<HTMLInputElement>(id);
export const button = (id: string) => byId<HTMLButtonElement>(id);

export const setTextOf = (id: string, text: string): void => setText(byId(id), text);

/** A saved value is a trimmed one: the blank that the user has just typed stays. */
export function fillField(id: string, value = ''): void {
  if (field(id).value.trim() !== value) field(id).value = value;
}

export function notice(text: string, isError = false): void {
  const line = byId('notice');
  line.textContent = text;
  line.hidden = !text;
  line.classList.toggle('error', isError);
  line.onclick = () => notice('');
}

export const noticeFailure = (error: unknown): void => notice(messageOf(error), true);

/** Whatever it says, it was said to somebody who was not signed in. */
export function dropError(): void {
  if (byId('notice').classList.contains('error')) notice('');
}

/** For what is tried again without being asked: its failure stands in the notice line until it has succeeded. */
export class StandingFailure {
  private shown = '';

  readonly show = (error: unknown): void => {
    this.shown = messageOf(error);
    notice(this.shown, true);
  };

  end(): void {
    if (this.shown && byId('notice').textContent === this.shown) notice('');
    this.shown = '';
  }
}

const LONGEST_LOADING_MS = 1000;

/** The loading screen stays until the page shows what is true, but never keeps the streamer from the controls. */
export function openWhenDrawn(...firstAnswers: (Promise<unknown> | undefined)[]): void {
  const open = () => globalThis.appReady?.();
  // The load event alone would lift it earlier, or, with frames and pictures from elsewhere, much later.
  document.documentElement.dataset['loadingMs'] = String(LONGEST_LOADING_MS);
  setTimeout(open, LONGEST_LOADING_MS);
  void Promise.allSettled(firstAnswers).then(open);
}

/** Longer than the server's own wait for the cloud. */
const ANSWER_LIMIT_MS = 30_000;

/** A GET of a path below the router, or with a body a POST. */
export type Caller = <Answer>(path: string, body?: object) => Promise<Answer>;

export const callerOf =
  (router: string, fallback: string): Caller =>
  (path, body) =>
    callApiOrThrow(router + path, { body, fallback, signal: timeLimit(ANSWER_LIMIT_MS) });

export const callDonate = callerOf('/api/donate', 'Chưa thực hiện được thao tác Donate.');

export function onPress(id: string, act: () => unknown): void {
  button(id).onclick = () => Promise.resolve(act()).catch(noticeFailure);
}

/** Whoever comes back after more than a period sees the newest at once. */
export function pollWhileVisible(periodMs: number, poll: () => unknown): void {
  let polledAt = Date.now();
  const pollNow = () => {
    if (document.hidden) return;
    polledAt = Date.now();
    poll();
  };
  setInterval(pollNow, periodMs);
  document.addEventListener('visibilitychange', () => Date.now() - polledAt >= periodMs && pollNow());
}

/** A row of buttons of which one is chosen; gives the way to mark one without a press. */
export function choiceRow(id: string, onChosen: (value: string) => void): (value: string) => void {
  const buttons = [...byId(id).querySelectorAll('button')];
  const mark = (value: string) => {
    for (const choice of buttons) markActive(choice, choice.value === value);
  };
  for (const choice of buttons)
    choice.onclick = () => {
      mark(choice.value);
      onChosen(choice.value);
    };
  mark(buttons[0]!.value);
  return mark;
}
