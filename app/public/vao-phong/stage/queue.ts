import { LOWEST_SPECIAL_PRIORITY } from '../../../common/room-entry/rules.ts';
import type { RoomEntryTurn } from '../../../types/room-entry.ts';

const TOI_DA_HANG = 20;
const TOI_DA_THUONG = 4;
const HAN_CHO_MS = { levelUp: 180_000, everyone: 20_000, other: 90_000 };

interface Waiting {
  turn: RoomEntryTurn;
  since: number;
}

const priorityOf = (turn: RoomEntryTurn): number => Number(turn.uuTien) || 0;

const isForEveryone = (turn: RoomEntryTurn): boolean => priorityOf(turn) < LOWEST_SPECIAL_PRIORITY;

function longestWaitMs(turn: RoomEntryTurn): number {
  if (turn.loai === 'len-cap') return HAN_CHO_MS.levelUp;
  return isForEveryone(turn) ? HAN_CHO_MS.everyone : HAN_CHO_MS.other;
}

/** Highest priority first, equals in the order of their arrival. */
export class EntryQueue {
  private hang: Waiting[] = [];

  xepHang(turn: RoomEntryTurn, now: number): void {
    const lower = this.hang.findIndex(other => priorityOf(other.turn) < priorityOf(turn));
    this.hang.splice(lower < 0 ? this.hang.length : lower, 0, { turn, since: now });
    this.thinOut();
    this.hang.splice(TOI_DA_HANG);
  }

  /** A test goes to the head, in place of those that still wait. */
  putTest(turn: RoomEntryTurn, now: number): void {
    this.hang = [{ turn, since: now }, ...this.hang.filter(other => !other.turn.thu)];
  }

  drop(isDropped: (turn: RoomEntryTurn) => boolean): void {
    this.hang = this.hang.filter(({ turn }) => !isDropped(turn));
  }

  /** The first entry that has not waited too long. */
  next(now: number): RoomEntryTurn | undefined {
    this.hang = this.hang.filter(({ turn, since }) => now - since <= longestWaitMs(turn));
    return this.hang.shift()?.turn;
  }

  /** In a crowd the viewer who came longest ago is the likeliest to have left again. */
  private thinOut(): void {
    const crowd = this.hang.filter(({ turn }) => isForEveryone(turn));
    const oldest = crowd
      .filter(({ turn }) => !turn.thu)
      .sort((a, b) => a.since - b.since)
      .slice(0, Math.max(0, crowd.length - TOI_DA_THUONG));
    this.hang = this.hang.filter(waiting => !oldest.includes(waiting));
  }
}
