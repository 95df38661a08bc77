/*
 * Checks that SceneSwitches shows a scene for its time and then brings back the one from before,
 * with FakeObs at the other end. The table of scenarios and the random storms run through play,
 * which moves a mocked clock in tenths of a second and tells what went on air as text. Other tests
 * cover reconnects, refusals, renames, scene collections and a frozen OBS, some of them in real
 * time. They share one fake, one link and one SceneSwitches, so beforeEach brings back Chính and
 * empties the aired log.
 */
import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import { after, afterEach, before, beforeEach, mock, test } from 'node:test';
import { systemClock } from '../../../app/common/clock.ts';
import { doc, guiYeuCau, khiNoiDuoc, luuCauHinh, ngat } from '../../../app/server/obs/link.ts';
import { SceneSwitches, type SwitchOptions } from '../../../app/server/obs/scenes.ts';
import { FakeObs } from '../../stand-ins/obs.ts';
import { randomFrom } from '../../support/random.ts';
import { until } from '../../support/until.ts';

const fake = await FakeObs.start();
const aired: { scene: string; at: number }[] = [];

// The mocked timers move only the date.
const { chuyenCanh } = new SceneSwitches({ ...systemClock, steady: () => Date.now() });

before(async () => {
  fake.scenes.set('Vui', []);
  // Bound before the method is replaced, so the wrapper calls the original and not itself. The
  // fake's own switches on request pass through the wrapper too and are logged.
  const putOnAir = fake.putOnAir.bind(fake);
  fake.putOnAir = scene => {
    putOnAir(scene);
    aired.push({ scene, at: Date.now() });
  };
  luuCauHinh({ url: fake.url, bat: true });
  await until(() => doc().canhHienTai);
});

beforeEach(async () => {
  fake.fadeMs = 0;
  fake.preview = null;
  fake.delaysMs.SetCurrentProgramScene = 0;
  fake.delaysMs.GetSceneList = 0;
  fake.putOnAir('Chính');
  await settled();
  await settled(); // the scenes too, which the link asks for after a switch
  // Emptied last, because putting Chính on air above is logged as well.
  aired.length = 0;
});

afterEach(() => mock.timers.reset());

after(async () => {
  ngat();
  await fake.stop();
});

/** [second, scene, hold in seconds, options] */
type Switch = [at: number, scene: string, hold?: number, options?: SwitchOptions];

interface Scenario {
  /**
   * Holds are in seconds and start when OBS has answered. With answers 300 ms late, a switch at
   * 1.2 with a hold of 1 returns at 2.5.
   */
  switches: Switch[];
  /** "second scene" for every switch that reached OBS. */
  aired: string;
  /**
   * Length of a transition. A gift that comes during a return waits for its end: the return at 1
   * fades until 1.3, and the gift from 1.1 goes on air in the next step, at 1.4.
   */
  fadeMs?: number;
  /**
   * Delays the answer, not the switch itself, which is on air at once.
   */
  answerMs?: number;
  /** What stands ready in studio mode, and still does afterwards. */
  preview?: string;
  /**
   * Scenes put on air past SceneSwitches. The time times ten is compared exactly, so it has to
   * give a whole number.
   */
  byHand?: { at: number; scene: string }[];
}

/**
 * How some times come about: three holds of 5 end at 15. A combo that goes on at second 3 finds 7
 * seconds left and adds 2 × 5, so it ends at 20. With tran 5 and a hold of 2 at most 10 seconds
 * may lie ahead, so from second 1 the stay ends at 11. Switches go out one at a time: with answers
 * after 300 ms, gifts at 0, 0.1 and 0.2 air at 0, 0.3 and 0.6, and the return follows at 0.9 +
 * 0.1.
 */
