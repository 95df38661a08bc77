// The numbers and short texts that several boxes and scenes show.
import { amountOf, soNguyen } from '../../../common/clean.ts';
import { clamp } from '../../../common/numbers.ts';
import { daysToTet } from '../../../common/temple/season.ts';
import { DU_AN, LAST_STAGE } from '../../../common/temple/tables.ts';
import type { TempleConstructionView, TempleEffect, TempleWebState } from '../../../types/temple.ts';
import { formatNumber } from '../../shared/lib/vietnamese.ts';

export const NAMELESS = 'ẩn danh';

/** Rituals by tier; the first two are the small ones. */
export const LE = [
  { picture: 'moc-2', verb: 'thắp nhang', label: '' },
  { picture: 'moc-1', verb: 'dâng hoa sen', label: '' },
  { picture: 'moc-4', verb: 'được khắc tên lên bia công đức', label: 'KHẮC BIA CÔNG ĐỨC' },
  { picture: 'moc-6', verb: 'mở đại lễ cúng dường', label: 'ĐẠI LỄ CÚNG DƯỜNG' },
];

/** Karma strikes by tier. */
export const NGHIEP = [
  { picture: 'meo-nghiep', verb: 'cào ngói', icon: '😼', attacker: 'cat', impactMs: 500 },
  { picture: 'meo-nghiep', verb: 'thổi gió lốc', icon: '🌪️', attacker: 'cat', impactMs: 500 },
  { picture: 'may-set', verb: 'gọi sét đánh', icon: '⚡', attacker: 'storm', impactMs: 700 },
  { picture: 'thien-thach', verb: 'triệu thiên thạch', icon: '☄️', attacker: 'meteor', impactMs: 950 },
];

/** The pictures of the ranks 1 to 3 among those who strike the wooden fish. */
export const MEDALS = ['mo-vang', 'mo-bac', 'mo-dong'];

/**
 * Rounds down, so 1999.9 counts as 1999 and no total looks higher than it is.
 */
export const soVN = (value: unknown): string => formatNumber(Math.floor(amountOf(value)));

/**
 * The tier indexes `LE` and `NGHIEP`, which have four entries each; widening the range here means
 * extending both.
 */
export const bacCua = ({ bac }: { bac: number }): number => soNguyen(bac, 0, 3, 0);

export const isGrand = ({ bac }: TempleEffect<'nghi-le'>): boolean => bac >= 2;

export const stageOf = (chiSo: unknown): number => soNguyen(chiSo, 0, LAST_STAGE, 0);

/**
 * The `||` sends a missing rank and rank 0 alike to 7, the last one.
 */
export const titledRankOf = (hang: unknown): number => soNguyen(hang || 7, 1, 7, 7);

/**
 * Without a gift name the value in coins stands in. Three of a gift read as "3 × name", a single
 * one as the name alone.
 */
export function monQua({ qua, so, xu }: TempleEffect<'nghi-le'>): string {
  if (!qua) return `${soVN(xu)} xu`;
  return so > 1 ? `${soVN(so)} × ${qua}` : qua;
}

/**
 * 150 on the way from 100 to 300 is 50 / 200, or 25 percent. The divisor is at least 1, so equal
 * bounds do not divide by zero.
 */
const percentBetween = (value: number, from: number, to: number): number =>
  clamp(((value - from) / Math.max(1, to - from)) * 100, 0, 100);

/** How far the construction is on the way to its next stage. */
export const ptCt = ({ xu, tu, tiep }: TempleConstructionView): number =>
  tiep ? percentBetween(xu, tu, tiep.xu) : 100;

/**
 * The next level comes from the season data if given, else from the level table; with neither, the
 * temple is at the top and shows 100 percent. A positive `phanTram` is used as it is, capped at
 * 100. Otherwise the share is computed: 500 between levels at 200 and 1000 gives 300 / 800, or
 * 37.5.
 */
export function seasonProgress({ duAn, cauHinh, mua }: TempleWebState, now: number) {
  const levels = cauHinh?.duAn ?? DU_AN;
  const next = duAn.tiep ?? levels[duAn.chiSo + 1] ?? null;
  const toward = (goal: number) =>
    duAn.phanTram > 0
      ? Math.min(100, duAn.phanTram)
      : percentBetween(duAn.kc, levels[duAn.chiSo]?.kc ?? 0, goal);
  return {
    next,
    percent: next ? toward(next.kc) : 100,
    daysLeft: daysToTet(mua.den, now),
  };
}

/**
 * A missing name gives "?", one of blanks only gives "♥". Spreading splits by code point, so an
 * emoji made of a surrogate pair is not cut in half.
 */
export const viewerInitial = (name: string | null | undefined): string =>
  name ? ([...name.trim()][0] ?? '♥') : '?';

/**
 * The word must end in a blank or the end of the name, so a name that merely starts with the
 * letters "Am" keeps them.
 */
const KIND_OF_TEMPLE = /^(chùa|am|tự viện|thiền viện|thiền thất)(\s+|$)/iu;

/**
 * "Chùa Sen Hồng" gives "S"; a bare "Chùa" leaves nothing and falls back to "C". NFC joins
 * separately coded accents first, or the pattern would miss them.
 */
export const templeInitial = (name: string): string =>
  [...name.normalize('NFC').trim().replace(KIND_OF_TEMPLE, '')][0]?.toUpperCase() ?? 'C';
