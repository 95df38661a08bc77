// A jar without a page, and turns as the server sends them.
import { JarWorld } from '../../../app/public/likeboard/jar/physics/world.ts';
import { toJar } from '../../../app/public/likeboard/jar/shape/frame.ts';
import { type JarGeometry, OUTLINES } from '../../../app/public/likeboard/jar/shape/outlines.ts';
import type { JarBead, JarGameTurn } from '../../../app/types/jar.ts';
import { randomFrom } from '../../support/random.ts';

export const PAGE = { width: 1080, height: 1920 };

/**
 * The random source has a fixed seed, so a test sees the same fall of beads in every run. The
 * outline is set before the jar is placed on the page.
 */
export function worldOf(geometry: JarGeometry = OUTLINES.cute, s = 1): JarWorld {
  const world = new JarWorld(randomFrom(7));
  world.rules.coQua = 1.4;
  world.reshape(geometry);
  world.follow({ ox: 0, oy: 450, s }, PAGE);
  return world;
}

export function run(world: JarWorld, seconds: number, now = 0): void {
  // Advances in steps of a sixtieth of a second, so 4 seconds are 240 steps. The time in now stays
  // the same throughout.
  for (let frame = 0; frame < seconds * 60; frame++) world.advance(1 / 60, { now, clawTip: null });
}

export const beadsOf = (count: number, k = 1, a: string | null = null): JarBead[] =>
  Array.from({ length: count }, () => ({ a, k }));

/** Counts the walls that a ray from each bead to the right meets. */
export function countInGlass({ vien, scene, geometry: { thanh } }: JarWorld): number {
  return vien.filter(bead => {
    const [x, y] = toJar(scene!.frame, [bead.x, bead.y]);
    // Dropping the first point pairs each wall's end with its start at the same index. An odd
    // number of walls met means inside; a bead above the rim meets none and is not counted.
    const met = thanh.slice(1).filter(([toX, toY], index) => {
      const [fromX, fromY] = thanh[index]!;
      return fromY > y !== toY > y && fromX + ((y - fromY) / (toY - fromY)) * (toX - fromX) > x;
    });
    return met.length % 2 === 1;
  }).length;
}

/**
 * The given fields come last and so replace the defaults.
 */
export const turnOf = (fields: Partial<JarGameTurn> = {}): JarGameTurn => ({
  ...{ id: 't', phe: 'trom', cap: 1, danhHieu: 'Leon', ketQua: 'thanh-cong', nguoi: 'An', avatar: null },
  ...{ tenQua: 'GG', anhQua: null, soLuong: 1, donGia: 1, tongXu: 1, mucTieu: 1, muTrongSo: 0 },
  ...{ vienTacDong: beadsOf(1), chiSoBiTrom: [], tongXuTacDong: 1, vienLonNhat: 1 },
  ...{ biTrom: 1, xuBiTrom: 1, nganSach: 10, khien: 0, khienMoi: 0, top: [] },
  ...fields,
});
