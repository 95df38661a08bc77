// Rules that would show the same thing in the same place compete: one of each tie group is drawn.
import { askOnce, oncePer } from '../../common/once-per.ts';
import { parseRange } from '../../common/range.ts';
import type { EnabledRule } from '../../types/rows.ts';
import { chuanTen, timQuaTheoTen } from '../gifts/gift-lookup.ts';
import { kenhPhat } from './channel-choice.ts';

export type TieGroup = [EnabledRule, ...EnabledRule[]];

/** Finite, so that two open ranges compare as equal. */
const NO_MAXIMUM = Number.MAX_SAFE_INTEGER;

const isGiftRule = (rule: EnabledRule): boolean =>
  rule.event_type === 'gift' || rule.event_type === 'gift_range';

/** The value range of a "gift_range" rule, read once for each row. */
export const khoangCuaLuat = oncePer((rule: EnabledRule) => parseRange(rule.event_value));

/** Where a rule acts. Rules of different layers never compete. */
function lopCuaLuat(rule: EnabledRule, channelOf: typeof kenhPhat): string {
  if (rule.hanh_dong === 'am_thanh') return 'am';
  if (rule.hanh_dong === 'obs_canh') return 'obs';
  return `v${channelOf(rule.channel_id)}`;
}

const tieKeyOf = (rule: EnabledRule, channelOf: typeof kenhPhat): string =>
  `${lopCuaLuat(rule, channelOf)}|${rule.event_type}|${chuanTen(rule.event_value)}`;

function groupsBy(rules: readonly EnabledRule[], key: (rule: EnabledRule) => string): TieGroup[] {
  if (rules.length < 2) return rules.map(rule => [rule]); // the usual case, and the key asks the database
  return [...(Map.groupBy(rules, key).values() as Iterable<TieGroup>)];
}

/** The least that a gift must be worth to reach this rule. */
function mocCuaLuatQua(rule: EnabledRule): number {
  if (rule.event_type === 'gift_range') return khoangCuaLuat(rule)?.min ?? 0;
  const name = rule.event_value?.trim();
  return name ? (timQuaTheoTen(name)?.diamond_count ?? 1) : 0;
}

/** A named gift is narrower than a range, and a range than any gift. */
function doHepCuaLuatQua(rule: EnabledRule): number {
  if (rule.event_type === 'gift_range') return 1;
  return rule.event_value?.trim() ? 2 : 0;
}

function tranCuaLuatQua(rule: EnabledRule): number {
  const max = rule.event_type === 'gift_range' ? khoangCuaLuat(rule)?.max : undefined;
  return max !== undefined && Number.isFinite(max) ? max : NO_MAXIMUM;
}

type TierScore = [number, number, number];

const tierScore = (rule: EnabledRule): TierScore => [
  mocCuaLuatQua(rule),
  doHepCuaLuatQua(rule),
  -tranCuaLuatQua(rule),
];

const compareScores = (a: TierScore, b: TierScore): number => a[0] - b[0] || a[1] - b[1] || a[2] - b[2];

/** The rules of the best tier, in list order. */
function locMocCaoNhat(rules: TieGroup): TieGroup {
  if (rules.length === 1) return rules;
  const scored = rules.map(rule => ({ rule, score: tierScore(rule) }));
  const best = scored.reduce((top, one) => (compareScores(one.score, top.score) > 0 ? one : top));
  return scored.filter(one => compareScores(one.score, best.score) === 0).map(one => one.rule) as TieGroup;
}

/** Every tie group of the eligible rules: gift rules compete by layer and tier, all others by equal condition. */
export function nhomLuatKhop(rules: readonly EnabledRule[]): TieGroup[] {
  const channelOf = askOnce(kenhPhat);
  const giftRules = rules.filter(isGiftRule);
  const others = rules.filter(rule => !isGiftRule(rule));
  const tied = groupsBy(others, rule => tieKeyOf(rule, channelOf));
  const layers = groupsBy(giftRules, rule => lopCuaLuat(rule, channelOf));
  return [...tied, ...layers.map(locMocCaoNhat)];
}

/** Each member is equally likely on every draw; nothing is remembered. */
export const pickFrom = (group: TieGroup, random: () => number = Math.random): EnabledRule =>
  group[Math.floor(random() * group.length)] ?? group[0];
