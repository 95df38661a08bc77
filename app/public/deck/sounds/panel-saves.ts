// The saves of one opened settings panel. "Lưu" may say "Đã lưu" only when the server has taken all of them.
import { type AfterPause, afterPause, delayedSaves } from '../../shared/lib/delayed-save.ts';
import { patchSound, type SoundPatch } from './model.ts';

export class PanelSaves {
  private readonly tileId: number;
  /** What the server did not take is kept for the next "Lưu". */
  private readonly missed: SoundPatch = {};
  private readonly underWay = new Set<Promise<void>>();
  private readonly pauses: AfterPause[] = [];
  private readonly waiting = delayedSaves(async (patch: SoundPatch) => this.save(patch));
  readonly later = this.waiting.schedule;

  constructor(tileId: number) {
    this.tileId = tileId;
  }

  readonly save = (patch: SoundPatch): void => {
    const sent = patchSound(this.tileId, patch).then(isSaved => {
      this.underWay.delete(sent);
      if (isSaved) for (const name of Object.keys(patch)) delete this.missed[name as keyof SoundPatch];
      else Object.assign(this.missed, patch);
    });
    this.underWay.add(sent);
  };

  /** For a control that works out its patch only when the user has paused. */
  afterPause(delayMs: number, patchOf: () => SoundPatch): () => void {
    const pause = afterPause(delayMs, () => this.save(patchOf()));
    this.pauses.push(pause);
    return pause;
  }

  sendWaiting(): void {
    void this.waiting.flush();
    for (const pause of this.pauses) pause.flush();
  }

  async saveAll(): Promise<boolean> {
    const isMissing = () => Object.keys(this.missed).length > 0;
    // not beside a newer value on its way, which the old one might overtake
    if (isMissing() && this.underWay.size === 0) this.save({ ...this.missed });
    await Promise.all(this.underWay);
    this.sendWaiting();
    await Promise.all(this.underWay);
    return !isMissing();
  }
}
