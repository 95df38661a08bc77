/*
 * Checks when an item is read out and how long the voice keeps its card, with no sound made. play
 * joins the real Voice, Playback and Look to a fake clock and to speakers that write down what
 * they are asked to play and at which second of the item. A test decides with load when the
 * recording arrives or fails, moves the clock, often through pauseFor or heldUntil, and compares
 * the list or the held time.
 */
import assert from 'node:assert/strict';
import { mock, test } from 'node:test';
import { Look } from '../../../app/public/donate-overlay/play/look.ts';
import { Playback } from '../../../app/public/donate-overlay/play/playback.ts';
import { loiTrinhDuyet } from '../../../app/public/donate-overlay/voice/fallback-text.ts';
import type { Speakers } from '../../../app/public/donate-overlay/voice/speakers.ts';
import { Voice } from '../../../app/public/donate-overlay/voice/voice.ts';
import type { DonationItem, ThemeId } from '../../../app/types/donations.ts';
import { itemOf, packageOf, STARTED_AT } from '../../support/donation-packages.ts';
import { FakeClock } from '../../support/fake-clock.ts';

mock.method(console, 'warn', () => {});

/** An item on a page whose clock is 3 s ahead of the server's. Its recording comes when the test says so. */
function play(fields: Partial<DonationItem>, bo: ThemeId = 'velmora', canSay = true) {
  const clock = new FakeClock();
  const recording = Promise.withResolvers<AudioBuffer>();
  const heard: string[] = [];
  const note = (what: string, at: number) => heard.push(`${what} ${at.toFixed(2)}`);
  let item = itemOf({ tts: true, ...fields });
  const playback = new Playback({
    preview: false,
    now: () => clock.now() + 3000,
    ended() {},
    testEnded() {},
  });
  const speakers: Speakers = {
    open() {},
    now: () => playback.played(item) / 1000,
    loadVoice: () => recording.promise,
    loadCue: async () => ({ duration: 3 }) as AudioBuffer,
    playCue: (name, _recording, at) => note(name, at),
    duckBells: at => note('duck', at),
    playVoice: (_recording, at) => note('voice', at),
    canSay: () => canSay,
    say: () => note('browser', speakers.now()),
    setPaused() {},
    stop() {},
  };
  const look = new Look();
  const voice = new Voice(speakers, playback, look);
  const send = (patch: Partial<DonationItem> = {}) => {
    item = { ...item, ...patch };
    const state = packageOf(item, { serverNow: clock.now(), bo });
    // Theme and item are taken in before speak is called. Its promise is not awaited, because the
    // test settles the recording later.
    look.take(state);
    playback.take(state);
    void voice.speak();
  };
  send();
  return {
    clock,
    heard,
    voice,
    async load(seconds: number | null) {
      await clock.pass(0);
      if (seconds === null) recording.reject(new Error('no recording'));
      else recording.resolve({ duration: seconds } as AudioBuffer);
      await clock.pass(0);
    },
    async pauseFor(ms: number, meanwhile = async () => {}) {
      send({ paused: true, pausedAt: clock.now() });
      await meanwhile();
      clock.tick(ms);
      voice.sayIfDue();
      // send merges onto the last item, so the old pausedAt would stay. Moving the start by the
      // pause keeps the played time: 5 s played and 20 s paused go on from 5 s.
      delete item.pausedAt;
      send({ paused: false, startedAt: item.startedAt + ms });
    },
    /** Plays on until the voice lets the card go, and gives the played time. */
    heldUntil() {
      // Time goes in steps of 50 ms, so the result is exact to one step, and sayIfDue runs before
      // the hold is asked.
      for (voice.sayIfDue(); voice.hold.choGiong(item, playback.played(item)); voice.sayIfDue())
        clock.tick(50);
      return playback.played(item);
    },
  };
}

test('a pause takes nothing from a long message, which is spoken once', async () => {
  const show = play({});
  await show.load(20);
  show.clock.tick(5000);
  await show.pauseFor(20_000);
  // The voice starts at 0.05 s and lasts 20 s; 300 ms of rest bring the hold to 20,350.
  assert.deepEqual([show.heldUntil(), show.heard], [20_350, ['voice 0.05']]);
});

