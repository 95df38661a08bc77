// All that the relay keeps for one cloud account across restarts, and the changes to it.
import { randomUUID } from 'node:crypto';
import { cleanAmLuong, cleanCard, cleanTicker } from '../../common/donations/layout.ts';
import { meritName } from '../../common/donations/merit.ts';
import { asFields, asList, type Fields, isFields } from '../../common/fields.ts';
import type {
  DonateLayout,
  DonateTopRow,
  DonationEvent,
  DonationHistoryEntry,
  DonationOutcome,
} from '../../types/donations.ts';
import { UserError } from '../core/http.ts';
import { cut, frameLength, historyEntry, isValidEvent } from './events.ts';

const MAX_HISTORY = 300;
const TOP_ROWS = 20;

/** The one donation that the relay holds. */
export interface ActiveDonation {
  event: DonationEvent;
  leaseToken: string;
  phase: 'claimed' | 'playing';
  /** This and the other times are those of the server's steady clock. */
  startedAt: number | null;
  durationMs: number;
  /** Renewed with every change of output, so that the former output's report is refused. */
  playbackToken: string;
  pausedAt?: number;
  lastHeartbeatAt?: number;
  /** The cloud knows that it starts on this machine. */
  isAnnounced?: boolean;
  audioOutputId?: string | null;
}

export type PlayingDonation = ActiveDonation & { startedAt: number };

/** An outcome that the cloud has not heard yet. */
export interface DonationAck {
  id: string;
  leaseToken: string;
  status: DonationOutcome;
}

export interface DonateLocalRecord extends Partial<DonateLayout> {
  enabled: boolean;
  paused: boolean;
  /** Oldest first. */
  history: DonationHistoryEntry[];
  active: ActiveDonation | null;
  acks: DonationAck[];
  /** The donors' Top, as last read: the ticker shows it also while nobody is signed in. */
  top: DonateTopRow[];
}

export const claimed = (event: DonationEvent, leaseToken: string): ActiveDonation => ({
  event,
  leaseToken,
  phase: 'claimed',
  startedAt: null,
  durationMs: frameLength(event),
  playbackToken: randomUUID(),
});

export const playingIn = ({ active }: DonateLocalRecord): PlayingDonation | null =>
  active?.phase === 'playing' ? (active as PlayingDonation) : null;

const rowsOf = <Row>(value: unknown): Row[] =>
  Array.isArray(value) ? value.filter(row => typeof asFields(row)['id'] === 'string') : [];

function readActive({ event, leaseToken, phase }: Fields): ActiveDonation | null {
  if (!isValidEvent(event)) return null;
  const held = claimed(event, typeof leaseToken === 'string' ? leaseToken : '');
  // Whatever is not known to be waiting may have been on air.
  return phase === 'claimed' ? held : { ...held, phase: 'playing' };
}

function topRow({ name, amount, chucVu }: Fields): DonateTopRow[] {
  if (typeof name !== 'string' || !Number.isFinite(Number(amount))) return [];
  const title = meritName(chucVu);
  return [{ name: cut(name, 60), amount: Number(amount), ...(title && { chucVu: title }) }];
}

export const readTop = (rows: unknown): DonateTopRow[] =>
  asList(rows).map(asFields).flatMap(topRow).slice(0, TOP_ROWS);

/** A damaged field costs only itself: the record is read while the app starts. */
export function readRecord(stored: unknown): DonateLocalRecord {
  const { enabled, paused, history, active, acks, ticker, card, amLuong, top } = asFields(stored);
  return {
    enabled: enabled === true,
    paused: paused === true,
    history: rowsOf<DonationHistoryEntry>(history).slice(-MAX_HISTORY),
    active: readActive(asFields(active)),
    acks: rowsOf<DonationAck>(acks),
    ...(isFields(ticker) && { ticker: cleanTicker(ticker) }),
    ...(isFields(card) && { card: cleanCard(card) }),
    ...(isFields(amLuong) && { amLuong: cleanAmLuong(amLuong) }),
    top: readTop(top),
  };
}

/** What of a record is seen on the overlays; the rest is its account's alone. */
export function lookOf(stored: unknown): Fields {
  const { ticker, card, amLuong, top } = asFields(stored);
  return { ticker, card, amLuong, top };
}

export const layoutOf = ({ ticker, card, amLuong }: DonateLocalRecord): DonateLayout => ({
  ticker: cleanTicker(ticker),
  card: cleanCard(card),
  amLuong: cleanAmLuong(amLuong),
});

/** Writes how a donation ended; with a lease, the cloud is owed a report. */
export function book(
  record: DonateLocalRecord,
  { event, leaseToken }: { event: DonationEvent; leaseToken?: string },
  status: DonationOutcome,
  now: number,
): void {
  const known = record.history.findIndex(({ id }) => id === event.id);
  record.history[known < 0 ? record.history.length : known] = historyEntry(event, status, now);
  record.history = record.history.slice(-MAX_HISTORY);
  if (leaseToken) record.acks.push({ id: event.id, leaseToken, status });
}

const isSwitch = (value: unknown) => typeof value === 'boolean';

const CONTROLS = [
  ['amLuong', isFields, 'Âm lượng không hợp lệ.'],
  ['ticker', isFields, 'Cài đặt dải xếp hạng không hợp lệ.'],
  ['card', isFields, 'Cài đặt khung cảm ơn không hợp lệ.'],
  ['enabled', isSwitch, 'Trạng thái Donate không hợp lệ.'],
  ['paused', isSwitch, 'Trạng thái tạm dừng không hợp lệ.'],
] as const;

/** A patch with one invalid field changes nothing. */
export function applyControls(record: DonateLocalRecord, patch: Fields, now: number): void {
  for (const [field, isValid, refusal] of CONTROLS)
    if (patch[field] !== undefined && !isValid(patch[field])) throw new UserError(400, refusal);
  const { amLuong, ticker, card, enabled, paused } = patch;
  if (isFields(amLuong)) record.amLuong = cleanAmLuong({ ...record.amLuong, ...amLuong });
  if (isFields(ticker)) record.ticker = cleanTicker({ ...record.ticker, ...ticker });
  if (isFields(card)) record.card = cleanCard({ ...record.card, ...card });
  if (typeof enabled === 'boolean') record.enabled = enabled;
  if (typeof paused === 'boolean') setPaused(record, paused, now);
}

function setPaused(record: DonateLocalRecord, paused: boolean, now: number): void {
  record.paused = paused;
  const playing = playingIn(record);
  if (!playing) return;
  if (paused) {
    playing.pausedAt ??= now;
  } else if (playing.pausedAt !== undefined) {
    playing.startedAt += now - playing.pausedAt;
    delete playing.pausedAt;
  }
}
