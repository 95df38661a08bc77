/** From left to right: the winner stands in the middle. */
export const PODIUM_ORDER = [2, 1, 3] as const;

export type PodiumRank = (typeof PODIUM_ORDER)[number];

const MEDALS = ['🥇', '🥈', '🥉'];

/** A medal for the podium, the number below it. */
export const rankMark = (rank: number): string => MEDALS[rank - 1] ?? String(rank);
