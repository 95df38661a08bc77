/*
 * Builds the states and spins that the wheel's tests send, from defaults that a caller can replace
 * field by field.
 */
import { cauHinhMacDinh } from '../../../app/server/wheel/config.ts';
import type { WheelConfig, WheelSpin, WheelState } from '../../../app/types/wheel.ts';

export const stateOf = (config: Partial<WheelConfig> = {}, tamDung = false): WheelState => ({
  config: { ...cauHinhMacDinh(), ...config },
  lichSu: [],
  tamDung,
});

export function spinOf(trung: number, slots = 6, fields: Partial<WheelSpin> = {}): WheelSpin {
  // Slots are numbered from 0, so spinOf(2) wins 'Ô 2', the third of six.
  const o = Array.from({ length: slots }, (_, index) => `Ô ${index}`);
  const viewer = { nguoi: null, avatar: null, qua: null, nguon: 'tay' } as const;
  return {
    id: 'k',
    so: 1,
    tieuDe: 'Quay',
    o,
    trung,
    ketQua: `Ô ${trung}`,
    nhanh: false,
    luc: 0,
    ...viewer,
    ...fields,
  };
}
