import { EventEmitter } from 'node:events';
import { readNumber } from '../../common/numbers.ts';
import { idTran } from '../../common/tiktok-id.ts';
import type { LedgerPeriod, LedgerPeriodKind } from '../../types/live.ts';
import type { Database } from '../store/database.ts';

const DAY_MS = 86_400_000;
const KEPT_MS = 70 * DAY_MS;
/** The newest ones, two months of them, stay whatever the date: it may be wrong. */
const KEPT_PERIODS = 10;
const CLEANING_PAUSE_MS = DAY_MS / 4;

const TABLE = `
  CREATE TABLE IF NOT EXISTS xu_nguoi_xem (
    ky TEXT NOT NULL,
    khoa TEXT NOT NULL,
    ten TEXT,
    at_id TEXT,
    avatar TEXT,
    xu INTEGER NOT NULL DEFAULT 0,
    dat_luc INTEGER NOT NULL DEFAULT 0,
    PRIMARY KEY (ky, khoa)
  );
  -- Every viewer who enters is given a rank.
  CREATE INDEX IF NOT EXISTS xu_nguoi_xem_hang ON xu_nguoi_xem (ky, xu DESC, dat_luc);
  -- Honour cards look up who is not in the room, up to once a second.
  CREATE INDEX IF NOT EXISTS xu_nguoi_xem_at_id ON xu_nguoi_xem (at_id COLLATE NOCASE)
`;

/** Whom the ledger counts for; TikTok gives the number, the @ID, or both. */
export interface LedgerViewer {
  userId?: string | null | undefined;
  id?: string | null | undefined;
}

export interface LedgerGift extends LedgerViewer {
  ten?: string | null | undefined;
  avatar?: string | null | undefined;
  /** What the gift cost in diamonds. */
  xu: number;
}

export interface LedgerRow {
  khoa: string;
  ten: string | null;
  id: string | null;
  avatar: string | null;
  xu: number;
}

/** Week 4 runs to the end of the month, so every month begins with a new week 1. */
const tuanTrongThang = (day: number): number => Math.min(4, Math.ceil(day / 7));

/** The period of a kind at a local date and time. */
export function kyCua(kind: LedgerPeriodKind, date: Date): LedgerPeriod {
  const [year, month] = [date.getFullYear(), date.getMonth() + 1];
  const monthCode = `${year}-${String(month).padStart(2, '0')}`;
  if (kind === 'thang') {
    return { ma: monthCode, nhan: `Tháng ${month}/${year}`, ngan: `tháng ${month}` };
  }
  const tuan = tuanTrongThang(date.getDate());
  return {
    ma: `${monthCode}-T${tuan}`,
    nhan: `Tuần ${tuan} · tháng ${month}/${year}`,
    ngan: `tuần ${tuan}`,
    tuan,
  };
}

/** What a viewer's rows are filed under; null when TikTok told neither id. */
export function khoaNguoi({ userId, id }: LedgerViewer): string | null {
  const number = String(userId ?? '').trim();
  if (number !== '' && number !== '0') return number;
  const handle = idTran(String(id ?? ''));
  return handle === '' ? null : `@${handle}`;
}

const cut = (text: string | null | undefined, length: number): string | null =>
  text ? String(text).slice(0, length) : null;

const webAddress = (address: string | null | undefined): string | null =>
  /^https?:\/\//i.test(address ?? '') ? cut(address, 600) : null;

