import type { ExportPart } from '../types/settings-file.ts';

export const APP_TAG = 'Morvantine Live';
export const FORMAT_VERSION = 1;

export const EXPORT_PARTS: readonly ExportPart[] = ['triggers', 'deck', 'likeboard', 'settings'];

/** The parts among these names, in their order; all parts when there is none. */
export function knownParts(names: readonly unknown[]): readonly ExportPart[] {
  const known = [...new Set(names)].flatMap(name => EXPORT_PARTS.find(part => part === name) ?? []);
  return known.length > 0 ? known : EXPORT_PARTS;
}

/** "vzl-deck-triggers-2026-09-23.json"; the date is that of UTC. */
export function exportFileName(parts: readonly ExportPart[], now: Date): string {
  const tag = EXPORT_PARTS.every(part => parts.includes(part)) ? 'tat-ca' : parts.join('-');
  return `vzl-${tag}-${now.toISOString().slice(0, 10)}.json`;
}
