// The made-up donation of "Thử trên OBS". It never meets the cloud's book or the history.
import { randomUUID } from 'node:crypto';
import type { Clock } from '../../common/clock.ts';
import { danhHieuCua } from '../../common/donations/merit.ts';
import { isFrameOver } from '../../common/donations/play-time.ts';
import { SAMPLE_QUIZ } from '../../common/donations/sample-quiz.ts';
import type { DonationItem, MeritConfig } from '../../types/donations.ts';
import { STANDARD_VOICE } from './events.ts';

const THU_MS = 40_000;
const THU_KHUNG_MS = 10_500;

const THU_MAU: Pick<DonationItem, 'type' | 'options' | 'result'>[] = [
  { type: 'thanks', options: {} },
  { type: 'quiz', ...SAMPLE_QUIZ },
  { type: 'voice', options: {} },
];

export class TestItem {
  private item: DonationItem | null = null;
  private cancelTimer = () => {};
  private rotation = 0;
  private templeTests = 0;
  private readonly clock: Clock;
  private readonly onGone: () => void;

  constructor(clock: Clock, onGone: () => void) {
    this.clock = clock;
    this.onGone = onGone;
  }

  get living(): DonationItem | null {
    return this.item && this.clock.steady() - this.item.startedAt < THU_MS ? this.item : null;
  }

  /** An unknown type takes the samples in turn. With `merit`, each test shows the next tier and title. */
  fire(type: string, merit: MeritConfig | null): DonationItem {
    this.drop();
    this.item = {
      id: `thu-${randomUUID()}`,
      donorName: 'Người xem thử',
      message: 'Chúc idol live thật vui nha!',
      ...(THU_MAU.find(sample => sample.type === type) ?? THU_MAU[++this.rotation % THU_MAU.length]!),
      ...(merit ? this.nextTier(merit) : { amount: 50_000, muc: null, chucVu: null }),
      tts: true,
      voice: STANDARD_VOICE,
      startedAt: this.clock.steady(),
      durationMs: THU_KHUNG_MS,
      paused: false,
    };
    this.cancelTimer = this.clock.after(THU_MS, () => this.end());
    return this.item;
  }

  /** A page's report that the item was shown; true when that ended it. */
  reportEnd(id: unknown): boolean {
    const item = this.living;
    if (!item || item.id !== id || !isFrameOver(item, this.clock.steady())) return false;
    this.end();
    return true;
  }

  drop(): void {
    this.cancelTimer();
    this.item = null;
  }

  private end(): void {
    this.drop();
    this.onGone();
  }

  private nextTier(merit: MeritConfig): Pick<DonationItem, 'amount' | 'muc' | 'chucVu'> {
    const muc = this.templeTests++ % merit.muc.length;
    return { amount: merit.muc[muc]!.tu, muc, chucVu: danhHieuCua(merit, muc + 1) };
  }
}
