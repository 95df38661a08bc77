/*
 * Plays real sounds on the speaker page in a browser and checks what is heard and what is reported
 * back. Tests send play, pause, resume and stop events over the bench's socket; the page's reports
 * gather in one list that is emptied before each test. An ear on the page's audio elements records
 * position and volume at each change of volume. A test must open the speaker before it plays
 * anything, because events are not kept for pages that join later.
 */
import assert from 'node:assert/strict';
import { writeFileSync } from 'node:fs';
import { after, beforeEach, type TestContext, test } from 'node:test';
import express from 'express';
import type { Page } from 'playwright-core';
import type { PlaySoundMessage } from '../../../app/types/playback.ts';
import { dataRoot } from '../../support/data-folder.ts';
import { openEverydayBrowser } from '../../support/everyday-browser.ts';
import { ffmpeg } from '../../support/ffmpeg.ts';
import { openBench } from '../../support/page-bench.ts';
import { setScreen } from '../../support/sleeping-phone.ts';
import { toneMessage, toneWav } from '../../support/tone.ts';
import { until } from '../../support/until.ts';

const bench = await openBench('shared', 'loa-may');
after(() => bench.close());
writeFileSync(`${dataRoot}/tone.wav`, toneWav(4));
writeFileSync(`${dataRoot}/broken.wav`, 'no sound');
/**
 * One second of sound, written to the output and cut to its first quarter: the file begins as
 * valid FLAC and then breaks off.
 */
const flac = ffmpeg(...'-f lavfi -i sine=d=1 -f flac -'.split(' '));
writeFileSync(`${dataRoot}/damaged.flac`, flac.subarray(0, flac.length / 4));
// another program holds it
bench.app.get('/uploads/locked.wav', (req, res) => void res.sendStatus(req.method === 'HEAD' ? 200 : 500));
bench.app.get('/uploads/silent.wav', () => {}); // never answers
// Mounted last, because Express takes the first handler that fits and the special files above must
// not be looked up on disk.
bench.app.use('/uploads', express.static(dataRoot));

/**
 * Everything the pages report, in order of arrival, with the event's name added to its fields.
 */
const told: { event: string; slotId?: number; duration?: number; playId?: number }[] = [];
bench.io.on('connection', socket => socket.onAny((event, payload) => told.push({ event, ...payload })));
const toldOf = (name: string, playId = 1) =>
  told.filter(({ event, playId: id }) => event === name && id === playId);
const hasEnded = (playId = 1) => toldOf('sound-ended', playId).length > 0;

/**
 * Reaches every connected page. The message defaults to slot 7 and play 1, and a test names only
 * what differs.
 */
const play = (fields: Partial<PlaySoundMessage> = {}) => bench.io.emit('play-sound', toneMessage(fields));

interface Heard {
  paused: boolean;
  /** Position and volume whenever the volume is set. */
  steps: [number, number][];
}

/** Opens the speaker page with an ear on every audio element that it makes. */
async function openSpeaker(t: TestContext): Promise<Page> {
  const page = await bench.open('/loa-may/');
  t.after(() => page.close());
  // Only elements made after this point are heard, so it has to run before the first sound is
  // played.
  await page.evaluate(() => {
    const heard: { audio: HTMLAudioElement; steps: [number, number][] }[] = [];
    const RealAudio = window.Audio;
    window.Audio = class extends RealAudio {
      readonly steps: [number, number][] = [];
      constructor() {
        super();
        heard.push({ audio: this, steps: this.steps });
      }
      /**
       * The getter is needed beside the setter: a property overridden with a setter alone would
       * read as undefined.
       */
      override get volume() {
        return super.volume;
      }
      override set volume(volume) {
        // The position is noted along with the volume, which later shows where in the file
        // something was audible.
        this.steps.push([this.currentTime, volume]);
        super.volume = volume;
      }
    };
    Object.assign(window, {
      // Audio elements cannot be passed from the page to the test, so only plain values leave it.
      heard: () => heard.map(({ audio, steps }) => ({ paused: audio.paused, steps })),
    });
  });
  // The speaker is ready once it has joined; what is emitted earlier would be lost.
  await until(() => told.some(({ event }) => event === 'join-loa-may'));
  return page;
}

const heardOn = (page: Page): Promise<Heard[]> =>
  page.evaluate(() => (window as unknown as { heard(): Heard[] }).heard());

beforeEach(() => {
  // Emptied in place, because the socket handler and the helpers all hold this same list.
  told.length = 0;
});

