// Feature modules know nothing of the event channel: each feature's relay turns its events into broadcasts.
import type { Modules } from '../modules.ts';

export function relayModuleEvents(_modules: Modules): void {}
