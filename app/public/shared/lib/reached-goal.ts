export interface LikeCount {
  totalLikes: number;
  goal: number;
}

/**
 * The like goal that the room has just reached. One that the streamer raised by hand was not reached, nor was
 * one that the first total of a show already under way has long passed.
 */
export const reachedGoal = (before: LikeCount, { totalLikes, goal }: LikeCount): number | null =>
  before.totalLikes > 0 && goal > before.goal && totalLikes >= before.goal ? before.goal : null;
