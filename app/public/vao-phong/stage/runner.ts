/*
 * Turns incoming entries into one performance after another. An arriving entry goes into the queue
 * and starts a run if none is under way; the run draws from the queue until it is empty, and the
 * flag dang keeps a second loop from starting beside it. Each entry's players get a fresh
 * generation token, so those of an entry that was cut or overran can tell that they are out of
 * date.
 */
import type { Clock } from '../../../common/clock.ts';
import { guarded } from '../../../common/guarded.ts';
import { Generations, type IsCurrent, wait, within } from '../../../common/waiting.ts';
import type { RoomEntryTurn } from '../../../types/room-entry.ts';
import { EntryQueue } from './queue.ts';

const TRAN_LUOT_MS = 25_000;
const GAP_MS = 250;

export interface RunnerStage {
  /** Before the first entry of a run. */
  begin(): void;
  /** Starts the entry's players. */
  play(turn: RoomEntryTurn, isCurrent: IsCurrent): Promise<void>[];
  /**
   * Called when an entry is cut or overruns its cap, not when its players finish by themselves.
   */
  clear(): void;
  announceLevelUp(isOnStage: boolean): void;
  /** After the last entry of a run. */
  rest(): void;
}

/** Plays the waiting entries one at a time; none holds the stage for longer than its cap. */
export class Runner {
  private readonly clock: Clock;
  private readonly stage: RunnerStage;
  private readonly queue = new EntryQueue();
  private readonly theHe = new Generations();
  private dang = false;
  private onStage: RoomEntryTurn | null = null;
  private catNgay: (() => void) | null = null;

  constructor(clock: Clock, stage: RunnerStage) {
    this.clock = clock;
    this.stage = stage;
  }

  take(turn: RoomEntryTurn): void {
    if (turn.thu) this.nhanLuotThu(turn);
    else this.queue.xepHang(turn, this.clock.steady());
    if (!this.dang) void this.chay();
  }

  /** Also the entry on stage. */
  drop(isDropped: (turn: RoomEntryTurn) => boolean): void {
    this.queue.drop(isDropped);
    // onStage still names the last entry after it has ended, but catNgay is null by then, so
    // nothing is cut between entries.
    if (this.onStage && isDropped(this.onStage)) this.catNgay?.();
  }

  private nhanLuotThu(turn: RoomEntryTurn): void {
    this.queue.putTest(turn, this.clock.steady());
    this.catNgay?.();
  }

  private async chay(): Promise<void> {
    const next = () => this.queue.next(this.clock.steady());
    this.dang = true;
    guarded('entries', () => this.stage.begin());
    for (let turn = next(); turn; turn = next()) {
      // A cut entry makes way at once; one that was played or ran out of time is followed by the
      // gap.
      if ((await this.play(turn)) !== 'cut') await wait(GAP_MS, this.clock);
    }
    // Nothing is awaited between finding the queue empty and this line, so an entry cannot arrive
    // unnoticed in between.
    this.dang = false;
    guarded('entries', () => this.stage.rest());
  }

  private async play(turn: RoomEntryTurn): Promise<'played' | 'cut' | undefined> {
    const isLevelUp = turn.loai === 'len-cap';
    if (isLevelUp) this.stage.announceLevelUp(true);
    this.onStage = turn;
    const cut = new Promise<'cut'>(resolve => {
      this.catNgay = () => {
        this.abandon();
        resolve('cut');
      };
    });
    const end = await within(TRAN_LUOT_MS, Promise.race([cut, this.runPlayers(turn)]), this.clock);
    this.catNgay = null;
    if (isLevelUp) this.stage.announceLevelUp(false);
    if (!end) this.abandon();
    return end;
  }

  private async runPlayers(turn: RoomEntryTurn): Promise<'played'> {
    const log = (error: unknown) => console.error('[entry]', error);
    try {
      // Each player's failure is caught on its own, so the other one is still waited for; the
      // surrounding try covers stage.play itself throwing.
      await Promise.all(this.stage.play(turn, this.theHe.next()).map(player => player.catch(log)));
    } catch (error) {
      log(error);
    }
    return 'played';
  }

  private abandon(): void {
    this.theHe.next();
    guarded('entries', () => this.stage.clear());
  }
}
