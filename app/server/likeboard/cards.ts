// A card is an honour only while it is rare: the more there were of late, the longer the next one waits.
import type { LikeCard, LikeTally } from '../../types/likeboard.ts';

const CARD_WARMUP_MS = 45_000;
const CARD_MIN_GAP_MS = 45_000;
const CARD_GAP_STEP_MS = 30_000;
const CARD_VIEWER_GAP_MS = 120_000;
const CARD_BUDGET_WINDOW_MS = 10 * 60_000;
const CARD_BUDGET = 5;

export interface LikeViewer extends LikeTally {
  /** Likes of the running streak, and how many thresholds of it were honoured. */
  burst: number;
  burstLevel: number;
  lastTapAt: number;
  /** Minus infinity: never. */
  celebratedAt: number;
}

export class CardPacing {
  cardsTotal = 0;
  private recent: number[] = [];
  private readonly startedAt: number;

  constructor(startedAt: number) {
    this.startedAt = startedAt;
  }

  /** A card that is held back is not marked as given: it comes with a later batch, while the streak lives. */
  considerCard(viewer: LikeViewer, threshold: number, now: number): LikeCard | null {
    const { id, name, avatar, likes, burst } = viewer;
    const multiplier = Math.floor(burst / threshold);
    const isEarned = multiplier > viewer.burstLevel && now - viewer.celebratedAt >= CARD_VIEWER_GAP_MS;
    if (!isEarned || !this.allowsCard(now)) return null;
    viewer.burstLevel = multiplier;
    viewer.celebratedAt = now;
    this.recent.push(now);
    this.cardsTotal++;
    return { id, name, avatar, likes, threshold, burst, multiplier };
  }

  private allowsCard(now: number): boolean {
    this.recent = this.recent.filter(at => now - at <= CARD_BUDGET_WINDOW_MS);
    const gapMs = CARD_MIN_GAP_MS + CARD_GAP_STEP_MS * this.recent.length;
    return (
      now - this.startedAt >= CARD_WARMUP_MS &&
      now - (this.recent.at(-1) ?? Number.NEGATIVE_INFINITY) >= gapMs &&
      this.recent.length < CARD_BUDGET
    );
  }
}
