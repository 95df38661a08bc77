/*
 * Tests the queue of big effects and the voices that thank donors, both on a fake clock, so
 * minutes pass at once and times can be compared exactly. openStage joins the two to a pretend
 * screen and loudspeaker that write down what happens and when. Tests without voices move time
 * with `tick`; those with voices await `pass`, because loading and speaking go through promises. A
 * card's time on the log includes 650 ms for closing.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { wait } from '../../../app/common/waiting.ts';
import { type BigEffect, EffectQueue } from '../../../app/public/chua-overlay/scenes/queue.ts';
import { Voices } from '../../../app/public/chua-overlay/sound/voices.ts';
import { FakeClock } from '../../support/fake-clock.ts';
import { randomFrom } from '../../support/random.ts';
import { karmaStrike, templeEffect } from '../../support/temple-overlay.ts';

const promotion = (ten: string) => templeEffect('danh-hieu', { ten });
/**
 * `doc` asks for the giver to be thanked aloud. `bac` sets how long the card stays: 3 keeps it for
 * 6500 ms, 2 for 4200.
 */
const ritual = (ten: string, bac = 3) => templeEffect('nghi-le', { ten, bac, doc: true });

/** The queue and the voices; `log` tells when each card came and went. */
function openStage({ voiceMs = 2000, voiceEnds = true, loadMs = 0 } = {}) {
  const clock = new FakeClock();
  const start = clock.now();
  // The queue and the voices read the pause through a function, so a test changes it during a run
  // by setting `isPaused` on this very object.
  const stage = {
    clock,
    isPaused: false,
    cards: 0,
    log: [] as string[],
    spoken: [] as string[],
    sounds: [] as number[],
    loading: new Set<AbortSignal>(),
    mostLoading: 0,
  };
  const time = () => clock.now() - start;
  const isPaused = () => stage.isPaused;
  const output = {
    sounds: ({ amThanh }: BigEffect) => amThanh,
    async loadVoice(url: string, { signal }: AbortController) {
      const name = new URLSearchParams(url.split('?')[1]).get('ten');
      // A load that is given up counts as finished. Without this, `loading` would never empty
      // after an abort and the highest number at once would come out too large.
      signal.onabort = () => stage.loading.delete(signal);
      stage.mostLoading = Math.max(stage.mostLoading, stage.loading.add(signal).size);
      if (loadMs > 0) await wait(loadMs, clock);
      stage.loading.delete(signal);
      if (name === 'refused') throw new Error('502');
      return { name, duration: voiceMs / 1000 };
    },
    playVoice({ name }: { name: string | null; duration: number }) {
      stage.spoken.push(`${time()} ${name}`);
      // A voice that never ends stands for playback that does not report its end; its promise
      // stays open for good.
      return voiceEnds ? wait(voiceMs, clock) : new Promise<void>(() => {});
    },
  };
  const voices = new Voices(clock, output, isPaused);
  const queue = new EffectQueue(clock, {
    isPaused,
    voices,
    sound: () => stage.sounds.push(time()),
    show(effect) {
      const name = 'ten' in effect ? effect.ten : effect.loai;
      // The failure comes before the log and the counter, so a broken scene leaves no trace in
      // either.
      if (name === 'broken') throw new Error('no scene');
      stage.log.push(`${time()} +${name}`);
      stage.cards++;
      return {
        close() {},
        merge: ({ xu }) => stage.log.push(`${time()} =${xu}`),
        remove() {
          stage.cards--;
          stage.log.push(`${time()} -${name}`);
        },
      };
    },
  });
  const fire = (...effects: BigEffect[]) => {
    for (const effect of effects)
      effect.loai === 'tao-nghiep' ? queue.nhanNghiep(effect) : queue.nhanHieuUng(effect);
  };
  // Reads the names back out of the log: only lines of arriving cards contain a plus sign, and the
  // name follows it.
  const shown = () => stage.log.flatMap(line => line.split('+').slice(1)).join(' ');
  return Object.assign(stage, { queue, voices, fire, shown });
}

