// Hours of donations through every fault at once. The overlay pages run their real playback logic.
import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { every } from '../../../app/common/timers.ts';
import { Playback } from '../../../app/public/donate-overlay/play/playback.ts';
import { TYPES } from '../../../app/server/donations/events.ts';
import { Refusal } from '../../stand-ins/cloud/service.ts';
import { clearRoad, DonationStage, type Road } from '../../support/donation-stage.ts';
import { randomFrom } from '../../support/random.ts';

/**
 * Each page looks at its playback only at this step, so an end can be reported up to 250 ms late.
 */
const FRAME_MS = 250;
const LATENCY_MS = 100;
const ACCOUNTS = ['an', 'binh'] as const;

/** An OBS source, whose clock counts from another moment. */
class Source {
  /**
   * In steady time of the stage's clock. Until then neither the heartbeat nor the frame runs,
   * though states from the server still reach the playback.
   */
  frozenUntil = 0;
  private connection = 0;
  private playback!: Playback;
  private readonly evening: Evening;
  private readonly name: string;
  private readonly clockErrorMs: number;

  constructor(evening: Evening, name: string, clockErrorMs: number) {
    this.evening = evening;
    this.name = name;
    this.clockErrorMs = clockErrorMs;
    this.reload();
    const { clock } = evening.stage;
    // Both timers are set once here and not in reload(), which would double them. They read the
    // current id and playback when they fire, so they carry on for the reloaded page.
    every(clock, 4000, name, () => this.isAwake && evening.stage.donate.heartbeat(this.id));
    every(clock, FRAME_MS, name, () => this.isAwake && this.frame());
  }

  get isAwake(): boolean {
    return this.evening.stage.clock.steady() >= this.frozenUntil;
  }

  /**
   * Acts as a page load does: the old id leaves, then a new id registers with a fresh Playback.
   * The first call comes from the constructor and unregisters an id, such as ahead-0, that was
   * never registered.
   */
  reload(): void {
    const { stage } = this.evening;
    stage.donate.unregister(this.id);
    this.connection++;
    // Taken after the count goes up and kept for this playback, so a report still under way at the
    // next reload carries ahead-1 and not ahead-2.
    const { id } = this;
    const playback = new Playback({
      preview: false,
      now: () => stage.clock.steady() + this.clockErrorMs,
      // stage.donate is looked up on arrival, so a report sent just before a restart lands on the
      // server that runs 100 ms later.
      ended: report => stage.clock.after(LATENCY_MS, () => stage.donate.ended(id, report)),
      testEnded: () => {},
    });
    this.playback = playback;
    stage.donate.register(id, {}, state => playback.take(state));
  }

  private get id(): string {
    return `${this.name}-${this.connection}`;
  }

  private frame(): void {
    const { item } = this.playback;
    if (item && !item.paused) this.evening.seen.add(item.id);
    this.playback.reportIfOver();
  }
}

class Evening {
  readonly stage = new DonationStage().start();
  readonly seen = new Set<string>();
  /** Every time a donation went on air. */
  readonly plays: string[] = [];
  /** Donations that were on air when the server was killed or the account changed. */
  readonly interrupted = new Set<string>();
  private readonly sources: Source[];
  private readonly random: () => number;

  constructor(seed: number) {
    this.random = randomFrom(seed);
    this.sources = [new Source(this, 'ahead', 3000), new Source(this, 'behind', -90_000)];
    this.watchAir();
  }

  /**
   * Each round runs one fault to its end between two waits, and a round begun before the end is
   * finished after it. Faults overlap only where onRoad combines them.
   */
  async play(minutes: number): Promise<void> {
    const { stage } = this;
    const end = stage.clock.steady() + minutes * 60_000;
    while (stage.clock.steady() < end) {
      if (this.random() < 0.6) stage.books[this.account].pay({ type: this.pick(TYPES) });
      await this.wait(20_000);
      await this.pick(this.faults)();
      await this.wait(20_000);
    }
  }

  private get account() {
    return this.stage.username ?? 'an';
  }

  /**
   * The arrows look up badRoad, pick and the others when called, because those fields are set
   * further down. A roll of 0.5 gives floor(0.5 × 9) = 4, the restart on a bad road.
   */
  private readonly faults = [
    () => this.onRoad(this.badRoad),
    () => this.onRoad(() => Promise.reject(new Error('Không kết nối được.'))),
    () => this.pause(),
    () => this.onRoad(this.badRoad, () => this.pause()),
    () => this.onRoad(this.badRoad, () => this.restart()),
    () => this.onRoad(this.badRoad, () => this.visitOtherAccount()),
    () => this.pick(this.sources).reload(),
    () => this.freeze(this.pick(this.sources)),
    () => this.stage.clock.jump(this.pick([11, -2, 60, -60]) * 60_000),
  ];