const SCENARIOS: Record<string, Scenario> = {
  'three holds of a combo': { switches: [[0, 'Game', 5, { lan: 3 }]], aired: '0 Game, 15 Chính' },
  'a hold of 0 is the default, never for good': { switches: [[0, 'Game', 0]], aired: '0 Game, 10 Chính' },
  'a second rule shortens the stay and never becomes the way back': {
    switches: [
      [0, 'Game', 10],
      [2, 'Nghỉ', 4],
    ],
    aired: '0 Game, 2 Nghỉ, 6 Chính',
  },
  'a combo that goes on adds to the time left without a switch': {
    switches: [
      [0, 'Game', 10],
      [3, 'Game', 5, { lan: 2, noiTiep: true }],
    ],
    aired: '0 Game, 20 Chính',
  },
  'the stay ahead is capped': {
    switches: [
      [0, 'Game', 2],
      [1, 'Game', 2, { lan: 20, noiTiep: true, tran: 5 }],
    ],
    aired: '0 Game, 11 Chính',
  },
  'a refused switch changes nothing': {
    switches: [
      [0, 'Game', 3],
      [1, 'không có', 9],
    ],
    aired: '0 Game, 3 Chính',
  },
  'a lone switch to the scene on air': { switches: [[0, 'Chính', 1]], aired: '0 Chính' },
  'a chain that begins with the scene on air still comes back to it': {
    switches: [
      [0, 'Chính', 10],
      [2, 'Game', 5],
    ],
    aired: '0 Chính, 2 Game, 7 Chính',
  },
  'a gift while the return is still fading': {
    fadeMs: 300,
    switches: [
      [0, 'Game', 1],
      [1.1, 'Game', 1],
    ],
    aired: '0 Game, 1 Chính, 1.4 Game, 2.4 Chính',
  },
  'a switch that OBS answers only after the return fell due': {
    answerMs: 300,
    switches: [
      [0, 'Game', 1],
      [1.2, 'Nghỉ', 1],
    ],
    aired: '0 Game, 1.2 Nghỉ, 2.5 Chính',
  },
  'the same, refused': {
    answerMs: 300,
    switches: [
      [0, 'Game', 1],
      [1.2, 'không có', 1],
    ],
    aired: '0 Game, 1.5 Chính',
  },
  'an accepted and a refused switch, answered together after the return fell due': {
    answerMs: 300,
    switches: [
      [0, 'Game', 1],
      [1.2, 'Nghỉ', 1],
      [1.2, 'không có', 1],
    ],
    aired: '0 Game, 1.2 Nghỉ, 2.5 Chính',
  },
  'a scene chosen by hand after the return is where the next chain comes back to': {
    fadeMs: 300,
    switches: [
      [0, 'Game', 1],
      [3, 'Nghỉ', 1],
    ],
    byHand: [{ at: 2, scene: 'Game' }],
    aired: '0 Game, 1 Chính, 2 Game, 3 Nghỉ, 4 Game',
  },
  'a scene that is chosen just as a gift comes': {
    fadeMs: 300,
    byHand: [{ at: 0, scene: 'Nghỉ' }],
    switches: [[0.1, 'Game', 1]],
    aired: '0 Nghỉ, 0.4 Game, 1.4 Nghỉ',
  },
  'the same, chosen twice, which OBS never reports': {
    fadeMs: 300,
    byHand: [
      { at: 0, scene: 'Nghỉ' },
      { at: 0.1, scene: 'Nghỉ' },
    ],
    switches: [[0.2, 'Game', 1]],
    aired: '0 Nghỉ, 0.1 Nghỉ, 0.2 Game, 1.2 Nghỉ',
  },
  'a return that falls due while the next gift is on its way': {
    fadeMs: 200,
    answerMs: 300,
    switches: [
      [0, 'Game', 0.1],
      [0.1, 'Vui', 0.1],
      [0.2, 'Nghỉ', 0.1],
    ],
    aired: '0 Game, 0.3 Vui, 0.6 Nghỉ, 1 Chính',
  },
  'a stay that is shorter than the transitions of studio mode': {
    fadeMs: 1500,
    preview: 'Nghỉ',
    switches: [[0, 'Game', 1]],
    aired: '0 Game, 1.7 Chính',
  },
};

