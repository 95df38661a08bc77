/*
 * Checks changes to the board's settings field by field, and keeps the settings as JSON under one
 * key. What was stored goes to the board as parsed, because its setConfig runs cleanConfig against
 * the settings in force. Saving is a separate step: applying a change writes nothing to the store.
 */
import { chon, soNguyen } from '../../common/clean.ts';
import { asFields } from '../../common/fields.ts';
import { THEMES } from '../../common/likeboard/themes.ts';
import { parseJson } from '../../common/parse-json.ts';
import type { LikeBoardConfig } from '../../types/likeboard.ts';
import type { SettingsStore } from '../store/settings.ts';

const KEY = 'likeboard_config';
const MODES = ['auto', 'manual'] as const;

export const DEFAULT_CONFIG: Readonly<LikeBoardConfig> = {
  goalMode: 'auto',
  goalManual: 1000,
  burstMode: 'auto',
  burstManual: 100,
  theme: 'tim',
};

export function cleanConfig(change: unknown, old: LikeBoardConfig): LikeBoardConfig {
  const patch = asFields(change);
  // The old amount goes along as the fallback. goalManual later divides the total in nextRung,
  // where a rung of 0 would make the goal NaN.
  const amount = (name: 'goalManual' | 'burstManual') => soNguyen(patch[name], 10, 10_000_000, old[name]);
  return {
    goalMode: chon(patch['goalMode'], MODES, old.goalMode),
    goalManual: amount('goalManual'),
    burstMode: chon(patch['burstMode'], MODES, old.burstMode),
    burstManual: amount('burstManual'),
    theme: chon(patch['theme'], THEMES, old.theme),
  };
}

/** As stored, not yet cleaned; null when there is none or it does not parse. */
const loadConfig = (settings: SettingsStore): unknown => parseJson(settings.get(KEY) ?? '');

export function applyStoredConfig(
  board: { setConfig(patch: unknown): unknown },
  settings: SettingsStore,
): void {
  const stored = loadConfig(settings);
  if (stored !== null) board.setConfig(stored);
}

export const storeConfig = (settings: SettingsStore, config: LikeBoardConfig): void =>
  settings.set(KEY, JSON.stringify(config));
