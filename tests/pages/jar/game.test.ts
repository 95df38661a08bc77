/*
 * Runs the jar's game without a page, in two halves. First the turn queue plays claw and flight
 * turns against a fake scenery that writes labels and cues to a log, with the time passed in by
 * hand. Then TurnBeads is tried on a real physics world, where a turn is taken and its cues are
 * called directly, in the order a run would give them or cut short. The two halves share just the
 * turns from the bench, so a failure points to either the staging or the beads.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { box } from '../../../app/common/box.ts';
import { type StagedTurn, TurnBeads } from '../../../app/public/likeboard/jar/game/beads-of-turn.ts';
import { ClawRun } from '../../../app/public/likeboard/jar/game/claw-run.ts';
import { FlightRun } from '../../../app/public/likeboard/jar/game/flight-run.ts';
import { TurnQueue } from '../../../app/public/likeboard/jar/game/turn-queue.ts';
import { OUTLINES } from '../../../app/public/likeboard/jar/shape/outlines.ts';
import type { JarGameTurn } from '../../../app/types/jar.ts';
import { beadsOf, countInGlass, run, turnOf, worldOf } from './bench.ts';

const nothing = () => {};

function openStage(jar = { ox: 100, oy: 1000, s: 1 }) {
  const log: string[] = [];
  const badge: number[] = [];
  const scenery = {
    ...{ burst: nothing, arm: nothing, aircraft: nothing, lightJar: nothing, shakeJar: nothing },
    label: (text: string) => log.push(text),
    clear: () => log.push('clear'),
    station: () => box(400, 500, 260, 322),
    measure: () => ({ line: box(330, 460, 420, 215), pageWidth: 1080 }),
  };
  const queue = new TurnQueue({
    // The run is built when its turn starts, and phe decides which: 'cuu' flies, anything else
    // uses the claw.
    start: turn => (turn.phe === 'cuu' ? new FlightRun(turn, jar, scenery) : new ClawRun(turn, jar, scenery)),
    showStolenCoins: coins => badge.push(coins),
  });
  const play = (fields: Partial<StagedTurn>) => {
    const cues = {
      khiKep: () => log.push('grip'),
      khiVao: () => log.push('home'),
      khiTha: (index: number) => log.push(`drop ${index}`),
    };
    queue.dien({ ...turnOf(), soThucTe: 2, ...cues, ...fields });
    // Advancing to 0 at once makes a turn start at time 0 if nothing else is playing, so the times
    // in the tests count from there.
    queue.advance(0);
  };
  return { queue, scenery, log, badge, play };
}

test('turns of every tier last their time and give their cues once, also across a stall', () => {
  const lengths = { trom: [4790, 4650, 4510, 4370], cuu: [4500, 4250, 4000, 3750] };
  const cues = {
    trom: ['grip', 'home', '🪝 Trộm 2 món · 1.208 xu!', 'clear'],
    cuu: ['drop 0', 'drop 1', '✈️ Trả lại 2 món · 1.208 xu!', 'clear'],
  };
  for (const phe of ['trom', 'cuu'] as const)
    for (const cap of [1, 2, 3, 4] as const) {
      const { queue, log, play } = openStage();
      play({ phe, cap, soTha: 2, tongXuTacDong: 1208 });
      const lengthMs = lengths[phe][cap - 1]!;
      // The jump from 0 to two milliseconds before the end is the stall: cues that fell into the
      // gap must still come, in order and once. The turn is busy until its last millisecond and
      // over exactly at its length.
      for (const now of [0, lengthMs - 2, lengthMs - 1]) queue.advance(now);
      assert.ok(queue.isBusy);
      queue.advance(lengthMs);
      assert.deepEqual([log, queue.isBusy], [cues[phe], false]);
    }
});

test('the claw closes exactly on its target; after a miss it carries nothing', () => {
  const { queue, log, play } = openStage();
  play({ ketQua: 'that-bai' });
  queue.advance(2000);
  // The jar stands at 100, 1000 at scale 1, so the grip at 320, 1300 lies 220 to the right of its
  // origin and 300 below.
  assert.deepEqual(queue.grip!.map(Math.round), [320, 1300]);
  queue.advance(9000);
  // Neither 'grip' nor 'home' is in the log, so a missed turn never tells the jar to give up a
  // bead.
  assert.deepEqual(log, ['💨 Gắp trượt — tay không!', 'clear']);
});

test('a jar that the aircraft never reaches gets its beads all the same', () => {
  // The jar stands at 5000 on a page 1080 wide. The drops must still be given before the scene is
  // cleared, or the beads would be lost.
  const { queue, log, play } = openStage({ ox: 5000, oy: 0, s: 1 });
  play({ phe: 'cuu', soTha: 2 });
  queue.advance(9000);
  assert.deepEqual(log, ['drop 0', 'drop 1', 'clear']);
});

test('turns wait for their scene, and the first that was not seen elsewhere is then played', () => {
  const { queue, log, badge } = openStage();
  for (const [index, id] of ['seen', 'new'].entries())
    queue.dien({ ...turnOf({ id, xuBiTrom: index + 1 }), soThucTe: 1, boQua: () => log.push(id) });
  queue.drop(({ id }) => id === 'seen');
  // The first advance comes after ten minutes, and the turn starts only then. At 604,000 it is
  // four seconds old, so it is still playing and has shown its label. The badge holds the 1 of the
  // dropped turn.
  for (const now of [600_000, 604_000]) queue.advance(now);
  assert.deepEqual([log, badge, queue.isBusy], [['seen', '🪝 Trộm 1 món · 1 xu!'], [1], true]);
});

test('six turns wait behind the playing one, and the badge never goes back to older news', () => {
  const { queue, badge, play } = openStage();
  const released: number[] = [];
  for (let xuBiTrom = 1; xuBiTrom <= 8; xuBiTrom++) play({ xuBiTrom, boQua: () => released.push(xuBiTrom) });
  // The first turn plays and seven more arrive, one too many for the six places. The oldest
  // waiting one, the second, is released.
  assert.deepEqual(released, [2]);
  for (const now of [10_000, 20_000]) queue.advance(now);
  queue.capNhatMatXu(0);
  for (let now = 30_000; queue.isBusy; now += 10_000) queue.advance(now);
  // The released turn puts 2 on the badge at once, so the first turn's 1 is old news when it ends.
  // The third brings 3. After the 0 from outside, the turns that were already waiting may not
  // change it.
  assert.deepEqual(badge, [2, 3, 0]);
});

test('a frame that throws ends its turn, not the game', t => {
  t.mock.method(console, 'error', nothing);
  const { queue, scenery, log, play } = openStage();
  play({ boQua: () => log.push('released') });
  play({ phe: 'cuu', ketQua: 'qua-nang' });
  // From here on the claw's turn throws in its next frame. The scene must be cleared and boQua
  // called, so the jar can settle that turn, before the flight behind it gets its time.
  scenery.station = () => assert.fail();
  for (const now of [0, 9000]) queue.advance(now);
  assert.deepEqual(log, ['clear', 'released', '😵 Quà bị trộm quá lớn — cần bậc cao hơn!', 'clear']);
});

function openJar(
  contents = [...beadsOf(2, 1, 'rose'), ...beadsOf(2, 699, 'swan')],
  geometry = OUTLINES.cute,
) {
  const world = worldOf(geometry);
  // The clock of the turns stands at 0, while held() runs the world at 9000, well after anything
  // timed from 0.
  const beads = new TurnBeads(world, () => 0);
  world.refill(contents);
  run(world, 4);
  return {
    world,
    take: (fields: Partial<JarGameTurn>) => beads.take(turnOf(fields), world.scene),
    /** On the screen, and remembered. */
    held() {
      // Three seconds let falling beads come to rest. The names are sorted, since just the
      // contents count, and both lists should agree: a difference means that a rebuilt jar would
      // show something else.
      run(world, 3, 9000);
      return [
        world.vien
          .map(({ url }) => url)
          .sort()
          .join(),
        world.huDu
          .map(({ a }) => a)
          .sort()
          .join(),
      ];
    },
  };
}