/** Whatever was on its way to OBS and back has arrived when this request is answered, and has been dealt with. */
async function settled(): Promise<void> {
  await guiYeuCau('GetVideoSettings');
  // setImmediate is not among the mocked timers, so this works while the clock stands still.
  await new Promise(resolve => setImmediate(resolve));
}

async function play({ switches, byHand = [] }: Scenario): Promise<string> {
  const start = Date.now();
  // 25 seconds, longer than the latest return in the table, at second 20.
  for (let tenths = 0; tenths < 250; tenths++) {
    for (const [at, ...call] of switches) {
      // Rounding puts the random times of the storms on a step. A refusal is swallowed here, since
      // its effect shows in the log.
      if (Math.round(at * 10) === tenths) chuyenCanh(...call).catch(() => {});
    }
    for (const { at, scene } of byHand) if (at * 10 === tenths) fake.putOnAir(scene);
    // Requests must arrive before the clock moves, and whatever the tick set off must be finished
    // before the next step. Otherwise the logged times would depend on the speed of the machine.
    await settled();
    mock.timers.tick(100);
    await settled();
  }
  return aired.map(({ scene, at }) => `${(at - start) / 1000} ${scene}`).join(', ');
}

for (const [name, scenario] of Object.entries(SCENARIOS)) {
  test(name, async () => {
    // The mocked date starts at the present, because SceneSwitches takes its steady time from
    // Date.now() and a start at 0 would throw it far back.
    mock.timers.enable({ apis: ['setTimeout', 'Date'], now: Date.now() });
    fake.fadeMs = scenario.fadeMs ?? 0;
    fake.delaysMs.SetCurrentProgramScene = scenario.answerMs ?? 0;
    fake.preview = scenario.preview ?? null;
    assert.equal(await play(scenario), scenario.aired);
    assert.equal(fake.preview, scenario.preview ?? null);
  });
}

for (let seed = 1; seed <= 30; seed++) {
  test(`after a storm of switches OBS shows its own scene again, seed ${seed}`, async () => {
    mock.timers.enable({ apis: ['setTimeout', 'Date'], now: Date.now() });
    // A fixed seed makes a failing storm repeatable.
    const random = randomFrom(seed);
    const pick = <Item>(items: Item[]): Item => items[Math.floor(random() * items.length)]!;
    fake.fadeMs = pick([0, 300, 700]);
    fake.delaysMs.SetCurrentProgramScene = pick([0, 100, 300]);
    const switches = Array.from({ length: 12 }, (): Switch => {
      const options = { lan: pick([1, 3]), noiTiep: random() < 0.4, tran: 20 };
      return [random() * 12, pick(['Game', 'Nghỉ', 'Chính', 'không có']), pick([0.3, 1, 2]), options];
    });
    // play does not read aired; the type asks for it. The last switch comes before second 12,
    // which leaves about 13 seconds for the way back.
    const story = await play({ switches, aired: '' });
    // The story becomes the failure message, so the order of scenes that led there can be read.
    assert.equal(fake.onAir, 'Chính', story);
  });
}

test('what stands ready in studio mode still does after two gifts in a row', async () => {
  fake.fadeMs = 100;
  fake.preview = 'Nghỉ';
  await Promise.all([chuyenCanh('Game', 0.2), chuyenCanh('Vui', 0.2)]);
  await until(() => fake.onAir === 'Chính');
  // Waited for separately, as the preview may be put back later than the scene.
  await until(() => fake.preview === 'Nghỉ');
});

