// Merit in the temple theme: the tier of an amount and the title of a rank.
import type { DonatePageConfig, MeritConfig, MeritTier } from '../../types/donations.ts';
import { catChu } from '../clean.ts';
import { asFields } from '../fields.ts';

export const CONG_DUC_MAC_DINH: MeritConfig = {
  muc: [
    { tu: 10_000, ten: 'Công đức +1' },
    { tu: 20_000, ten: 'Phước báu +10' },
    { tu: 50_000, ten: 'Tích đức dày dày' },
    { tu: 100_000, ten: 'Công đức vô lượng' },
    { tu: 200_000, ten: 'Đại thí chủ' },
    { tu: 500_000, ten: 'Bồ Tát ghi danh' },
    { tu: 1_000_000, ten: 'Đắc đạo tại chỗ' },
  ],
  danhHieu: ['Phật tổ', 'Trụ trì', 'Đại sư', 'Sư thầy', 'Sư huynh', 'Chú tiểu', 'Chú tiểu nhí'],
};

/** The title of every rank beyond the seventh. */
export const PLAIN_TITLE = 'Thí chủ';

const STEPS = 7;
const LONGEST_NAME = 40;

/** A title or tier name, trimmed and cut; empty for what is no text. */
export const meritName = (value: unknown): string =>
  typeof value === 'string' ? catChu(value.trim(), LONGEST_NAME) : '';

export const templeName = (text: unknown): string =>
  typeof text === 'string' ? meritName(text.replace(/\s+/g, ' ')) : '';

/** A temple without a name of its own bears the streamer's. */
export const defaultTempleName = (page: DonatePageConfig | null): string =>
  templeName(`Chùa ${page?.displayName ?? ''}`);

const sevenOf = (value: unknown): unknown[] | null =>
  Array.isArray(value) && value.length === STEPS ? value : null;

function titlesOf(value: unknown): string[] {
  const titles = sevenOf(value)?.map(meritName);
  return titles?.every(Boolean) ? titles : [...CONG_DUC_MAC_DINH.danhHieu];
}

function tiersOf(value: unknown): MeritTier[] {
  const tiers = sevenOf(value)
    ?.map(asFields)
    .map(({ tu, ten }) => ({ tu: tu as number, ten: meritName(ten) }));
  const isSound = tiers?.every(
    ({ tu, ten }, index) => Number.isSafeInteger(tu) && ten && (index === 0 || tu > tiers[index - 1]!.tu),
  );
  return tiers && isSound ? tiers : structuredClone(CONG_DUC_MAC_DINH.muc);
}

/** Tiers and titles each stand or fall as a whole. */
export function congDucCua(value: unknown): MeritConfig {
  const { muc, danhHieu } = asFields(value);
  return { muc: tiersOf(muc), danhHieu: titlesOf(danhHieu) };
}

export const mucCua = ({ muc }: MeritConfig, amount: number): number =>
  Math.max(0, muc.filter(({ tu }) => tu <= amount).length - 1);

export function danhHieuCua({ danhHieu }: MeritConfig, rank: unknown): string | null {
  if (typeof rank !== 'number' || !Number.isInteger(rank) || rank < 1) return null;
  return danhHieu[rank - 1] ?? PLAIN_TITLE;
}