test('the beads that the server names are the ones that go and come back', () => {
  const { world, take, held } = openJar();
  take({ vienTacDong: [...beadsOf(2, 699, 'swan'), ...beadsOf(1, 1, 'rose')] }).khiVao!();
  assert.deepEqual(held(), ['rose', 'rose']);
  // The flight lets go of its bead at a point above the jar. Besides being counted, the rose must
  // have fallen inside the glass, hence the 2 from countInGlass.
  take({ phe: 'cuu', muTrongSo: 2, vienTacDong: beadsOf(1, 1, 'rose') }).khiTha!(0, [220, -300]);
  assert.deepEqual([...held(), countInGlass(world)], ['rose,rose', 'rose,rose', 2]);
});

test('the cues of a turn change nothing in a jar that was rebuilt meanwhile', () => {
  const { world, take, held } = openJar();
  const turn = take({ vienTacDong: beadsOf(1, 1, 'rose') });
  // The rebuild uses what the world remembers, and the stolen rose left that memory when the turn
  // was taken. The cues of the old turn must not take a second one.
  world.refill();
  turn.khiKep!();
  turn.khiVao!();
  assert.deepEqual(held(), ['rose,swan,swan', 'rose,swan,swan']);
});

test('a cheap steal never takes a dear gift in place of roses that are still in the air', () => {
  const roses = beadsOf(10, 1, 'rose');
  const { take, held } = openJar([...beadsOf(1, 29_999, 'universe'), ...roses]);
  take({ vienTacDong: roses }).khiVao!();
  const flight = take({ phe: 'cuu', vienTacDong: roses });
  // The array is built first, so the second steal is taken while the ten returned roses are still
  // with the flight. Releasing both must cancel them out and leave the gift worth 29,999 alone.
  for (const turn of [flight, take({ vienTacDong: roses })]) turn.boQua!();
  assert.deepEqual(held(), ['universe', 'universe']);
});

