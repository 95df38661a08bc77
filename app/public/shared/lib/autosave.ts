import { messageOf } from '../../../common/message-of.ts';
import { isRefusal } from './api.ts';
import { Pause } from './delayed-save.ts';
import { isPageEnding } from './page-end.ts';
import { formatTime } from './vietnamese.ts';

/** Something else may have to end first, or the cloud be away. */
const RETRY_MS = 5000;

export interface SavedForm {
  pauseMs: number;
  isDirty: () => boolean;
  save: (byHand: boolean) => Promise<void>;
  /** Shows how far the saving has come. */
  tell: (text: string, isError?: boolean) => void;
}

/**
 * Saves a whole form after a pause, or when the page is left. Saves and the other calls about the same data never
 * overlap, and a save that falls into a call is made up for after it. One that fails is tried again, unless it was
 * refused: then it waits for the next change.
 */
export class Autosave {
  /** A save or another call is under way. */
  isBusy = false;
  private hasFailed = false;
  private readonly pause = new Pause(() => void this.save(false));
  private readonly form: SavedForm;

  constructor(form: SavedForm) {
    this.form = form;
  }

  /** After each change of the form. */
  noteEdit(pauseMs?: number): void {
    this.hasFailed = false;
    this.form.tell('Đang chờ tự lưu…');
    this.later(pauseMs);
  }

  /** Starts the pause anew. */
  later(pauseMs = this.form.pauseMs): void {
    this.pause.start(pauseMs);
  }

  cancel(): void {
    this.pause.cancel();
  }

  /** Only a save by hand throws its failure. */
  async save(byHand = true): Promise<void> {
    this.cancel();
    if (isPageEnding()) await this.trySave(byHand);
    else if (this.isBusy) this.later();
    else await this.alone(() => this.trySave(byHand));
  }

  /** Runs the call unless another is under way. */
  async alone<Result>(call: () => Promise<Result>): Promise<Result | undefined> {
    if (this.isBusy) return undefined;
    this.isBusy = true;
    try {
      return await call();
    } finally {
      this.isBusy = false;
    }
  }

  private async trySave(byHand: boolean): Promise<void> {
    const { save, isDirty, tell } = this.form;
    if (!byHand && !this.hasFailed) tell('Đang tự lưu…');
    try {
      await save(byHand);
      this.hasFailed = false;
      if (!isDirty()) tell(`✓ Đã tự lưu lúc ${formatTime(Date.now())}`);
    } catch (error) {
      this.hasFailed = true;
      tell(`Chưa tự lưu: ${messageOf(error)}`, true);
      if (isDirty() && !isRefusal(error)) this.later(RETRY_MS);
      if (byHand) throw error;
    }
  }
}
