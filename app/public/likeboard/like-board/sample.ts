import type { LikeBoardState } from '../../../types/likeboard.ts';

/** What the board draws of a state. */
export type Standings = Pick<LikeBoardState, 'top' | 'totalLikes' | 'goal' | 'progress'>;

export const NO_STANDINGS: Standings = { top: [], totalLikes: 0, goal: 100, progress: 0 };

const VIEWERS = [
  ['Minh Anh', 2560],
  ['Bảo Ngọc', 1504],
  ['Gia Huy', 1170],
  ['Thu Trang', 842],
  ['Hoàng Nam', 615],
  ['Khánh Linh', 390],
] as const;

/** Stands in while there is no ranking, so that the board can be placed before the show. */
export const SAMPLE: Standings = {
  top: VIEWERS.map(([name, likes], index) => ({
    id: `mau-${index}`,
    name,
    avatar: null,
    likes,
    rank: index + 1,
  })),
  totalLikes: 7081,
  goal: 10_000,
  progress: 0.71,
};
