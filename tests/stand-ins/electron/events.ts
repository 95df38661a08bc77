import type { EventEmitter } from 'node:events';

/** Announces something that a listener may prevent; true when none did. */
export function mayHappen(emitter: EventEmitter, name: string, details: object = {}): boolean {
  let isAllowed = true;
  emitter.emit(name, {
    ...details,
    preventDefault() {
      isAllowed = false;
    },
  });
  return isAllowed;
}