  /** Slow both ways; some requests are refused, and some answers are lost after the cloud has acted. */
  private readonly badRoad: Road = async (_route, reach) => {
    await this.sleep(this.random() * 4000);
    // One roll settles both faults. Below 0.15 the cloud is not reached, from there to 0.35 it has
    // acted but the answer is dropped, and above that the answer returns. After a 0.2 the server
    // sees a failure for something the cloud has done.
    const luck = this.random();
    if (luck < 0.15) throw new Refusal(503, 'Bảo trì.');
    const answer = reach();
    await this.sleep(this.random() * 6000);
    if (luck < 0.35) throw new Error('Máy chủ không trả lời.');
    return answer;
  };

  /**
   * The second fault begins up to 30 s into the bad road, which is cleared only when that fault is
   * over.
   */
  private async onRoad(road: Road, meanwhile?: () => unknown): Promise<void> {
    this.stage.road = road;
    await this.wait(30_000);
    await meanwhile?.();
    this.stage.road = clearRoad;
  }

  private async pause(): Promise<void> {
    this.stage.donate.controls({ paused: true });
    await this.wait(45_000);
    this.stage.donate.controls({ paused: false });
  }

  /**
   * Returns only once the source is awake again, so the next fault never meets a page that is
   * still frozen.
   */
  private async freeze(source: Source): Promise<void> {
    source.frozenUntil = this.stage.clock.steady() + this.random() * 60_000;
    while (!source.isAwake) await this.wait(2000);
  }

  /**
   * The item on air has to be read before the new start. After it, the watcher and the sources
   * must register again to receive anything from the new server.
   */
  private restart(): void {
    this.noteInterruption();
    this.stage.start();
    this.watchAir();
    for (const source of this.sources) source.reload();
  }

  private async visitOtherAccount(): Promise<void> {
    this.signIn(this.pick(['binh', null] as const));
    if (this.stage.username) this.stage.books.binh.pay();
    await this.wait(30_000);
    // Cleared here because onRoad would do so only after the return, and the rest of the visit
    // needs a working road.
    this.stage.road = clearRoad;
    await this.stage.clock.pass(70_000);
    this.signIn('an');
  }

  private signIn(username: DonationStage['username']): void {
    this.noteInterruption();
    this.stage.username = username;
  }

  private noteInterruption(): void {
    const { active } = this.stage.donate.state();
    if (active) this.interrupted.add(active.id);
  }

  /**
   * Counts changes of the active id, not states: a, a, null, a makes two plays of a. onAir begins
   * empty on each call, so a donation shown again after a restart counts twice and fails the test.
   */
  private watchAir(): void {
    let onAir: string | undefined;
    const watch = () =>
      this.stage.donate.register('watcher', { xemTruoc: true }, ({ active }) => {
        if (active && active.id !== onAir) this.plays.push(active.id);
        onAir = active?.id;
      });
    watch();
    const { donate, clock } = this.stage;
    every(clock, 4000, 'watcher', () => donate.heartbeat('watcher'));
  }

  private wait = (longestMs: number) => this.stage.clock.pass(Math.round(this.random() * longestMs));
  /**
   * Unlike wait, this does not move the clock. It resolves only while a wait elsewhere lets the
   * time pass.
   */
  private sleep = (ms: number) => new Promise<void>(wake => this.stage.clock.after(Math.round(ms), wake));
  private pick = <Item>(items: readonly Item[]): Item => items[Math.floor(this.random() * items.length)]!;
}

for (const seed of [1, 2, 3, 4])
  test(`no donation is lost or played twice (evening ${seed})`, async () => {
    const evening = new Evening(seed);
    const { stage, plays, seen, interrupted } = evening;
    await evening.play(150);

    const paid: string[] = [];
    for (const account of ACCOUNTS) {
      stage.username = account;
      // Gives each account three minutes on a clear road to settle what is still waiting or
      // unacknowledged.
      await stage.clock.pass(180_000);
      const book = stage.books[account].entries.map(({ event, status }) => `${event.id} ${status}`).sort();
      const owed = stage.books[account].entries.map(({ event }) => event.id);
      const expected = owed.map(id => `${id} ${interrupted.has(id) ? 'expired' : 'completed'}`).sort();
      assert.deepEqual(stage.history().sort(), book, `the history of ${account} is the cloud's book`);
      assert.deepEqual(book, expected, 'only what a kill or a change of account cut off is not completed');
      assert.equal(stage.donate.state().pendingAcks, 0);
      paid.push(...owed);
    }
    assert.deepEqual(plays.toSorted(), paid.toSorted(), 'each went on air exactly once');
    // An interrupted donation may have been cut off before a page had a frame of it, so it need
    // not have been seen.
    assert.deepEqual(
      paid.filter(id => !seen.has(id) && !interrupted.has(id)),
      [],
    );
    // A run with few donations or no interruption would pass the checks above and prove little.
    assert.ok(paid.length > 80 && interrupted.size > 0, 'the evening was a real test');
  });