function prepareStatements(db: Database) {
  return {
    addToBothPeriods: db.prepare(`
      INSERT INTO xu_nguoi_xem (ky, khoa, ten, at_id, avatar, xu, dat_luc)
      VALUES (:tuan, :khoa, :ten, :at_id, :avatar, :xu, :dat_luc), (:thang, :khoa, :ten, :at_id, :avatar, :xu, :dat_luc)
      ON CONFLICT(ky, khoa) DO UPDATE SET
        xu = xu + excluded.xu,
        dat_luc = excluded.dat_luc,
        ten = COALESCE(excluded.ten, ten),
        at_id = COALESCE(excluded.at_id, at_id),
        avatar = COALESCE(excluded.avatar, avatar)
    `),
    // The order in which rows were written tells the newest periods: a date that was years ahead leaves rows too.
    clean: db.prepare(`
      DELETE FROM xu_nguoi_xem WHERE ABS(dat_luc - ?) > ${KEPT_MS} AND ky IN (
        SELECT ky FROM xu_nguoi_xem GROUP BY ky ORDER BY MAX(rowid) DESC LIMIT -1 OFFSET ${KEPT_PERIODS}
      )
    `),
    total: db.prepare<{ xu: number }>('SELECT xu FROM xu_nguoi_xem WHERE ky = ? AND khoa = ?'),
    rank: db.prepare<{ rank: number }>(`
      SELECT 1 + (
        SELECT COUNT(*) FROM xu_nguoi_xem other
        WHERE other.ky = own.ky AND other.xu >= own.xu AND (other.xu > own.xu OR other.dat_luc < own.dat_luc)
      ) AS rank
      FROM xu_nguoi_xem own WHERE ky = ? AND khoa = ? AND xu > 0
    `),
    top: db.prepare<LedgerRow>(`
      SELECT khoa, ten, at_id AS id, avatar, xu FROM xu_nguoi_xem
      WHERE ky = ? AND xu > 0 ORDER BY xu DESC, dat_luc LIMIT ?
    `),
    byHandle: db.prepare<Pick<LedgerRow, 'ten' | 'id' | 'avatar'>>(`
      SELECT ten, at_id AS id, avatar FROM xu_nguoi_xem
      WHERE at_id = ? COLLATE NOCASE AND avatar IS NOT NULL ORDER BY dat_luc DESC LIMIT 1
    `),
  };
}

/** The diamonds that each viewer gave this week and this month; emits "doi" after every counted gift. */
export class SoXu extends EventEmitter<{ doi: [] }> {
  private readonly now: () => number;
  private readonly statements: ReturnType<typeof prepareStatements>;
  private cleanedAt = 0;

  constructor({ db, bayGio = Date.now }: { db: Database; bayGio?: () => number }) {
    super();
    this.now = bayGio;
    db.write(() => db.exec(TABLE)); // a full disk may have no room for an index that is new
    this.statements = prepareStatements(db);
  }

  ky(kind: LedgerPeriodKind): LedgerPeriod {
    return kyCua(kind, new Date(this.now()));
  }

  /** False when the gift cannot be counted: nobody to count it for, or no known price. */
  cong(gift: LedgerGift): boolean {
    const khoa = khoaNguoi(gift);
    const xu = Math.floor(readNumber(gift.xu));
    if (khoa === null || !(xu > 0)) return false;
    this.statements.addToBothPeriods.run({
      tuan: this.ky('tuan').ma,
      thang: this.ky('thang').ma,
      khoa,
      xu,
      dat_luc: this.now(),
      ten: cut(gift.ten, 60),
      at_id: cut(gift.id?.replace(/^@+/, ''), 60),
      avatar: webAddress(gift.avatar),
    });
    this.clean();
    this.emit('doi');
    return true;
  }

  /** The viewer's diamonds in the current period. */
  tong(viewer: LedgerViewer, kind: LedgerPeriodKind = 'tuan'): number {
    const khoa = khoaNguoi(viewer);
    return (khoa !== null && this.statements.total.get(this.ky(kind).ma, khoa)?.xu) || 0;
  }

  /** 1 for the most diamonds, 0 for a viewer who gave none. Of equal totals the earlier one stands higher. */
  hang(viewer: LedgerViewer, kind: LedgerPeriodKind = 'tuan'): number {
    const khoa = khoaNguoi(viewer);
    return (khoa !== null && this.statements.rank.get(this.ky(kind).ma, khoa)?.rank) || 0;
  }

  top(kind: LedgerPeriodKind = 'tuan', count = 4): LedgerRow[] {
    return this.statements.top.all(this.ky(kind).ma, count);
  }

  /** The latest known name and picture behind an @ID. */
  timTheoId(id: string): Pick<LedgerRow, 'ten' | 'id' | 'avatar'> | null {
    return this.statements.byHandle.get(idTran(id)) ?? null;
  }

  private clean(): void {
    const now = this.now();
    if (Math.abs(now - this.cleanedAt) <= CLEANING_PAUSE_MS) return;
    this.cleanedAt = now;
    this.statements.clean.run(now);
  }
}