test('a trimmed piece rises, plays to its end and tells both', async t => {
  const page = await openSpeaker(t);
  // The master volume of 50 % and the sound's own 80 % multiply to 0.4, the highest volume
  // expected below.
  bench.io.emit('master-volume', { volume: 50 });
  play({ startMs: 1000, endMs: 2000, fadeInMs: 300, fadeOutMs: 300, volume: 80 });
  await until(() => hasEnded());
  // The first entry is the speaker's joining. The duration is that of the piece, 2000 - 1000 ms =
  // 1 second, not of the file.
  assert.deepEqual(told.slice(1), [
    { event: 'sound-duration', slotId: 7, duration: 1, playId: 1 },
    { event: 'sound-ended', slotId: 7, playId: 1 },
  ]);
  const [{ steps, paused }] = (await heardOn(page)) as [Heard];
  assert.equal(paused, true);
  assert.equal(Math.max(...steps.map(([, volume]) => volume)), 0.4);
  // Leaves out the steps before the jump to the start of the piece and the silent ones.
  const played = steps.filter(([position, volume]) => position > 0 && volume > 0);
  assert.ok(
    played.every(([position]) => position >= 1 && position <= 2),
    `${played}`,
  );
  for (const [position, volume] of played) {
    // The volume follows the nearer edge: at 1.15 s it is 0.15 / 0.3 = half of 0.4, so 0.2. The
    // minimum with 1 covers the level middle.
    const edge = Math.min(1, (position - 1) / 0.3, (2 - position) / 0.3);
    assert.ok(Math.abs(volume - 0.4 * edge) < 0.02, `${volume} at ${position}`);
  }
});

test('behind other pages, whose timers are slow, a sound still rises, resumes and stops in time', async t => {
  const page = await openSpeaker(t);
  // Imitates a background tab: the page counts as hidden and its intervals fire once a minute. A
  // fade of 100 ms that relied on them would not get done in time.
  await page.evaluate(() => {
    const ownInterval = window.setInterval;
    Object.defineProperty(document, 'hidden', { value: true });
    Object.assign(window, { setInterval: (run: () => void) => ownInterval(run, 60_000) });
  });
  // The last volume set on the first sound, or undefined while there is none.
  const latest = async () => (await heardOn(page))[0]?.steps.at(-1)?.[1];
  play({ fadeInMs: 100, lap: true });
  await until(async () => (await latest()) === 1);
  bench.io.emit('pause-sound', { playId: 1, fadeMs: 100 });
  await until(async () => (await heardOn(page))[0]!.paused);
  await until(() => page.workers().length === 0); // a paused sound needs no clock
  bench.io.emit('resume-sound', { playId: 1, fadeMs: 100 });
  await until(async () => (await latest()) === 1);
  bench.io.emit('stop-sound', { playId: 1, fadeMs: 100 });
  await until(async () => (await heardOn(page))[0]!.paused);
});

test('after one click, for which it asks, a tab plays from behind others', async t => {
  const browser = await openEverydayBrowser();
  t.after(() => browser.close());
  const speaker = await browser.open(`${bench.url}/loa-may/`);
  const says = (text: string) => until(() => speaker.evaluate(`document.body.innerText.includes('${text}')`));
  await until(() => told.some(({ event }) => event === 'join-loa-may'));
  // Browsers refuse sound to a tab without a click, so the page first has to ask for one and then
  // confirm that it can be heard.
  await says('bấm vào trang này một lần');
  await speaker.click(100, 100);
  await says('kêu ở đây');
  // Opening another tab pushes the speaker into the background, and the check of document.hidden
  // makes sure of it before the sound is sent.
  await browser.open('about:blank');
  await until(() => speaker.evaluate('document.hidden'));
  play({ endMs: 300 });
  await until(() => hasEnded());
  assert.equal(toldOf('sound-duration').length, 1);
});

test('what a hidden page cannot load is over after a while, and does not start when somebody looks', async t => {
  const page = await openSpeaker(t);
  await page.clock.install();
  await setScreen(page, false);
  const waiting = { soundUrl: '/uploads/silent.wav' };
  // Counts the audio elements made, so the clock is moved only after the page has begun to load
  // the sound.
  const isAskedFor = (count: number) => until(async () => (await heardOn(page)).length === count);
  play(waiting);
  await isAskedFor(1);
  // After 7.9 seconds the page still waits and after 8.1 it has given up, which puts the limit
  // between the two.
  await page.clock.runFor(7900);
  assert.equal(hasEnded(), false);
  await page.clock.runFor(200);
  await until(() => hasEnded());
  play({ ...waiting, playId: 2 });
  await isAskedFor(2);
  // The second sound is still within its waiting time when the third one starts to play.
  await page.clock.runFor(2000);
  play({ playId: 3 });
  await until(() => toldOf('sound-duration', 3).length === 1);
  await setScreen(page, true);
  // Once somebody looks, the sound that never loaded is ended and not started late, while the one
  // that is playing goes on.
  await until(() => hasEnded(2));
  assert.equal(hasEnded(3), false);
});

test('a loop tells every round and goes on until it is stopped', async t => {
  const page = await openSpeaker(t);
  play({ startMs: 1000, endMs: 1300, lap: true });
  await until(() => toldOf('sound-duration').length >= 3);
  // 1.3 - 1 is not exactly 0.3 in floating point, hence the small tolerance.
  assert.ok(toldOf('sound-duration').every(({ duration }) => Math.abs(duration! - 0.3) < 1e-6));
  bench.io.emit('stop-sound', { playId: 1, fadeMs: 100 });
  await until(async () => (await heardOn(page))[0]!.paused);
  // A loop that is stopped reports no end; only its rounds were told.
  assert.equal(hasEnded(), false);
});

