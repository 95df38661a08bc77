// What the room entry effects keep in the settings store: their configuration and the room's host.
import { type Fields, isFields } from '../../common/fields.ts';
import { guarded } from '../../common/guarded.ts';
import { parseJson } from '../../common/parse-json.ts';
import type { RoomEntryConfig, RoomHost } from '../../types/room-entry.ts';
import { apDung, cauHinhMacDinh } from './config.ts';
import {
  chenLuatDacBiet,
  chenLuatLenCap,
  chuyenTiktokV2,
  gopBangPhu,
  type VideoLookup,
} from './migrations.ts';
import { chuanId } from './rule.ts';

export const KHOA = 'vao_phong';
export const HOST_KEY = 'chu_phong';

export interface Settings {
  get(key: string): string | null;
  set(key: string, text: string): void;
}

function readConfig(settings: Settings, frames: readonly string[]): RoomEntryConfig {
  try {
    const stored: unknown = JSON.parse(settings.get(KHOA) || 'null');
    return apDung(isFields(stored) ? gopBangPhu(stored) : {}, cauHinhMacDinh(), frames);
  } catch (error) {
    console.error('[vao-phong] stored configuration:', error);
    return cauHinhMacDinh();
  }
}

/** The stored configuration in today's form; it is written back only when a migration had to run. */
export function loadConfig(
  settings: Settings,
  frames: readonly string[],
  layVideo: VideoLookup,
): RoomEntryConfig {
  const stored = readConfig(settings, frames);
  let config = stored;
  const migrate = (patch: Fields | null) => {
    if (patch) config = apDung(patch, config, frames);
  };
  migrate(chenLuatDacBiet(config));
  migrate(chuyenTiktokV2(config, layVideo));
  migrate(chenLuatLenCap(config, frames));
  if (config !== stored) guarded(`store ${KHOA}`, () => settings.set(KHOA, JSON.stringify(config)));
  return config;
}

/** A host who was seen on another account than the connected one lends no picture. */
export function readHost(settings: Settings, connectedId: string): RoomHost | null {
  const stored = parseJson(settings.get(HOST_KEY) ?? 'null');
  if (!isFields(stored)) return connectedId ? { id: connectedId, ten: '', avatar: null } : null;
  const text = (field: string) => (typeof stored[field] === 'string' ? stored[field] : '');
  const isSameAccount = !connectedId || chuanId(stored['id']) === connectedId;
  return {
    id: connectedId || text('id'),
    ten: text('ten'),
    avatar: (isSameAccount && text('avatar')) || null,
  };
}
