/*
 * Chooses the recordings for an effect by its kind and, for some kinds, by tier, stage or rank.
 * Each cue pairs a recording's name with its start in seconds, counted from the beginning of the
 * whole sound.
 */
import type { TempleEffect } from '../../../types/temple.ts';
import type { Cue, CueName } from '../../shared/lib/media/temple-cues.ts';
import { titledRankOf } from '../page/figures.ts';

/**
 * `knocks(0, 0.3)` gives two `mo` cues, at 0 and at 0.3.
 */
const knocks = (...starts: number[]): Cue[] => starts.map(start => ['mo', start]);

const FESTIVAL: Cue[] = [...knocks(0, 0.3), ['dai-hong-chung', 0.7], ['dai-hong-chung', 3]];
const BRONZE_BELL: Cue[] = [...knocks(0), ['chuong-dong', 0.3]];

function bellOfRank(rank: number): CueName {
  if (rank === 1) return 'dai-hong-chung';
  return rank <= 3 ? 'chuong-dong' : 'chuong-nho';
}

/** The knocks and bells of a big effect. */
export function cuesOf(effect: TempleEffect): Cue[] {
  switch (effect.loai) {
    case 'nang-cap':
      return FESTIVAL;
    case 'nghi-le':
      return effect.bac >= 3 ? [...knocks(0), ['dai-hong-chung', 0.4]] : BRONZE_BELL;
    case 'cong-trinh':
      return effect.chiSo >= 6 ? FESTIVAL : [...knocks(0, 0.3), ['chuong-dong', 0.6]];
    case 'xong-hua':
      return BRONZE_BELL;
    case 'xin-xam':
      return [...knocks(0, 0.25, 0.5), ['chuong-nho', 1.3]];
    default:
      // An effect without `hang` passes false on to `titledRankOf`. Rank 2 rings `chuong-dong` at
      // 0.35, rank 4 `chuong-nho`.
      return [...knocks(0), [bellOfRank(titledRankOf('hang' in effect && effect.hang)), 0.35]];
  }
}
