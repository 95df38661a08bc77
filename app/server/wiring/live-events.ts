// The way of every live event through the server: each module gets it in a fixed order, and one that fails
// costs the others nothing.
import type { EventEmitter } from 'node:events';
import type { LiveEvent, ReaderEvents, ReaderStatusName } from '../../types/live.ts';
import { chongNgu } from '../chrome/chong-ngu-mac.ts';
import type { EventChannel } from '../core/event-channel.ts';
import type { TriggerEngine } from '../engine/trigger-engine.ts';
import type { SoXu } from '../gifts/coin-ledger.ts';
import type { GiftLog } from '../gifts/gift-log.ts';
import { ghiSoQua } from '../live/diagnostic-logs.ts';
import type { BrowserConnectionManager } from '../live/reader.ts';
import { announceAccount } from '../live/tiktok-account.ts';

export interface LiveEventServices {
  io: EventChannel;
  tiktokConnection: BrowserConnectionManager;
  triggerEngine: TriggerEngine;
  giftLog: GiftLog;
  soXu: SoXu;
}

/** The show is over or the connection dropped for a moment: the two cannot be told apart. */
const SESSION_FINISHED: ReaderStatusName[] = ['waiting', 'disconnected'];

const LONGEST_DETAIL = 600;

interface Failure {
  loi: string;
  loai: string;
  nguoi?: string | undefined;
  qua?: string | undefined;
}

/** Writes a failure where it can be read after the show. */
export function reportFailure(failure: Failure, tag: string, error: unknown): void {
  console.error(tag, error);
  const detail = error instanceof Error ? (error.stack ?? error.message) : String(error);
  ghiSoQua({ ...failure, chiTiet: detail.slice(0, LONGEST_DETAIL) });
}

/** Runs one step for an event; its failure is written down and the next step runs. */
function buoc(step: string, event: LiveEvent, run: () => void): void {
  try {
    run();
  } catch (error) {
    const { type: loai, user: nguoi, meta } = event;
    reportFailure({ loi: step, loai, nguoi, qua: meta?.giftId }, `[event] ${step}:`, error);
  }
}

/** The same guard for the steps of the reader's other events. */
function anToan<Payload extends unknown[]>(
  step: string,
  run: (...payload: Payload) => void,
): (...payload: Payload) => void {
  return (...payload) => {
    try {
      run(...payload);
    } catch (error) {
      reportFailure({ loi: step, loai: step, nguoi: nameIn(payload[0]) }, `[${step}]`, error);
    }
  };
}

function nameIn(payload: unknown): string | undefined {
  const { nx, ten } = (payload ?? {}) as { nx?: { ten?: string }; ten?: string };
  return nx?.ten ?? ten;
}

const isRealGift = ({ type, meta }: LiveEvent): boolean => type === 'gift' && !meta.thu;

/** Diamonds of the whole gift: the price of one unit, which tagging has filled in, times the units. */
function coinsOf({ meta }: LiveEvent): number {
  return (Number(meta.diamonds) || 0) * Math.max(1, Number(meta.repeatCount) || 1);
}

/** Hands every event of the reader to the modules that want it. */
export function wireLiveEvents(services: LiveEventServices): void {
  const { io, tiktokConnection: reader, triggerEngine, giftLog, soXu } = services;

  reader.on('event', event => {
    buoc('tag', event, () => triggerEngine.tagEvent(event));
    buoc('io', event, () => io.emit('live-event', event));
    buoc('giftLog', event, () => giftLog.add(event));
    buoc('trigger', event, () => triggerEngine.handleEvent(event));
    // Only now the pages are sent the effect: nothing else may hold it up.
    process.nextTick(followUp, event);
  });

  /** The steps of the modules that no effect waits for. */
  function followUp(event: LiveEvent): void {
    buoc('soXu', event, () => {
      if (!isRealGift(event)) return;
      const { userId, uniqueId, avatar } = event.meta;
      soXu.cong({ userId, id: uniqueId, ten: event.user, avatar, xu: coinsOf(event) });
    });
  }

  reader.on('combo-buoc', step => {
    buoc('tag', step, () => triggerEngine.tagEvent(step));
    buoc('combo', step, () => triggerEngine.buocCombo(step));
  });

  /** Each step of the reader's other events listens by itself. */
  const on = <Name extends keyof ReaderEvents>(
    name: Name,
    step: string,
    run: (...payload: ReaderEvents[Name]) => void,
  ) => (reader as EventEmitter).on(name, anToan(step, run));

  on('status', 'connection-status', status => io.emit('connection-status', status));
  on('status', 'chong-ngu', ({ status }) => chongNgu.theoTrangThai(status));
  on('status', 'gift-log-session', ({ status }) => {
    if (SESSION_FINISHED.includes(status)) giftLog.finishSession();
    if (status === 'idle') giftLog.endSession('người dùng ngắt kết nối');
  });
  on('session-start', 'trigger-session', () => triggerEngine.resetSession());
  on('session-start', 'gift-log-session', () => giftLog.startSession(reader.getStatus().username));
  // Pages that were opened before Chrome ran could not know the account.
  on('session-start', 'account-state', () => void announceAccount(io));
  on('gifts-updated', 'gifts-updated', payload => io.emit('gifts-updated', payload));
}