test('a trigger scene is switched into once for every gift of a combo, one after the other', async () => {
  fake.scenes.set('FX · Hoa', []).set('FX · Tim', []);
  // Here lan 3 means three separate switches, while an ordinary scene gets one switch and a stay
  // three times as long.
  await Promise.all([chuyenCanh('FX · Hoa', 1, { lan: 3 }), chuyenCanh('FX · Tim'.normalize('NFD'), 0.2)]);
  await until(() => fake.onAir === 'Chính');
  assert.deepEqual(
    aired.map(({ scene }) => scene),
    ['FX · Hoa', 'FX · Hoa', 'FX · Hoa', 'FX · Tim', 'Chính'],
  );
  // Compares entries 1 to 3 with the one before each, so three gaps are checked; the return at the
  // end is not.
  for (const [index, { at }] of aired.slice(1, 4).entries()) assert.ok(at - aired[index]!.at >= 145);
});

test('a gift right after the handshake finds its way back too', async () => {
  // Holds back the scene list, so the gift comes while the link does not yet know which scene to
  // return to.
  fake.delaysMs.GetSceneList = 50;
  // khiNoiDuoc serves as the executor, which makes resolve the listener. It has to be registered
  // before the empty save below, which connects anew.
  const connected = new Promise<void>(khiNoiDuoc);
  luuCauHinh({});
  await connected;
  assert.equal(doc().canhHienTai, null);
  await chuyenCanh('Game', 0.2);
  await until(() => aired.length === 2);
  assert.equal(fake.onAir, 'Chính');
});

test('a first scene list that OBS refuses is asked for again', async () => {
  fake.refused.GetSceneList = 'OBS is not ready to perform the request.';
  fake.requests.length = 0;
  luuCauHinh({});
  // The refusal is lifted only after the new connection has made a request.
  await until(() => fake.requests.length > 0);
  delete fake.refused.GetSceneList;
  await chuyenCanh('Game', 0.2);
  await until(() => aired.length === 2);
  assert.equal(fake.onAir, 'Chính');
});

test('a return that fell due while OBS was still loading is made up for', async () => {
  await chuyenCanh('Game', 0.2);
  fake.refused.GetSceneList = fake.refused.SetCurrentProgramScene = 'OBS is not ready.';
  fake.requests.length = 0;
  luuCauHinh({});
  // Waits until the return has been tried and refused; lifting the refusal sooner would let the
  // first try succeed.
  await until(() => fake.requests.some(({ type }) => type === 'SetCurrentProgramScene'));
  delete fake.refused.GetSceneList;
  delete fake.refused.SetCurrentProgramScene;
  await until(() => fake.onAir === 'Chính');
});

test('a way back belongs to its scene collection', async () => {
  await chuyenCanh('Game', 0.3);
  // Kept so that the first collection can be reopened with the same scenes.
  const first = [...fake.scenes.keys()];
  fake.openCollection('Khác', ['Chính', 'Game', 'Vui'], 'Vui');
  await until(() => doc().canhHienTai === 'Vui');
  // The return from the first Game falls due in the wrong collection and must not happen there,
  // although a scene named Chính exists. This Game goes back to Vui, and the older return waits
  // until its own collection is open again.
  await chuyenCanh('Game', 0.5);
  await until(() => aired.length === 3);
  fake.openCollection('Chung', first, 'Game');
  await until(() => aired.length === 4);
  assert.deepEqual(
    aired.map(({ scene }) => scene),
    ['Game', 'Game', 'Vui', 'Chính'],
  );
});

test('a return that OBS refuses while it closes is made up for', async () => {
  fake.refused.SetCurrentProgramScene = 'OBS is not ready to perform the request.';
  await assert.rejects(chuyenCanh('Game', 0.1), /not ready/);
  delete fake.refused.SetCurrentProgramScene;
  await chuyenCanh('Game', 0.1);
  fake.refused.SetCurrentProgramScene = 'OBS is not ready to perform the request.';
  fake.requests.length = 0;
  await until(() => fake.requests.some(({ type }) => type === 'SetCurrentProgramScene'));
  // Lets the refusal be dealt with before it is lifted, so that the new connection has to make up
  // for the return.
  await settled();
  delete fake.refused.SetCurrentProgramScene;
  luuCauHinh({});
  await until(() => fake.onAir === 'Chính');
});

