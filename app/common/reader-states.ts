import type { ReaderStatusName } from '../types/live.ts';

/**
 * A show runs or is about to: the machine stays awake and no update is offered. "waiting" is not among them,
 * since it can last all day.
 */
export const CAN_THUC: ReadonlySet<ReaderStatusName> = new Set(['connecting', 'connected', 'reconnecting']);