test('a sound paused before its file has loaded waits for the resume', async t => {
  const page = await openSpeaker(t);
  play({ endMs: 500 });
  // Sent right behind the play event, so the pause arrives while the file is still loading.
  bench.io.emit('pause-sound', { playId: 1, fadeMs: 0 });
  await until(() => toldOf('sound-duration').length === 1);
  await until(async () => (await heardOn(page))[0]!.paused);
  assert.equal(hasEnded(), false);
  bench.io.emit('resume-sound', { playId: 1, fadeMs: 50 });
  await until(() => hasEnded());
  // The duration is told twice, once when the file has loaded and again on the resume, each time
  // for the full half second.
  assert.deepEqual(
    toldOf('sound-duration').map(({ duration }) => duration),
    [0.5, 0.5],
  );
});

test('only the chosen piece is ever heard', async t => {
  const page = await openSpeaker(t);
  const heardWhere = async () => (await heardOn(page)).flatMap(({ steps }) => steps.map(([at]) => at));
  play({ startMs: 3000 });
  // Even with a fade of 500 ms nothing may be heard, since there was no sound to fade yet. All
  // recorded positions stay at 0, before the jump to the piece.
  bench.io.emit('stop-sound', { playId: 1, fadeMs: 500 }); // before the file has loaded
  await until(async () => (await heardOn(page))[0]?.paused);
  assert.ok((await heardWhere()).every(at => at === 0));

  play({ playId: 2, startMs: 3500 });
  await until(() => toldOf('sound-duration', 2).length === 1);
  // The fade is far longer than the rest of the file, so the sound reaches its end before the fade
  // does.
  bench.io.emit('pause-sound', { playId: 2, fadeMs: 60_000 });
  await until(async () => (await heardOn(page))[1]!.paused); // it ran out while it faded
  bench.io.emit('resume-sound', { playId: 2, fadeMs: 50 });
  await until(() => hasEnded(2));
  // Covers both sounds: after the resume, playback must not restart from the beginning of the
  // file. Position 0 is allowed as the state before the jump.
  assert.ok((await heardWhere()).every(at => at === 0 || at >= 3.5));
});

test('two presses of a tile sound together; stopping all ends both without a report', async t => {
  const page = await openSpeaker(t);
  play();
  play({ playId: 2 });
  await until(() => toldOf('sound-duration', 2).length === 1);
  assert.deepEqual(
    (await heardOn(page)).map(({ paused }) => paused),
    [false, false],
  );
  bench.io.emit('stop-all-sounds');
  await until(async () => (await heardOn(page)).every(({ paused }) => paused));
  // The stop came from outside, so neither sound may be reported as played to its end.
  assert.equal(hasEnded() || hasEnded(2), false);
});

test('a sound that outlives the server can still be stopped', async t => {
  const page = await openSpeaker(t);
  play({ lap: true });
  await until(() => toldOf('sound-duration').length === 1);
  // Same play number, different slot: the newcomer must not make the page lose track of the loop
  // that still runs, or nothing could stop that one any more.
  play({ slotId: 8 }); // the next run of the server counts from 1 again
  await until(() => toldOf('sound-duration').length === 2);
  bench.io.emit('stop-all-sounds');
  await until(async () => (await heardOn(page)).every(({ paused }) => paused));
});

test('only a file that cannot be played is called unreadable; whatever fails is over at once', async t => {
  const page = await openSpeaker(t);
  await page.evaluate(() => {
    // The original play is kept first, since the replacement calls it for all other files.
    const { play } = HTMLMediaElement.prototype;
    const refusal = new DOMException('no click yet', 'NotAllowedError');
    HTMLMediaElement.prototype.play = function () {
      // The tone is a good file, but its start is refused as if nobody had clicked yet. That must
      // not be blamed on the file.
      return this.src.includes('tone') ? Promise.reject(refusal) : play.call(this);
    };
  });
  const unreadable = () => told.filter(({ event }) => event === 'sound-loi').map(({ slotId }) => slotId);
  // The slot is the index in this list, which makes the reports below readable: 3 is broken.wav
  // and 4 is damaged.flac.
  for (const [index, name] of ['tone.wav', 'gone.wav', 'locked.wav', 'broken.wav', 'damaged.flac'].entries())
    play({ playId: index + 1, slotId: index, soundUrl: `/uploads/${name}` });
  await until(() => unreadable().length === 2);
  assert.ok([1, 2, 3, 4, 5].every(hasEnded));
  // The refused, the missing and the locked file end as well but are not called unreadable.
  // Sorting is needed because the two reports may come in either order.
  assert.deepEqual(unreadable().sort(), [3, 4]);
});

test('a start behind the end plays from the beginning', async t => {
  await openSpeaker(t);
  // A start of 9000 ms lies behind the end of 400 ms, so it is dropped and the piece runs from 0
  // to 0.4 seconds.
  play({ playId: 2, startMs: 9000, endMs: 400 });
  await until(() => hasEnded(2));
  assert.deepEqual(
    toldOf('sound-duration', 2).map(({ duration }) => duration),
    [0.4],
  );
  // Joining, duration and end are all that may be reported, so no error was sent along.
  assert.equal(told.length, 3);
});
