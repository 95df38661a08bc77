/*
 * Posts wheel requests under a time limit and holds the wheel's state for the admin page. States
 * pushed over the socket go to `hear`, while `withPatch` works out what a patch makes of a state.
 */
import type { WheelPatch, WheelState } from '../../../types/wheel.ts';
import { callApi } from '../../shared/lib/api.ts';
import type { Channel } from '../../shared/lib/channel.ts';
import { ConfigStore } from '../../shared/lib/config-store.ts';
import { timeLimit } from '../../shared/lib/time-limit.ts';

const ANSWER_LIMIT_MS = 10_000;

export const postToWheel = <Data>(path: string, body: object, fallback: string) =>
  callApi<Data>(`/api/vong-quay/${path}`, {
    body,
    fallback,
    signal: timeLimit(ANSWER_LIMIT_MS),
  });

export class WheelStore extends ConfigStore<WheelState, WheelPatch> {
  constructor(socket: Channel) {
    super('/api/vong-quay', 'Không lưu được cài đặt vòng quay');
    socket.on('vong-quay', this.hear);
  }

  protected override withPatch(
    state: WheelState,
    { bo, tieuDe = '', o = [], ...fields }: WheelPatch,
  ): WheelState {
    // `bo` counts from 1, so 3 replaces the set at index 2, title and slots together. Without `bo`
    // no index matches and the sets stay as they are.
    const cauHinh = state.config.cauHinh.map((set, index) => (index + 1 === bo ? { tieuDe, o } : set));
    return { ...state, config: { ...state.config, cauHinh, ...fields } };
  }
}
