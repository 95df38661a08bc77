// The server has decided a turn; here the beads on this screen are chosen that act it out.
import { KNOWN_GIFTS } from '../../../../common/jar/game-gifts.ts';
import { DAY_THANH } from '../../../../common/jar/geometry.ts';
import { clamp } from '../../../../common/numbers.ts';
import type { JarBead, JarGameTurn } from '../../../../types/jar.ts';
import type { BeadGift, JarScreenBead } from '../physics/bead.ts';
import type { Scene } from '../physics/scene.ts';
import type { JarWorld } from '../physics/world.ts';
import { type Point, toJar, toScreen } from '../shape/frame.ts';
import { extentOf } from '../shape/outlines.ts';

/** What ties a turn's beads to the timing of the stage. Points are in jar units. */
export interface TurnCues {
  /** Beads that really move on this screen. */
  soThucTe: number;
  /** The turn is on stage. */
  onBegin?(): void;
  /** Where the claw goes. */
  gap?: Point;
  /** The claw closes. */
  khiKep?(): void;
  /** The claw is back at its station. */
  khiVao?(): void;
  /** Beads that the aircraft drops. */
  soTha?: number;
  khiTha?(index: number, from: Point): void;
  /** The turn will not be played, or not to its end: nothing may go on waiting for it. */
  boQua?(): void;
}

export type StagedTurn = JarGameTurn & TurnCues;

/** As much of a turn as the stage needs. */
export type TurnScript = Pick<JarGameTurn, 'phe' | 'cap' | 'ketQua' | 'vienTacDong' | 'tongXuTacDong'> &
  Partial<Pick<JarGameTurn, 'id' | 'xuBiTrom' | 'session'>> &
  TurnCues;

const STAND_INS = [KNOWN_GIFTS.paperCrane, KNOWN_GIFTS.corgi].map(gift => ({
  a: gift.anh,
  k: gift.kimCuong,
}));

/** Draws one item; a positive exponent favours dear ones, a negative one cheap ones. */
function chonTheoTrongSo<Item extends BeadGift>(
  pool: readonly Item[],
  exponent: number,
  random: () => number,
): Item | undefined {
  const weights = pool.map(({ k }) => Math.max(1e-6, (Math.max(1, k) + 2) ** exponent));
  let rest = random() * weights.reduce((sum, weight) => sum + weight, 0);
  const isDrawn = (weight: number) => {
    rest -= weight;
    return rest <= 0;
  };
  return pool[weights.findIndex(isDrawn)] ?? pool.at(-1);
}

/**
 * Takes an item out of the pool for each of the server's beads: one of the same picture, or else a substitute,
 * which is never dearer than the bead. `missed` are the beads for which the pool has neither.
 */
function takeFor<Item extends BeadGift>(
  pool: Item[],
  { vienTacDong, muTrongSo }: JarGameTurn,
  random: () => number,
) {
  const taken: Item[] = [];
  const without = (beads: readonly JarBead[], choose: (bead: JarBead) => Item | undefined) =>
    beads.filter(bead => {
      const item = choose(bead);
      if (item) taken.push(...pool.splice(pool.indexOf(item), 1));
      return !item;
    });
  const unmatched = without(vienTacDong, ({ a }) => (a ? pool.find(({ url }) => url === a) : undefined));
  const missed = without(unmatched, bead => {
    const noDearer = pool.filter(({ k }) => k <= bead.k);
    return chonTheoTrongSo(noDearer, muTrongSo, random);
  });
  return { taken, missed };
}

const floorOf = ({ geometry }: Scene): number => extentOf(geometry.thanh).bottom - DAY_THANH;

/** The loot bunches round the claw's tip. */
function offsetInClaw(index: number): Point {
  const distance = index === 0 ? 0 : 9 + 5 * Math.sqrt(index);
  return [Math.cos(2.4 * index) * distance, 0.6 * Math.sin(2.4 * index) * distance];
}

export class TurnBeads {
  /** What steals took off this screen. */
  private tuiBiTromClient: BeadGift[] = [];
  private readonly world: JarWorld;
  private readonly now: () => number;

  constructor(world: JarWorld, now: () => number) {
    this.world = world;
    this.now = now;
  }

  emptyBag(): void {
    this.tuiBiTromClient = [];
  }

  /** Without a scene the jar is not shown. */
  take(turn: JarGameTurn, scene: Scene | null): StagedTurn {
    const { phe, ketQua, vienTacDong } = turn;
    if (phe === 'trom' && ketQua === 'thanh-cong') return { ...turn, ...this.steal(turn, scene) };
    if (phe === 'cuu' && ketQua !== 'qua-nang') return { ...turn, ...this.giveBack(turn, scene) };
    return { ...turn, soThucTe: vienTacDong.length };
  }