test('how long the voice holds the card', async () => {
  // With 90 s of voice the hold still ends 30 s after the item's own 12 s. The last item is
  // already 3 s old when the page first meets it, so 3000 means that it is not held.
  for (const [fields, theme, seconds, heldMs] of [
    [{ type: 'quiz' }, 'velmora', 2, 2350 + 5000 + 3500],
    [{}, 'velmora', 90, 12_000 + 30_000],
    [{ tts: false }, 'velmora', 2, 0],
    [{ tts: false, amount: 10_000, paidAmount: 100_000 }, 'chua', 2, 1250],
    [{ startedAt: STARTED_AT - 3000 }, 'chua', 20, 3000],
  ] as const) {
    const show = play(fields, theme);
    await show.load(seconds);
    assert.equal(show.heldUntil(), heldMs, JSON.stringify(fields));
  }
});

test('in the temple a voice waits for the bells, and a long one cuts in over them', async () => {
  const cues = ['mo 0.05', 'dai-hong-chung 0.50', 'dai-hong-chung 2.70', 'dai-hong-chung 4.90'];
  for (const [seconds, rest] of [
    [10, ['voice 6.10']],
    [15, ['duck 3.00', 'voice 3.00']],
    [40, ['duck 1.70', 'voice 1.70']],
  ] as const) {
    const show = play({ amount: 1_000_000 }, 'chua');
    // 40 gives a recording of 36 s. Begun at 1.70 and played over 40 s it ends at 41.70, and 300
    // ms of rest make 42 s, the longest hold in the table above.
    await show.load(seconds * 0.9);
    assert.deepEqual(show.heard, [...cues, ...rest]);
  }
});

test("a fetch that fails during a pause leaves the browser's voice waiting for its end", async () => {
  const show = play({ amount: 100_000 }, 'chua');
  await show.clock.pass(500);
  await show.pauseFor(60_000, () => show.load(null));
  assert.deepEqual(show.heard, ['chuong-nho 0.05']);
  assert.ok(show.heldUntil() > 8000);
  assert.deepEqual(show.heard, ['chuong-nho 0.05', 'browser 1.25']);
});

test("a late recording leaves the item to the browser's voice; without one, the card waits for it", async () => {
  for (const [canSay, heard] of [
    [true, 'browser 8.00'],
    [false, 'voice 20.05'],
  ] as const) {
    const show = play({}, 'velmora', canSay);
    // No recording has come yet: the browser speaks at 8 s, or, where it cannot, the hold gives up
    // at 20 s and the recording still starts after that.
    show.heldUntil();
    await show.load(2);
    assert.deepEqual(show.heard, [heard]);
  }
});

test('what arrives after the page was silenced makes no sound', async () => {
  for (const seconds of [2, null]) {
    const show = play({});
    show.voice.dungDoc();
    await show.load(seconds);
    show.heldUntil();
    assert.deepEqual(show.heard, []);
  }
});

test("the browser's text", () => {
  // Asterisks are dropped and runs of spaces closed up, so a message of asterisks counts as none.
  // A text that ends in … gets no full stop, and the rank Thí chủ is not said twice.
  for (const [fields, laChua, text] of [
    [{ message: '*** **' }, false, 'Minh Anh vừa ủng hộ 50.000 đồng. Cảm ơn bạn đã đồng hành!'],
    [
      { donorName: '***', message: 'hay  *** quá' },
      false,
      'Ẩn danh vừa ủng hộ 50.000 đồng, với lời nhắn: hay quá.',
    ],
    [
      { chucVu: 'Trụ trì', message: 'an…' },
      true,
      'Thí chủ Minh Anh, Trụ trì của chùa, vừa cúng dường 50.000 đồng, kèm lời nguyện: an…',
    ],
    [
      { chucVu: 'Thí chủ' },
      true,
      'Thí chủ Minh Anh vừa cúng dường 50.000 đồng. Công đức vô lượng, thiện tai thiện tai!',
    ],
  ] as const)
    assert.equal(loiTrinhDuyet(itemOf(fields), laChua), text);
});
