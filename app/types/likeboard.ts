// The like leaderboard: who taps most, the room's goal, and the card for a long streak.

export type LikeBoardTheme = 'tim' | 'hong' | 'hoangkim' | 'rongvang' | 'halloween';

/** Taken from the room's pace, or set by hand. */
export type LikeBoardMode = 'auto' | 'manual';

export interface LikeBoardConfig {
  goalMode: LikeBoardMode;
  /** A manual goal is the next multiple of this. */
  goalManual: number;
  burstMode: LikeBoardMode;
  /** The streak that earns a card in manual mode. */
  burstManual: number;
  theme: LikeBoardTheme;
}

export interface LikeTally {
  id: string;
  name: string;
  avatar: string | null;
  likes: number;
}

export interface RankedViewer extends LikeTally {
  /** From 1. */
  rank: number;
}

export interface LikeBoardState {
  top: RankedViewer[];
  /** Whether this LIVE has had a Top: one that was emptied in mid-show tells of nobody. */
  hadRanking: boolean;
  totalLikes: number;
  goal: number;
  /** 0 to 1, from where this goal's bar began. */
  progress: number;
  likesPerMinute: number;
  /** The streak that earns a card now. */
  cardBurst: number;
  cardsTotal: number;
  config: LikeBoardConfig;
}

export interface LikeCard extends LikeTally {
  threshold: number;
  /** Likes of the running streak. */
  burst: number;
  /** Whole thresholds in that streak. */
  multiplier: number;
}

export interface LikeBoardMessages {
  likeboard: LikeBoardState;
  'likeboard-card': LikeCard;
}
