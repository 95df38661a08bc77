// A turn that another script hands to the stage. It may leave out any field.
import { clamp } from '../../../../common/numbers.ts';
import type { JarGameLevel } from '../../../../types/jar.ts';
import type { Point } from '../shape/frame.ts';
import type { TurnScript } from './beads-of-turn.ts';

export type OutsideTurn = Partial<Omit<TurnScript, 'cap' | 'gap'>> & {
  cap?: number;
  gap?: { lx: number; ly: number };
};

/** Where beads enter or leave the jar when no stage plays them, in jar units. */
export const toaDoNhanVat = (turn?: OutsideTurn): Point => [220, turn?.phe === 'cuu' ? -40 : -4];

export function readTurn({ gap, ...turn }: OutsideTurn): TurnScript {
  return {
    ...turn,
    ...(gap && { gap: [gap.lx, gap.ly] }),
    phe: turn.phe === 'cuu' ? 'cuu' : 'trom',
    cap: clamp(Math.round(Number(turn.cap)) || 1, 1, 4) as JarGameLevel,
    ketQua: turn.ketQua ?? 'thanh-cong',
    vienTacDong: turn.vienTacDong ?? [],
    tongXuTacDong: turn.tongXuTacDong ?? 0,
    soThucTe: turn.soThucTe ?? 0,
  };
}
