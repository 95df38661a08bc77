// What overlays and the setup page are told of the relay.
import { congDucCua } from '../../common/donations/merit.ts';
import { isPastReveal } from '../../common/donations/play-time.ts';
import { pointsOf } from '../../common/temple/season.ts';
import type {
  DonatePlayback,
  DonateState,
  DonateTopRow,
  DonationItem,
  TempleTopRow,
  TickerRow,
} from '../../types/donations.ts';
import { publicContent } from './events.ts';
import { type DonateLocalRecord, layoutOf, playingIn } from './record.ts';
import type { Relay } from './relay-parts.ts';

/** An idle overlay that sees this change reloads itself, and so picks up the pages of an update. */
export const BAN_CHAY = Date.now().toString(36);

/** Fill an empty ticker during a test. */
const THU_TOP: DonateTopRow[] = [
  { name: 'Bạn dễ thương', amount: 200_000, chucVu: 'Phật tổ' },
  { name: 'Fan cứng', amount: 100_000, chucVu: 'Trụ trì' },
  { name: 'Người donate sẽ hiện ở đây', amount: 50_000, chucVu: 'Đại sư' },
];

export type TempleTop = () => TempleTopRow[] | null;

/**
 * Only a playing donation yields an item; one merely claimed gives null. The given time must come
 * from the steady clock, as startedAt does, or the reveal would be judged wrongly.
 */
function itemOnAir(record: DonateLocalRecord, now: number): DonationItem | null {
  const playing = playingIn(record);
  if (!playing) return null;
  const { event, startedAt, durationMs, pausedAt } = playing;
  return {
    ...publicContent(event, isPastReveal(playing, now)),
    startedAt,
    durationMs,
    ...(pausedAt !== undefined && { pausedAt }),
    paused: record.paused,
  };
}

/**
 * Null means that there is no temple Top to show: no reader was given, it had nothing, or it
 * threw. An empty list is passed on as it is.
 */
function templeRows(topChua: TempleTop | undefined): TempleTopRow[] | null {
  try {
    return topChua?.() ?? null;
  } catch {
    return null; // the donors' own Top stands in
  }
}

function tickerRows({ page, memory }: Relay, isTest: boolean, topChua?: TempleTop): TickerRow[] {
  const temple = page.look.bo === 'chua' ? templeRows(topChua) : null;
  // Only null falls back to the donors' Top; an empty temple list stays empty, outside a test.
  const rows = temple ?? memory.record.top;
  if (!isTest || rows.length > 0) return rows;
  // Temple rows carry points in kc, so the samples get theirs computed from their amounts.
  return temple ? THU_TOP.map(row => ({ ...row, kc: pointsOf(row.amount) })) : THU_TOP;
}

interface Moment {
  now: number;
  outputId: string | null;
  testItem: DonationItem | null;
  topChua: TempleTop | undefined;
}

/** Gives the package of each page; only the rights differ between them. */
export function packagesOf(relay: Relay, moment: Moment): (pageId: string) => DonatePlayback {
  const { record } = relay.memory;
  const { profile, look } = relay.page;
  const real = itemOnAir(record, moment.now);
  // A real donation takes precedence over a test item, so this is true only when the test is what
  // active shows.
  const thu = !real && moment.testItem !== null;
  // Built once and shared by all pages; the function returned below adds what depends on the page.
  const common = {
    ban: BAN_CHAY,
    serverNow: moment.now,
    active: real ?? moment.testItem,
    thu,
    ...(profile && { profile: { congDuc: congDucCua(profile.congDuc) } }),
    bo: look.bo,
    ...layoutOf(record),
    top: tickerRows(relay, thu, moment.topChua),
    paused: record.paused,
  };
  // The output page gets allowed for a real donation or thuTieng for a test, never both. Sound
  // goes by audioOutputId, which may name another page. The token reaches the output page even
  // while the donation is only claimed.
  return pageId => {
    const isOutput = pageId === moment.outputId;
    return {
      ...common,
      allowed: isOutput && !thu,
      thuTieng: isOutput && thu,
      audioAllowed: playingIn(record)?.audioOutputId === pageId,
      playbackToken: (isOutput && record.active?.playbackToken) || null,
    };
  };
}

/**
 * For the setup page, history is a reversed copy, newest first, while the record stays oldest
 * first. An error makes connected false even after an earlier sync. isOffAir needs a connected
 * output page; without one, rendererReady alone is false. Unlike the ticker, top here is the
 * donors' own list under every theme.
 */
export function snapshotOf(relay: Relay): DonateState {
  const { record, error, lastSyncAt } = relay.memory;
  const { profile, setup } = relay.page;
  return {
    enabled: record.enabled,
    paused: record.paused,
    loggedIn: relay.account.identity !== null,
    account: relay.account.identity,
    connected: lastSyncAt !== null && !error,
    error,
    lastSyncAt,
    rendererReady: relay.alive() !== null,
    isOffAir: relay.alive() !== null && !relay.isOnAir(),
    active: itemOnAir(record, relay.steady()),
    history: record.history.toReversed(),
    pendingAcks: record.acks.length,
    profile,
    setup,
    ...layoutOf(record),
    top: record.top,
  };
}
