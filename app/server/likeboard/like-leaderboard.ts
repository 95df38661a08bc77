// The room's likes as a ranking, a goal and cards for long streaks. It is decided here, so that every page
// shows the same at the same moment; nothing of a session is stored.

import { EventEmitter } from 'node:events';
import { amountOf } from '../../common/clean.ts';
import { type Clock, systemClock } from '../../common/clock.ts';
import type { LikeBoardConfig, LikeBoardState, LikeCard } from '../../types/likeboard.ts';
import type { LiveEvent, LiveStart } from '../../types/live.ts';
import type { LiveSession } from '../live/live-session.ts';
import { CardPacing, type LikeViewer } from './cards.ts';
import { cleanConfig, DEFAULT_CONFIG } from './config.ts';
import { firstGoal, followPace, nextRung, progressOf } from './goal.ts';
import { Pace, projectStreak } from './pace.ts';

/** A room total below this share of the shown one belongs to another LIVE. */
const NEW_BROADCAST_RATIO = 0.5;
/** After this long without a like a viewer leaves the board, and a room ends its session. */
const VIEWER_TTL_MS = 20 * 60_000;
const BURST_GAP_MS = 8000;
const BROADCAST_THROTTLE_MS = 700;

const newSession = (now: number) => ({
  /** In the order of their first likes. */
  viewers: new Map<string, LikeViewer>(),
  totalLikes: 0,
  /** Infinity: there was none yet. */
  lastLikeAt: Number.POSITIVE_INFINITY,
  /** No viewer's last tap is older, so most likes need not look for viewers who have left. */
  oldestTapAt: now,
  lastBroadcast: Number.NEGATIVE_INFINITY,
  goal: firstGoal(now),
  pace: new Pace(now),
  cards: new CardPacing(now),
});

const NEW_VIEWER = {
  name: 'Ai đó',
  avatar: null,
  likes: 0,
  burst: 0,
  burstLevel: 0,
  lastTapAt: Number.NEGATIVE_INFINITY,
  celebratedAt: Number.NEGATIVE_INFINITY,
};

export class LikeLeaderboard extends EventEmitter<{ update: [LikeBoardState]; card: [LikeCard] }> {
  private config: LikeBoardConfig = DEFAULT_CONFIG;
  private session: ReturnType<typeof newSession>;
  private cancelBroadcast: (() => void) | null = null;
  private readonly live: LiveSession;
  private readonly clock: Clock;

  constructor({ live, clock = systemClock }: { live: LiveSession; clock?: Clock }) {
    super();
    this.live = live;
    this.clock = clock;
    this.session = newSession(clock.steady());
  }

  getState(limit = 20): LikeBoardState {
    const now = this.clock.steady();
    const { viewers, totalLikes, goal, pace, cards } = this.session;
    const ranked = [...viewers.values()].sort((a, b) => b.likes - a.likes).slice(0, limit);
    return {
      top: ranked.map(({ id, name, avatar, likes }, index) => ({ id, name, avatar, likes, rank: index + 1 })),
      hadRanking: this.live.hasLikes,
      totalLikes,
      goal: goal.likes,
      progress: progressOf(goal, totalLikes),
      likesPerMinute: Math.round(pace.likesPerSecond(now) * 60),
      cardBurst: this.burstThreshold(now),
      cardsTotal: cards.cardsTotal,
      config: { ...this.config },
    };
  }

  setConfig(patch: unknown): LikeBoardConfig {
    this.config = cleanConfig(patch, this.config);
    this.updateGoal(this.clock.steady());
    this.broadcast();
    return { ...this.config };
  }

  handleLike(event: LiveEvent): void {
    const batch = amountOf(event.meta?.likeCount);
    if (batch === 0) return;
    const now = this.clock.steady();
    if (this.isSilent(now)) this.session = newSession(now);
    this.pruneViewers(now);
    const viewer = this.tally(event, batch, now);

    const roomTotal = amountOf(event.value);
    if (roomTotal > 0 && roomTotal < this.session.totalLikes * NEW_BROADCAST_RATIO) {
      this.session = newSession(now);
      Object.assign(viewer, { likes: batch, burst: batch, burstLevel: 0 });
    }
    const { session } = this;
    session.viewers.set(viewer.id, viewer);
    session.lastLikeAt = now;
    // The shown total never goes down: messages come late, and large rooms report two series at once.
    session.totalLikes = roomTotal > 0 ? Math.max(session.totalLikes, roomTotal) : session.totalLikes + batch;
    session.pace.add(batch, now);

    this.updateGoal(now);
    const card = session.cards.considerCard(viewer, this.burstThreshold(now), now);
    if (card) this.emit('card', card);
    this.scheduleBroadcast(now);
  }

  /** The minute clock: the board empties by itself, not only with the next like. */
  sweep(now = this.clock.steady()): void {
    if (this.isSilent(now)) this.reset();
    else if (this.pruneViewers(now) > 0) this.broadcast();
  }

  /** Comes with every connect: only another streamer's room begins with an empty board. */
  enterRoom({ isOther }: LiveStart): void {
    if (isOther) this.reset();
    else this.broadcast(); // a new LIVE has had no ranking yet
  }

  reset(): void {
    const now = this.clock.steady();
    this.session = newSession(now);
    this.updateGoal(now);
    this.broadcast();
  }

  private tally({ user, meta }: LiveEvent, batch: number, now: number): LikeViewer {
    const id = String(meta.userId || user || '?');
    const viewer = this.session.viewers.get(id) ?? { id, ...NEW_VIEWER };
    if (now - viewer.lastTapAt > BURST_GAP_MS) Object.assign(viewer, { burst: 0, burstLevel: 0 });
    viewer.burst += batch;
    viewer.likes += batch;
    viewer.lastTapAt = now;
    viewer.name = user || viewer.name;
    viewer.avatar = meta.avatar || viewer.avatar;
    return viewer;
  }

  private isSilent(now: number): boolean {
    return now - this.session.lastLikeAt > VIEWER_TTL_MS;
  }

  /** How many left. */
  private pruneViewers(now: number): number {
    const { session } = this;
    const { viewers } = session;
    if (now - session.oldestTapAt <= VIEWER_TTL_MS) return 0;
    const before = viewers.size;
    session.oldestTapAt = now;
    for (const { id, lastTapAt } of viewers.values()) {
      if (now - lastTapAt > VIEWER_TTL_MS) viewers.delete(id);
      else session.oldestTapAt = Math.min(session.oldestTapAt, lastTapAt);
    }
    return before - viewers.size;
  }

  private updateGoal(now: number): void {
    const { goal, totalLikes, pace } = this.session;
    this.session.goal =
      this.config.goalMode === 'manual'
        ? nextRung(totalLikes, this.config.goalManual, now)
        : followPace(goal, totalLikes, pace.likesPerSecond(now), now);
  }

  private burstThreshold(now: number): number {
    const { burstMode, burstManual } = this.config;
    return burstMode === 'manual' ? burstManual : projectStreak(this.session.pace.likesPerSecond(now));
  }

  private scheduleBroadcast(now: number): void {
    const waitMs = BROADCAST_THROTTLE_MS - (now - this.session.lastBroadcast);
    if (waitMs <= 0) this.broadcast();
    else this.cancelBroadcast ??= this.clock.after(waitMs, () => this.broadcast());
  }

  /** The state is whole, so an update that was still waiting has nothing left to tell. */
  private broadcast(): void {
    this.cancelBroadcast?.();
    this.cancelBroadcast = null;
    this.session.lastBroadcast = this.clock.steady();
    this.emit('update', this.getState());
  }
}
