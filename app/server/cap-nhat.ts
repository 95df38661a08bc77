// The update bridge: the shell's updater writes its state here and leaves what pages may ask of it.
// The shell loads this file before the data folder is pinned and a patch is active, so it imports only types.
import type { UpdateState } from '../types/desktop.ts';
import type { EventChannel } from './core/event-channel.ts';

export interface UpdateActions {
  /** Starts the download of the version on offer. */
  tai(): unknown;
  /** Closes the update window; a download goes on. */
  deSau(): unknown;
  /** Runs the user's own check; false when nothing can check. */
  kiemTra(): unknown;
}

const state: UpdateState = {
  giaiDoan: 'im',
  phienBan: null,
  phienBanHienTai: null,
  ghiChu: '',
  phanTram: 0,
  daTai: 0,
  tong: 0,
  tocDo: 0,
  loi: null,
  nenTang: process.platform,
};
const actions: UpdateActions = { tai() {}, deSau() {}, kiemTra: () => false };
let io: Pick<EventChannel, 'emit'> | undefined;

export function dungIo(channel: Pick<EventChannel, 'emit'>): void {
  io = channel;
}

export function dangKy(given: Partial<UpdateActions>): void {
  Object.assign(actions, given);
}

export const hanhDong = (): UpdateActions => actions;

export const doc = (): UpdateState => ({ ...state });

export function dat(fields: Partial<UpdateState>): UpdateState {
  Object.assign(state, fields);
  const snapshot = doc();
  io?.emit('cap-nhat', snapshot);
  return snapshot;
}
