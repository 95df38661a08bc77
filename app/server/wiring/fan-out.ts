// How the reader's events reach the modules: step by step, each guarded from the others' failures.
import type { EventEmitter } from 'node:events';
import type { LiveEvent, ReaderEvents } from '../../types/live.ts';
import { ghiSoQua } from '../live/diagnostic-logs.ts';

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

type EventName = keyof ReaderEvents;

function reportStep(name: EventName, step: string, payload: unknown, error: unknown): void {
  if (name === 'event' || name === 'combo-buoc') {
    const { type: loai, user: nguoi, meta } = payload as LiveEvent;
    reportFailure({ loi: step, loai, nguoi, qua: meta?.giftId }, `[event] ${step}:`, error);
  } else {
    const { nx, ten } = (payload ?? {}) as { nx?: { ten?: string }; ten?: string };
    reportFailure({ loi: step, loai: step, nguoi: nx?.ten ?? ten }, `[${step}]`, error);
  }
}

/** For each event of the reader its steps by name, in their order. */
export type StepTable = {
  [Name in EventName]?: Record<string, (...payload: ReaderEvents[Name]) => unknown>;
};

function listen(reader: EventEmitter, table: StepTable, schedule: (work: () => void) => void): void {
  for (const name of Object.keys(table) as EventName[]) {
    const steps = Object.entries(table[name] as Record<string, (payload: unknown) => unknown>);
    const runSteps = (payload: unknown) => {
      for (const [step, run] of steps) {
        try {
          run(payload);
        } catch (error) {
          reportStep(name, step, payload, error);
        }
      }
    };
    reader.on(name, payload => schedule(() => runSteps(payload)));
  }
}

/**
 * The steps of `atOnce` run while the reader emits. Those of `inTurn` wait until the effects have gone to the
 * pages, in the process's own first-in, first-out queue: they meet all events in the order of the room.
 */
export function fanOut(reader: EventEmitter, steps: { atOnce: StepTable; inTurn: StepTable }): void {
  listen(reader, steps.atOnce, work => work());
  listen(reader, steps.inTurn, work => process.nextTick(work));
}
