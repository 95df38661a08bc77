// One turn of the jar game: beads move between the jar and the stolen bag, within the budget of its tier.
import { capTroChoi, TIERS } from '../../common/jar/tiers.ts';
import type { JarBead, JarGameOutcome, JarGameTurn } from '../../types/jar.ts';
import { type BeadPile, copiesOf, type GiftJar } from './gift-jar.ts';

const MOST_MOVED = 100;
const MOST_BLESSED = 10;

/** The gift that starts the turn, and who sent it. */
export type TurnRequest = Pick<
  JarGameTurn,
  'phe' | 'nguoi' | 'avatar' | 'tenQua' | 'anhQua' | 'soLuong' | 'donGia'
>;

interface Move {
  ketQua: JarGameOutcome;
  daChon?: JarBead[];
  chiSoDaChon?: number[];
}

const costOf = (bead: JarBead): number => Math.max(1, bead.k);

function shuffledPositions(count: number, random: () => number): number[] {
  const positions = Array.from({ length: count }, (_, position) => position);
  for (let i = count - 1; i > 0; i--) {
    const j = Math.floor(random() * (i + 1));
    [positions[i], positions[j]] = [positions[j]!, positions[i]!];
  }
  return positions;
}

/** Takes random beads out of a pile while the budget lasts; one that is too dear is passed over. */
function chonTheoNganSach(danhSach: BeadPile, nganSach: number, random: () => number) {
  const { beads } = danhSach;
  const chiSoDaChon: number[] = [];
  let left = nganSach;
  for (const position of shuffledPositions(beads.length, random)) {
    if (left <= 0 || chiSoDaChon.length === MOST_MOVED) break;
    const cost = costOf(beads[position]!);
    if (cost > left) continue;
    left -= cost;
    chiSoDaChon.push(position);
  }
  const daChon = chiSoDaChon.map(position => beads[position]!);
  danhSach.remove(chiSoDaChon);
  return { daChon, chiSoDaChon };
}

function carry(from: BeadPile, to: BeadPile, budget: number, random: () => number): Move {
  const taken = chonTheoNganSach(from, budget, random);
  to.add(taken.daChon);
  return { ketQua: taken.daChon.length > 0 ? 'thanh-cong' : 'qua-nang', ...taken };
}

function steal(jar: GiftJar, chance: number, budget: number, random: () => number): Move {
  if (jar.inside.beads.length === 0) return { ketQua: 'hu-trong' };
  return random() > chance ? { ketQua: 'that-bai' } : carry(jar.inside, jar.stolen, budget, random);
}

/** With nothing to bring back, the gift itself falls into the jar. */
function giveBack(jar: GiftJar, gift: TurnRequest, budget: number, random: () => number): Move {
  if (jar.stolen.beads.length > 0)
    return { ...carry(jar.stolen, jar.inside, budget, random), chiSoDaChon: [] };
  const daChon = copiesOf({ a: gift.anhQua, k: gift.donGia }, Math.min(gift.soLuong, MOST_BLESSED));
  jar.inside.add(daChon);
  return { ketQua: 'ban-phuoc', daChon };
}

/** The draws come in a fixed order: target count, success, shuffle, id. */
export function chayTroChoi(
  jar: GiftJar,
  request: TurnRequest,
  random: () => number,
  now: number,
): JarGameTurn {
  const { phe, ...gift } = request;
  const tongXu = gift.donGia * gift.soLuong;
  const { cap, danhHieu, tiLeThanhCong, minVien, maxVien, muTrongSo } = capTroChoi(phe, tongXu);
  const mucTieu = minVien + Math.floor(random() * (maxVien - minVien + 1));
  const nganSach = TIERS[cap].budget;
  const move =
    phe === 'trom' ? steal(jar, tiLeThanhCong, nganSach, random) : giveBack(jar, request, nganSach, random);
  const costs = move.daChon?.map(costOf) ?? [];
  return {
    id: `${now}-${Math.floor(random() * 1_000_000)}`,
    phe,
    cap,
    danhHieu,
    ketQua: move.ketQua,
    ...gift,
    tongXu,
    mucTieu,
    muTrongSo,
    vienTacDong: move.daChon ?? [],
    chiSoBiTrom: move.chiSoDaChon ?? [],
    tongXuTacDong: costs.reduce((sum, cost) => sum + cost, 0),
    vienLonNhat: Math.max(0, ...costs),
    biTrom: jar.stolen.beads.length,
    xuBiTrom: jar.tongXuBiTrom(),
    nganSach,
    khien: 0,
    khienMoi: 0,
    top: jar.donors.topHu(),
  };
}