  private steal(turn: JarGameTurn, scene: Scene | null): TurnCues {
    const { taken: loot, missed } = takeFor(this.candidates(turn, scene), turn, this.world.random);
    // the screen has none for these yet: they are still on their way in
    for (const { a, k } of missed) this.world.forget({ url: a, k });
    for (const [index, bead] of loot.entries()) {
      this.world.forget(bead);
      this.tuiBiTromClient.push({ url: bead.url, k: bead.k });
      bead.treo = 0;
      bead.keoTrom = { offset: offsetInClaw(index) };
    }
    const forAll = (change: (bead: JarScreenBead) => void) => () => {
      loot.forEach(change);
      this.world.wake();
    };
    const khiKep = forAll(({ keoTrom, x, y }) => {
      keoTrom!.grip ??= { at: this.now(), start: [x, y] };
    });
    const removeLoot = forAll(bead => {
      bead.daBiAn = true;
    });
    const khiVao = () => {
      removeLoot();
      this.world.dropForgotten();
    };
    this.world.wake();
    return { soThucTe: loot.length, gap: this.middleOf(loot, scene), khiKep, khiVao, boQua: khiVao };
  }

  private candidates({ vienTacDong }: JarGameTurn, scene: Scene | null): JarScreenBead[] {
    const pool = this.world.vien.filter(bead => bead.mo === 0 && !bead.keoTrom && !bead.bayCuu);
    return pool.length === 0 && scene ? this.laySamples(vienTacDong, scene) : pool;
  }

  /** So that the claw finds something in a jar that is empty on this screen only. */
  private laySamples(beads: readonly JarBead[], scene: Scene): JarScreenBead[] {
    const { frame, geometry } = scene;
    const floor = floorOf(scene);
    return (beads.length === 1 ? [...beads, ...STAND_INS] : beads).map(({ a, k }, index) => {
      const x = geometry.giua + ((index % 3) - 1) * 34;
      const lift = Math.floor(index / 3) * 38;
      const bead = this.world.add({ url: a, k }, scene, r =>
        toScreen(frame, [x, Math.min(geometry.h - 90, floor - r / frame.s) - lift]),
      );
      bead.trong = true;
      bead.bay = false;
      return bead;
    });
  }

  private middleOf(beads: readonly JarScreenBead[], scene: Scene | null): Point {
    const { giua, h } = this.world.geometry;
    if (!scene || beads.length === 0) return [giua, 0.7 * h];
    const mean = (axis: 'x' | 'y') => beads.reduce((sum, bead) => sum + bead[axis], 0) / beads.length;
    return toJar(scene.frame, [mean('x'), mean('y')]);
  }

  private giveBack(turn: JarGameTurn, scene: Scene | null): TurnCues {
    const gifts = this.chooseReturned(turn);
    this.world.remember(gifts);
    const flights = scene ? gifts.map(gift => this.board(gift, scene)) : [];
    const khiTha = (index: number, from: Point) => {
      const flight = flights[index];
      if (!flight) return;
      const distance = Math.hypot(flight.to[0] - from[0], flight.to[1] - from[1]);
      flight.drop ??= { at: this.now(), from, durationMs: clamp(300 + 1.1 * distance, 450, 1400) };
      this.world.wake();
    };
    const boQua = () => {
      for (const index of flights.keys()) khiTha(index, [this.world.geometry.giua, -20]);
    };
    return { soThucTe: gifts.length, soTha: flights.length, khiTha, boQua };
  }

  /** The very beads that vanished from this screen come back first. */
  private chooseReturned(turn: JarGameTurn): BeadGift[] {
    const { taken, missed } = takeFor(this.tuiBiTromClient, turn, this.world.random);
    return [...taken, ...missed.map(({ a, k }) => ({ url: a, k }))].map(({ url, k }) => ({
      url: url ?? turn.anhQua,
      k: Math.max(1, k),
    }));
  }

  private board(gift: BeadGift, scene: Scene) {
    const { giua, nuaMieng, yMieng, yCo } = scene.geometry;
    const bead = this.world.add(gift, scene, () => toScreen(scene.frame, [giua, -40]));
    const spread = clamp(nuaMieng - bead.r / scene.frame.s, 6, 44);
    bead.bayCuu = { to: [giua + (2 * this.world.random() - 1) * spread, yMieng + 14], progress: -1 };
    // a load arrives as one lump, which would burst over the rim if it became solid in the neck
    bead.entryDepth = Math.max(0, floorOf(scene) - yCo - (2 * bead.r) / scene.frame.s);
    return bead.bayCuu;
  }
}
