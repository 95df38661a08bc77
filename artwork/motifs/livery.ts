import {
  AMBER,
  BRONZE,
  DIAMOND,
  GOLD,
  JADE,
  type Material,
  PALE_GOLD,
  ROSE_GOLD,
  RUBY,
  SAPPHIRE,
  SILVER,
} from '../kit/index.ts';

/** The materials of one royal piece. */
export interface Livery {
  metal: Material;
  /** A lighter metal that sets rows of feathers and manes apart. */
  pale: Material;
  jewel: Material;
  /** A few small stones and the eyes. */
  accent: Material;
}

export const RANK_LIVERIES = {
  1: { metal: GOLD, pale: PALE_GOLD, jewel: RUBY, accent: JADE },
  2: { metal: SILVER, pale: DIAMOND, jewel: SAPPHIRE, accent: DIAMOND },
  3: { metal: BRONZE, pale: ROSE_GOLD, jewel: AMBER, accent: AMBER },
} as const satisfies Record<number, Livery>;

export const RANKS = [1, 2, 3] as const;
export type Rank = (typeof RANKS)[number];