test('each kind stays for its own time, and 650 ms more to close', () => {
  const cases: [BigEffect, number][] = [
    [promotion('An'), 6500],
    [templeEffect('nang-cap'), 6500],
    [templeEffect('xin-xam'), 6500],
    [templeEffect('nghi-le'), 6500],
    [templeEffect('nghi-le', { bac: 2 }), 4200],
    [templeEffect('xong-hua'), 4200],
    [templeEffect('cong-trinh'), 6500],
    [templeEffect('cong-trinh', { loiHua: 'Hát' }), 8000],
    [karmaStrike('Tèo', 50), 3400],
    [karmaStrike('Tèo', 100), 5600],
    [karmaStrike('Tèo', 5, 1501), 5600],
  ];
  for (const [effect, durationMs] of cases) {
    const { fire, clock, log } = openStage();
    fire(effect);
    clock.tick(60_000);
    // The second line of the log is the card leaving, such as "7150 -An", and parseInt reads the
    // time in front: 6500 + 650.
    assert.equal(Number.parseInt(log[1]!, 10), durationMs + 650, effect.loai);
  }
});

test('a full queue drops its oldest for a plain effect, and its last for a strike', () => {
  const { fire, clock, shown } = openStage();
  fire(
    karmaStrike('K', 100),
    ...[...'abcdefgh'].map(promotion),
    karmaStrike('L', 100),
    karmaStrike('M', 100),
  );
  clock.tick(120_000);
  // K is on air at once. Of the waiting promotions, a is lost to a later one and h to a strike,
  // while L and M go ahead of those that remain.
  assert.equal(shown(), 'K L M b c d e f g');
});

test('what an earlier LIVE has left goes, also the card on air, and nobody of it is thanked', async () => {
  const { fire, queue, voices, clock, shown, spoken, cards } = openStage();
  const of = (session: number, ten: string) => ({ ...ritual(ten), session });
  fire(of(1, 'An'), of(1, 'Bình'));
  await clock.pass(500);
  for (const waiting of [queue, voices]) waiting.drop(({ session }) => session === 1);
  await clock.pass(20_000);
  fire(of(2, 'Chi'));
  await clock.pass(20_000);
  // Chi arrives at 500 + 20000 = 20500 and is thanked 1200 ms after her card appears, at 21700.
  assert.deepEqual([shown(), spoken, cards], ['An Chi', ['21700 Chi'], 0]);
});

test('a strike cuts a ritual at once; the ritual plays again and its giver is thanked once', async () => {
  const { fire, clock, log, spoken } = openStage();
  fire(ritual('An'), promotion('Bình'));
  await clock.pass(2000);
  fire(karmaStrike('Tèo', 5));
  await clock.pass(60_000);
  // The strike stays for 3400 + 650 ms, from 2000 to 6050. The ritual then starts over with its
  // full 7150 ms instead of the rest, but the thanks given at 1200 are not repeated.
  assert.deepEqual(log.slice(0, 7), [
    '0 +An',
    '2000 -An',
    '2000 +Tèo',
    '6050 -Tèo',
    '6050 +An',
    '13200 -An',
    '13200 +Bình',
  ]);
  assert.deepEqual(spoken, ['1200 An']);
});

test("one viewer's small strikes add up on one card, which ends 2.8 s after the last", () => {
  const { fire, clock, log, sounds } = openStage();
  for (let strikes = 0; strikes < 5; strikes++) {
    fire(karmaStrike('Tèo', 2));
    clock.tick(200);
  }
  clock.tick(60_000);
  // Five strikes of 2 make 10. Each one restarts the countdown, so the card goes at 800 + 2800 +
  // 650 = 4250. The additions at 400 and 800 make no sound.
  assert.deepEqual(log, ['0 +Tèo', '200 =4', '400 =6', '600 =8', '800 =10', '4250 -Tèo']);
  assert.deepEqual(sounds, [0, 200, 600]);
});

test('a strike is not merged into a collapse, a closing card or the card of somebody else', () => {
  const { fire, clock, shown } = openStage();
  const waiting = karmaStrike('A', 2);
  fire(karmaStrike('A', 5, 1501), waiting, karmaStrike('A', 3), karmaStrike('B', 2));
  // The collapse takes 6250 ms and the waiting card of A 4050, after which B has been up for 3500
  // of its 3400 + 650. It is already closing, so the new strike needs a card of its own. The
  // strike of 3 has joined the waiting one of 2, hence 5.
  clock.tick(6250 + 4050 + 3500);
  fire(karmaStrike('B', 2));
  clock.tick(60_000);
  assert.deepEqual([shown(), waiting.xu], ['A A B B', 5]);
});