test('a gift whose scene is deleted while it is on air finds its way back', async () => {
  fake.scenes.set('Cũ', []);
  await chuyenCanh('Cũ', 0.3);
  fake.remove('Cũ');
  await until(() => fake.onAir === 'Chính');
});

test('a transition that OBS never reports to have ended does not hold up a later gift', async () => {
  mock.timers.enable({ apis: ['setTimeout', 'Date'], now: Date.now() });
  fake.announce('SceneTransitionStarted');
  await settled();
  mock.timers.tick(20_000);
  // Not awaited, because the hold passes only through the ticks below.
  void chuyenCanh('Game', 1);
  await settled();
  assert.equal(fake.onAir, 'Game');
  mock.timers.tick(1000);
  await settled();
  assert.equal(fake.onAir, 'Chính');
});

test('the way back follows a scene through its new names', async () => {
  fake.rename('Chính', 'Mới');
  await settled();
  assert.deepEqual([doc().canhHienTai, doc().danhSach.includes('Chính')], ['Mới', false]);
  mock.timers.enable({ apis: ['setTimeout', 'Date'], now: Date.now() });
  await chuyenCanh('Game', 5);
  // Renamed while Game is on air, so a way back stored as the plain name Mới would lead nowhere.
  // This also restores the name for later tests.
  fake.rename('Mới', 'Chính');
  await settled();
  mock.timers.tick(5000);
  await settled();
  assert.equal(fake.onAir, 'Chính');
});

for (const next of ['Game', 'Vui']) {
  test(`a switch that a frozen OBS does too late still comes back, with ${next} on air in the end`, async () => {
    mock.timers.enable({ apis: ['setTimeout', 'Date'], now: Date.now() });
    fake.fadeMs = 300;
    const thaw = fake.freeze();
    // The rejection is awaited from the start, before the clock moves, so it cannot surface as
    // unhandled.
    const failed = assert.rejects(chuyenCanh('Game', 2), /OBS không trả lời/);
    await new Promise(setImmediate);
    // Past the 5 seconds after which a request without an answer fails. The fake still holds the
    // switch and carries it out after the thaw, although the caller was told that it failed.
    mock.timers.tick(5500);
    await failed;
    if (next !== 'Game') void chuyenCanh(next, 2);
    await new Promise(setImmediate);
    thaw();
    await settled();
    assert.equal(fake.onAir, next);
    // Moves in steps, because the timer for the return may be set only after an answer has come
    // in.
    for (let seconds = 0; seconds < 4; seconds++) {
      mock.timers.tick(1000);
      await settled();
    }
    assert.equal(fake.onAir, 'Chính');
  });
}

test('a return that fell due without a line to OBS is made up for, unless another scene was chosen', async () => {
  for (const chosen of [null, 'Nghỉ']) {
    await chuyenCanh('Game', 0.2);
    ngat();
    // Longer than the hold of 0.2 seconds, so the return falls due while there is no link.
    await new Promise(resolve => setTimeout(resolve, 300));
    assert.equal(fake.onAir, 'Game');
    if (chosen) fake.putOnAir(chosen);
    luuCauHinh({});
    await until(() => doc().canhHienTai === (chosen ?? 'Chính'));
    // The return is settled by now, made up for or dropped in favour of the chosen scene. Choosing
    // Game by hand must not wake it again.
    fake.putOnAir('Game'); // by hand
    await settled();
    assert.equal(fake.onAir, 'Game');
    fake.putOnAir('Chính');
  }
});

test('a switch that never happened is no success', async () => {
  await assert.rejects(chuyenCanh(''), /Chưa chọn cảnh/);
  // Leaves no link behind, and beforeEach needs one, so this test has to stay last.
  ngat();
  await assert.rejects(chuyenCanh('Game'), /Chưa kết nối OBS/);
  await assert.rejects(chuyenCanh('FX · Hoa', 1, { lan: 2 }), /Chưa kết nối OBS/);
});
