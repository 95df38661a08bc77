// Cleaning the rules, one by one and as a list.
import { chon, chuoi, maSach, soNguyen, taoMa, toNumber } from '../../common/clean.ts';
import { asFields, type Fields, isFields } from '../../common/fields.ts';
import {
  asksForLevel,
  CLIP_SECONDS,
  isOrdinary,
  PLAIN_EFFECT,
  TOP_RANKS,
  topRankOf,
} from '../../common/room-entry/rules.ts';
import { BAC_TIM_DOI, tenBac, tierRuleId } from '../../common/room-entry/tiers.ts';
import { idTran } from '../../common/tiktok-id.ts';
import type { RoomEntryRule, RoomEntryRuleType } from '../../types/room-entry.ts';

export const TOI_DA_LUAT = 40;
const TOI_DA_ID = 50;
export const LARGEST_CLIP_ID = 1e9;

const KIEU_TOP = ['tu-linh', 'rong-con'] as const;

/** "len-cap" is missing here: only its fixed id makes a tier rule. */
const FREE_TYPES = [
  'user',
  ...TOP_RANKS.map(rank => `top-${rank}` as const),
  'ho-ve',
  'super-fan',
  'cap',
  'tim-doi',
  'tat-ca',
] as const;

export const topRuleId = (rank: number): string => `dbtop${rank}`;

/** These ids decide a rule's type, whatever the rule says. */
const MA_DAC_BIET = new Map<string, RoomEntryRuleType>([
  ...TOP_RANKS.map(rank => [topRuleId(rank), `top-${rank}`] as const),
  ...BAC_TIM_DOI.map((_, tier) => [tierRuleId(tier), 'len-cap'] as const),
  ['dbhove', 'ho-ve'],
  ['dbsuperfan', 'super-fan'],
]);

const textOf = (value: unknown): string => (typeof value === 'object' ? '' : String(value ?? ''));

export const chuanId = (value: unknown): string => idTran(textOf(value));

const idOf = (rule: unknown): string => maSach(asFields(rule)['id']);

export const isNumeric = (value: unknown): boolean => Number.isFinite(toNumber(value));

/** For a field that may be left empty. */
const wholeOrNone = (value: unknown, min: number, max: number): number | null =>
  value !== null && value !== '' && isNumeric(value) ? soNguyen(value, min, max, min) : null;

/** Guardian and Super Fan were rules once; now they are switches. */
export const isTitleRule = (rule: unknown, title: 'ho-ve' | 'super-fan'): boolean =>
  asFields(rule)['loai'] === title || MA_DAC_BIET.get(idOf(rule)) === title;

export const isLegacyRule = (rule: unknown): boolean =>
  isTitleRule(rule, 'ho-ve') || isTitleRule(rule, 'super-fan');

function readUsers(value: unknown): string[] {
  const typed: unknown[] = Array.isArray(value) ? value : textOf(value).split(/[\s,;]+/);
  return [...new Set(typed.map(chuanId).filter(Boolean).slice(0, TOI_DA_ID))];
}

/** Whom a rule is for. What its type does not ask for stays, since a click brings the other type back. */
function readAudience(raw: Fields, loai: RoomEntryRuleType): Pick<RoomEntryRule, 'tu' | 'den' | 'users'> {
  if (!isOrdinary({ loai })) return { tu: null, den: null, users: [] };
  const tu = asksForLevel({ loai }) ? soNguyen(raw['tu'], 0, 100, 1) : wholeOrNone(raw['tu'], 0, 100);
  return { tu, den: wholeOrNone(raw['den'], tu ?? 0, 100), users: readUsers(raw['users']) };
}

function readEffect(raw: Fields, frames: readonly string[]) {
  const [firstFrame] = frames;
  return {
    hien: chon(raw['hien'], ['khung', 'video', 'ca-hai'] as const, 'khung'),
    khung: firstFrame === undefined ? chuoi(raw['khung'], 60) : chon(raw['khung'], frames, firstFrame),
    videoId: wholeOrNone(raw['videoId'], 1, LARGEST_CLIP_ID),
    videoTu: soNguyen(raw['videoTu'], 0, 3600, PLAIN_EFFECT.videoTu),
    videoY: soNguyen(raw['videoY'], 0, 100, PLAIN_EFFECT.videoY),
    videoAmLuong: soNguyen(raw['videoAmLuong'], 0, 100, PLAIN_EFFECT.videoAmLuong),
    videoDai: soNguyen(raw['videoDai'], CLIP_SECONDS.least, CLIP_SECONDS.most, PLAIN_EFFECT.videoDai),
    loiChao: chuoi(raw['loiChao'], 40),
  };
}

/** The banner always plays; a clip only adds to it. */
function asTierRule(rule: RoomEntryRule): RoomEntryRule {
  const tier = Number(rule.id.at(-1));
  return {
    ...rule,
    ten: tenBac(tier),
    tu: tier,
    hien: rule.hien === 'khung' ? 'khung' : 'ca-hai',
    loiChao: '',
  };
}

export function lamSachLuat(raw: unknown, frames: readonly string[]): RoomEntryRule | null {
  if (!isFields(raw)) return null;
  const id = idOf(raw) || taoMa('v');
  const loai = MA_DAC_BIET.get(id) ?? chon(raw['loai'], FREE_TYPES, 'cap');
  const rule: RoomEntryRule = {
    id,
    ten: chuoi(raw['ten'], 40),
    bat: raw['bat'] !== false,
    loai,
    ...readAudience(raw, loai),
    ...readEffect(raw, frames),
  };
  if (loai === 'len-cap') return asTierRule(rule);
  return topRankOf(rule) ? { ...rule, kieuTop: chon(raw['kieuTop'], KIEU_TOP, 'tu-linh') } : rule;
}

/** Tier rules can neither be deleted nor fall to the limit: those behind it or left out are appended. */
export function readRules(
  posted: readonly unknown[],
  previous: readonly RoomEntryRule[],
  frames: readonly string[],
): RoomEntryRule[] {
  const current = posted.filter(rule => !isLegacyRule(rule));
  const clean = (list: unknown[]) => list.flatMap(rule => lamSachLuat(rule, frames) ?? []);
  const rules = clean(current.slice(0, TOI_DA_LUAT));
  for (const rule of [...clean(current.slice(TOI_DA_LUAT)), ...previous])
    if (rule.loai === 'len-cap' && !rules.some(({ id }) => id === rule.id)) rules.push(rule);
  return rules;
}
