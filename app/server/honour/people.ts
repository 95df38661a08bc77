// Who stands on a card.
import type { HonourCard, HonourCardPerson, HonourPeriod } from '../../types/honour.ts';
import type { SoXu } from '../gifts/coin-ledger.ts';
import type { SessionTally } from './tally.ts';
import { handleOf } from './values.ts';

export type Ledger = Pick<SoXu, 'top' | 'tong' | 'timTheoId'>;

export interface CoinSources {
  tally: SessionTally;
  /** Without it, week and month follow the session. */
  soXu: Ledger | undefined;
}

/** A ledger that fails costs one card its figures, and never the whole state. */
function askLedger<Answer>(ask: () => Answer, fallback: Answer): Answer {
  try {
    return ask();
  } catch (error) {
    console.error('[vinh-danh]', error);
    return fallback;
  }
}

function topCua(period: HonourPeriod, count: number, { tally, soXu }: CoinSources) {
  if (period === 'phien' || !soXu) return tally.topPhien(count);
  return askLedger(() => soXu.top(period, count), []).map(({ ten, id, avatar, xu }) => ({
    ten: ten || id || '',
    id: handleOf(id),
    avatar,
    xu,
  }));
}

/** The ledger files a viewer by user id when the gift told one, else by @ID; the larger total covers both. */
function xuCua(id: string, period: HonourPeriod, { tally, soXu }: CoinSources): number {
  if (period === 'phien' || !soXu) return tally.coinsOf(id);
  const userId = tally.seen(id)?.userId;
  return askLedger(
    () => Math.max(soXu.tong({ userId, id }, period), userId ? soXu.tong({ id }, period) : 0),
    0,
  );
}

function personAtRank({ nguon, hang, tenHien }: HonourCard, sources: CoinSources): HonourCardPerson | null {
  const row = topCua(nguon, hang, sources)[hang - 1];
  return row ? { ten: tenHien || row.ten, id: row.id, avatar: row.avatar, xu: row.xu, hang } : null;
}

function namedPerson(
  { tiktokId: id, nguon, tenHien }: HonourCard,
  sources: CoinSources,
): HonourCardPerson | null {
  if (!id) return null;
  const seen = sources.tally.seen(id);
  const booked = seen?.avatar ? null : askLedger(() => sources.soXu?.timTheoId(id), null);
  return {
    ten: tenHien || seen?.ten || booked?.ten || `@${id}`,
    id,
    avatar: seen?.avatar ?? booked?.avatar ?? null,
    xu: xuCua(id, nguon, sources),
    hang: null,
  };
}

export const nguoiCua = (card: HonourCard, sources: CoinSources): HonourCardPerson | null =>
  card.cheDo === 'tay' ? namedPerson(card, sources) : personAtRank(card, sources);