test('a stolen gift that this screen has never held takes no dear one with it', () => {
  const { take, held } = openJar(beadsOf(2, 29_999, 'universe'));
  // The named rose is not in the jar, and no other gift may go in its place.
  take({ vienTacDong: beadsOf(1, 1, 'rose') }).khiVao!();
  assert.deepEqual(held(), ['universe,universe', 'universe,universe']);
});

test('an empty jar gets samples for the claw, also the shallow cauldron', () => {
  const { world, take, held } = openJar([], OUTLINES.halloween);
  assert.equal(take({ vienTacDong: beadsOf(1, 1, 'rose') }).soThucTe, 1);
  // Called for the three seconds it runs, so that the samples have settled before they are
  // counted.
  held();
  assert.equal(countInGlass(world), 3);
});

test('a large return lands in the jar instead of bursting over its rim', () => {
  const world = worldOf();
  let now = 0;
  const load = turnOf({ phe: 'cuu', vienTacDong: [...beadsOf(60), ...beadsOf(4, 99)] });
  const turn = new TurnBeads(world, () => now).take(load, world.scene);
  // Beads and world read the same clock, moved on by 4 milliseconds a step, which is the 0.004
  // seconds given to the world. The index runs up to 1999, far beyond the 64 beads, so surplus
  // drops must add nothing.
  for (let index = 0; now < 8000; index++, now += 4) {
    turn.khiTha!(index, [155 + 2 * index, -500]);
    world.advance(0.004, { now, clawTip: null });
  }
  assert.equal(countInGlass(world), 64);
});

test('gifts that are stolen while still on their way in do not come back twice', () => {
  const { world, take, held } = openJar(beadsOf(1, 1, 'rose'));
  const swan = beadsOf(1, 699, 'swan');
  const blessing = take({ phe: 'cuu', ketQua: 'ban-phuoc', vienTacDong: swan });
  world.drop({ url: 'crane', k: 99 }, 2);
  const vienTacDong = [...swan, ...beadsOf(1, 99, 'crane'), ...beadsOf(1, 1, 'rose')];
  // The steal names the swan while the blessing still holds it, and one of two cranes just
  // dropped. Once both turns are released, just the other crane is left; the swan must not arrive
  // afterwards.
  for (const turn of [blessing, take({ vienTacDong })]) turn.boQua!();
  assert.deepEqual(held(), ['crane', 'crane']);
  take({ phe: 'cuu', vienTacDong }).boQua!();
  // Returning the same three gifts adds each of them once to the crane that stayed.
  assert.deepEqual(held(), ['crane,crane,rose,swan', 'crane,crane,rose,swan']);
});
