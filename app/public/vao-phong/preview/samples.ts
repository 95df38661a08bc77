// What the preview shows of a rule while nothing plays.
import {
  isOrdinary,
  LOI_CHAO_GOC,
  SAMPLE_SCORE,
  showsClip,
  showsFrame,
  topRankOf,
} from '../../../common/room-entry/rules.ts';
import { levelBefore, tierOfNewLevel } from '../../../common/room-entry/tiers.ts';
import type { PoolClip, RoomEntryConfig, RoomEntryRule } from '../../../types/room-entry.ts';
import type { LevelUpBannerTurn, LevelUpSample } from '../../../types/room-entry-preview.ts';
import { fileAddress } from '../../shared/lib/media/library-files.ts';
import { type Greeting, sampleViewer } from '../frames/choice.ts';
import type { ClipStill } from '../stage/clip-band.ts';

const SAMPLE_LEVEL = 25;

/**
 * The rule with openId wins even when it isn't enabled; then come the first enabled ordinary one,
 * the first enabled and the first of all. The result is undefined only for an empty list.
 */
export function sampleRule(rules: RoomEntryRule[], openId: string | null): RoomEntryRule | undefined {
  const enabled = rules.filter(rule => rule.bat);
  return rules.find(rule => rule.id === openId) ?? enabled.find(isOrdinary) ?? enabled[0] ?? rules[0];
}

export function sampleGreeting(rule: RoomEntryRule, config: RoomEntryConfig): Greeting {
  const rank = topRankOf(rule);
  // A level of 0 or none falls back to 25, as does a rule of another kind.
  const level = (rule.loai === 'tim-doi' && rule.tu) || SAMPLE_LEVEL;
  const period = config.kyTop === 'thang' ? 'tháng này' : 'tuần này';
  // A top rank overrules hienHoVe and hienSuperFan when they are off, and a khungTop of 0 makes
  // drawEntry take the name frame.
  return {
    ...sampleViewer(
      config.hienTimDoi ? level : 0,
      rank > 0 || config.hienHoVe,
      rank > 0 || config.hienSuperFan,
    ),
    loiChao: rule.loiChao || LOI_CHAO_GOC,
    xu: isOrdinary(rule) ? null : { so: SAMPLE_SCORE, ky: period },
    khung: showsFrame(rule) ? rule.khung : null,
    khungTop: showsFrame(rule) ? rank : 0,
    kieuTop: rule.kieuTop ?? null,
  };
}

/**
 * Null when the rule shows no clip or its video isn't in the pool.
 */
export function sampleClip(rule: RoomEntryRule, pool: PoolClip[]): ClipStill | null {
  const clip = showsClip(rule) && pool.find(({ id }) => id === rule.videoId);
  return clip ? { url: fileAddress(clip.filename), tu: rule.videoTu, y: rule.videoY } : null;
}

export const benchBanner = (bench: LevelUpSample | null): LevelUpBannerTurn => ({
  ten: 'Tên người xem',
  capCu: 19,
  capMoi: 20,
  ...bench,
});

/** The bench's levels count only where they lead into this tier. */
export function tierBanner(tier: number, bench: LevelUpSample | null): LevelUpBannerTurn {
  // A bench of 19 to 20 is used if tierOfNewLevel(20) is this tier; otherwise the old level comes
  // from levelBefore. The new level is one above the old in either case.
  const capCu = bench && tierOfNewLevel(bench.capMoi) === tier ? bench.capCu : levelBefore(tier);
  return { ...benchBanner(bench), capCu, capMoi: capCu + 1, giaNhap: tier === 0 };
}
