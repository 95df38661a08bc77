// A show with everything switched on, or off, by the requests that the setup pages send.
import { FIXED_BLOCKS } from '../../app/common/layers/blocks.ts';
import { BOX_KEYS } from '../../app/common/temple/layout.ts';
import type { RoomEntryState } from '../../app/types/room-entry.ts';
import { PASSWORD, STREAMER } from '../stand-ins/cloud/accounts.ts';
import { type Call, surely } from './requests.ts';

/** Every kind of page that a streamer pastes into OBS; `effects` is the first overlay channel. */
export const OBS_PAGES = {
  effects: '/overlay.live',
  screen: '/morvantine/lopphu.live',
  entry: '/morvantine/vaophong.live',
  honour: '/morvantine/vinhdanh.live',
  wheel: '/morvantine/vongquay.live',
  donations: '/morvantine/donate.live',
  temple: '/morvantine/chua.live',
} as const;

export type ObsPageName = keyof typeof OBS_PAGES;

/** The upright picture of a LIVE. */
export const OBS_VIEWPORT = { width: 1080, height: 1920 };

/** The wheel spins for every gift of so many diamonds or more: for a Galaxy, and not for a rose. */
export const WHEEL_FROM_DIAMONDS = 1000;

const each = (keys: readonly string[], value: object) => Object.fromEntries(keys.map(key => [key, value]));

async function switchLocalFeatures(call: Call, isOn: boolean): Promise<void> {
  const ask = surely(call);
  await ask('POST /api/lop-phu/config', {
    khoi: each([...FIXED_BLOCKS, 'ds1'], { hien: isOn }),
    hu: { troChoi: { bat: isOn } },
  });
  await ask('POST /api/vinh-danh/config', { bat: isOn });
  await ask('POST /api/vong-quay/config', {
    kichHoat: [{ loai: 'gia', tu: WHEEL_FROM_DIAMONDS, bat: isOn }],
  });
  const { config } = await ask<RoomEntryState>('GET /api/vao-phong');
  const quyTac = [...config.quyTac.filter(({ loai }) => loai !== 'tat-ca'), { loai: 'tat-ca' }];
  await ask('POST /api/vao-phong/config', { bat: isOn, thangCap: { bat: isOn }, quyTac });
}

/**
 * For a server whose CLOUD_URL is a stand-in cloud. Signs in as the streamer, shows every block and every box of
 * the temple, and greets every viewer. All of it outlives a restart. Rules for clips are the caller's to add.
 */
export async function switchEverythingOn(call: Call): Promise<void> {
  const ask = surely(call);
  await switchLocalFeatures(call, true);
  await ask('POST /api/cloud/login', { username: STREAMER, password: PASSWORD });
  await ask('POST /api/donate/controls', { enabled: true, ticker: { enabled: true } });
  await ask('POST /api/chua/controls', { batTro: true, khung: each(BOX_KEYS, { an: false }) });
}

/** Donations and the temple rest while nobody is signed in. Likes and coins are always counted. */
export async function switchEverythingOff(call: Call): Promise<void> {
  await switchLocalFeatures(call, false);
  await surely(call)('POST /api/cloud/logout');
}