test('a pause takes the card off, also a closing one, and it plays again afterwards behind new strikes', () => {
  const stage = openStage();
  stage.fire(promotion('An'));
  stage.clock.tick(6600);
  stage.isPaused = true;
  stage.queue.yieldStage();
  stage.fire(karmaStrike('Tèo', 5));
  stage.clock.tick(10_100);
  stage.isPaused = false;
  stage.clock.tick(60_000);
  // The pause is lifted at 16700 without any signal to the queue, which notices at its own next
  // look, at 17000. An had only been closing, yet gets the full time again.
  assert.deepEqual(stage.log, ['0 +An', '6600 -An', '17000 +Tèo', '21050 -Tèo', '21050 +An', '28200 -An']);
});

test('a ritual is held for its voice, and the next effect waits for it, each for 30 s at most', async () => {
  const cases: [Parameters<typeof openStage>[0], string[]][] = [
    [{ voiceMs: 20_050 }, ['22150 -An', '22150 +Bình']],
    [{ voiceMs: 20_050, voiceEnds: false }, ['23950 -An', '23950 +Bình']],
    [{ voiceMs: 500_000 }, ['37150 -An', '67150 +Bình']],
  ];
  for (const [voice, expected] of cases) {
    const { fire, clock, log } = openStage(voice);
    fire(ritual('An'), promotion('Bình'));
    await clock.pass(100_000);
    assert.deepEqual(log.slice(1, 3), expected);
  }
});

test('voices that load slowly cost no ritual its card, and are fetched two at a time', async () => {
  // Two loads of 20 s at a time yield one voice every 10 s, but a ritual comes every 9 s. The
  // voices must fall behind, while each card of 7150 ms still fits before the next ritual.
  const stage = openStage({ loadMs: 20_000 });
  const names = Array.from({ length: 60 }, (_, number) => `viewer${number}`);
  for (const name of names) {
    stage.fire(ritual(name));
    await stage.clock.pass(9000);
  }
  await stage.clock.pass(60_000);
  assert.equal(stage.shown(), names.join(' '));
  assert.ok(stage.spoken.length > 30, `${stage.spoken.length} voices`);
  assert.deepEqual([stage.mostLoading, stage.loading.size], [2, 0]);
});

test('voices speak in turn, after a pause; the oldest of too many, a refused and an unwanted one are left out', async () => {
  const stage = openStage();
  stage.isPaused = true;
  for (const name of ['a', 'b', 'c', 'refused', 'e', 'f', 'g']) stage.voices.docQua(ritual(name, 1));
  stage.voices.docQua({ ...ritual('elsewhere'), amThanh: false });
  stage.voices.docQua({ ...ritual('small'), doc: false });
  await stage.clock.pass(1000);
  stage.isPaused = false;
  await stage.clock.pass(60_000);
  // The pause ends at 1000. Voices then follow 2300 ms apart: 2000 for speaking and 300 of
  // silence. b is dropped as the oldest still waiting, and the refused one costs no time between c
  // and e.
  assert.deepEqual(stage.spoken, ['1100 a', '3400 c', '5700 e', '8000 f', '10300 g']);
  assert.equal(stage.voices.dangDoc, false);
});

test('a scene that fails does not stop the queue', t => {
  t.mock.method(console, 'error', () => {});
  const { fire, clock, shown } = openStage();
  fire(promotion('broken'), promotion('An'));
  clock.tick(60_000);
  assert.equal(shown(), 'An');
});

test('an evening of effects and pauses never shows two cards, and ends with none', async () => {
  // The fixed seed makes the run the same each time, so a failure can be repeated.
  const random = randomFrom(20);
  const stage = openStage();
  const moves = [
    () => stage.fire(promotion('An')),
    () => stage.fire(ritual('Bình')),
    () => stage.fire(karmaStrike(random() < 0.5 ? 'A' : 'B', random() < 0.8 ? 5 : 900)),
    () => {
      stage.isPaused = random() < 0.3;
      if (stage.isPaused) stage.queue.yieldStage();
    },
  ];
  for (let step = 0; step < 2000; step++) {
    moves[Math.floor(random() * moves.length)]!();
    await stage.clock.pass(Math.floor(random() * 5000));
    // Yielding has to clear the stage at once, and nothing may come up during a pause, so the
    // limit is 0 then.
    assert.ok(stage.cards <= (stage.isPaused ? 0 : 1));
  }
  stage.isPaused = false;
  await stage.clock.pass(200_000);
  assert.equal(stage.cards, 0);
  // An idle queue shows an effect immediately, without the clock moving. This proves that the long
  // run has not left it stuck.
  stage.fire(promotion('last'));
  assert.match(stage.shown(), /last$/);
});
