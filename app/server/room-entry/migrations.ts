// What brings a stored configuration of any age to today's form. Each step gives the patch that is still owed, if any.
import { asFields, type Fields } from '../../common/fields.ts';
import { DEFAULT_FRAME, PLAIN_EFFECT, TOP_RANKS, topRankOf } from '../../common/room-entry/rules.ts';
import { BAC_TIM_DOI, tierRuleId } from '../../common/room-entry/tiers.ts';
import type { RoomEntryConfig, RoomEntryPatch, RoomEntryRule } from '../../types/room-entry.ts';
import type { LibraryVideo } from '../../types/rows.ts';
import { isLegacyRule, isTitleRule, TOI_DA_LUAT, topRuleId } from './rule.ts';

export type VideoLookup = (id: number) => LibraryVideo | null;

/** Turns the rules for guardians and Super Fans into the switches that took their place. */
export function gopBangPhu(stored: Fields): Fields {
  if (stored['bangPhuV3']) return stored;
  const rules: unknown[] = Array.isArray(stored['quyTac']) ? stored['quyTac'] : [];
  const wasOn = (title: 'ho-ve' | 'super-fan') =>
    asFields(rules.find(rule => isTitleRule(rule, title)))['bat'] !== false;
  return {
    ...stored,
    hienHoVe: stored['hienHoVe'] !== false && wasOn('ho-ve'),
    hienSuperFan: stored['hienSuperFan'] !== false && wasOn('super-fan'),
    quyTac: rules.filter(rule => !isLegacyRule(rule)),
    bangPhuV3: true,
  };
}

/** Once only, so that a Top rule that was deleted stays away. */
export function chenLuatDacBiet({ daCoLuatDacBiet, quyTac }: RoomEntryConfig): RoomEntryPatch | null {
  if (daCoLuatDacBiet) return null;
  const missing = TOP_RANKS.filter(rank => !quyTac.some(rule => topRankOf(rule) === rank));
  const added = missing.map(rank => ({ id: topRuleId(rank), ten: `Top ${rank}`, ...PLAIN_EFFECT }));
  return { quyTac: [...added, ...quyTac].slice(0, TOI_DA_LUAT), daCoLuatDacBiet: true };
}

const isStockTopClip = ({ display_name, original_name }: LibraryVideo): boolean =>
  /^\s*top\s*[1-4]\b/i.test(display_name || original_name) ||
  /^\s*top-[1-4]-.*alpha\.webm$/i.test(original_name);

/** The Top frames were library clips before they were built in; a rule that kept its clip would play both. */
export function chuyenTiktokV2(config: RoomEntryConfig, layVideo: VideoLookup): RoomEntryPatch | null {
  if (config.tiktokV2) return null;
  const withoutStockClip = (rule: RoomEntryRule) => {
    const clip = topRankOf(rule) && rule.videoId !== null && layVideo(rule.videoId);
    return clip && isStockTopClip(clip) ? { ...rule, videoId: null, hien: 'khung' } : rule;
  };
  return { quyTac: config.quyTac.map(withoutStockClip), tiktokV2: true };
}

export function chenLuatLenCap(
  { quyTac }: RoomEntryConfig,
  frames: readonly string[],
): RoomEntryPatch | null {
  const missing = BAC_TIM_DOI.map((_, tier) => tierRuleId(tier)).filter(
    id => !quyTac.some(rule => rule.id === id),
  );
  if (missing.length === 0) return null;
  const added = missing.map(id => ({ id, ...PLAIN_EFFECT, khung: frames[0] ?? DEFAULT_FRAME }));
  return { quyTac: [...quyTac, ...added], daCoLenCap: true };
}
