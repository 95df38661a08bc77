// The blocks of the screen overlay, and where each stands until somebody moves it.
import type { BlockPlacement, FixedBlockId } from '../../types/layers.ts';
import type { BlockPosition } from '../../types/layers-preview.ts';

const DEFAULT_POSITIONS: Record<FixedBlockId, BlockPosition> = {
  likeboard: { ngang: 'phai', doc: 'duoi', x: 16 / 1080, y: 16 / 1920 },
  hu: { ngang: 'trai', doc: 'duoi', x: 0.03, y: 0.2 },
  vongquay: { ngang: 'phai', doc: 'tren', x: 0.03, y: 0.12 },
  // The two stations of the jar game are centred on an upright frame.
  tramgap: { ngang: 'trai', doc: 'tren', x: 0.3796, y: 0.4161 },
  maybay: { ngang: 'trai', doc: 'tren', x: 0.3056, y: 0.24 },
  vinhdanh: { ngang: 'trai', doc: 'tren', x: 0, y: 0.06 },
};

export const FIXED_BLOCKS = Object.keys(DEFAULT_POSITIONS) as readonly FixedBlockId[];

/** The fixed blocks that have a section of their own on the admin page. */
export const KHOI_CO_DINH = ['likeboard', 'hu', 'vongquay', 'vinhdanh'] as const satisfies FixedBlockId[];

/** Every other block is a gift list. */
export const isFixedBlock = (id: string): id is FixedBlockId => FIXED_BLOCKS.includes(id as FixedBlockId);

const shownAt = (position: BlockPosition): BlockPlacement => ({ hien: true, ...position, co: 1 });

export const khoiMacDinh = (id: FixedBlockId): BlockPlacement => shownAt(DEFAULT_POSITIONS[id]);

/** Lists alternate right and left and step upward, so that a new one does not cover an older one. */
export function khoiMacDinhDs(position: number): BlockPlacement {
  const percentFromTop = Math.max(6, 46 - Math.floor(position / 2) * 20);
  return shownAt({
    ngang: position % 2 === 0 ? 'phai' : 'trai',
    doc: 'tren',
    x: 0.02,
    y: percentFromTop / 100,
  });
}
