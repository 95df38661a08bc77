/*
 * Drives the engine through long runs of random steps and checks after each one that no clip is
 * lost, doubled or held back wrongly. The video, channels and rules are created once and shared by
 * all seeds, while each Show has its own stage. An act changes the engine and books in owed what
 * should come of it; look then reads the messages sent, and started, stopped and settle carry them
 * over into onAir and owed. That makes look the one way by which onAir changes, so it must run
 * before anything is compared.
 */
import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { gifts, overlayChannels, triggerRules, videos } from '../../../app/server/store/index.ts';
import type { PlaybackActivity, PlaybackStopped, QueueItem } from '../../../app/types/playback.ts';
import { Stage } from '../../support/engine-stage.ts';
import { randomFrom } from '../../support/random.ts';

gifts.upsertMany([{ id: '5655', name: 'Rose', diamond_count: 1, image_url: null }]);
const video = videos.create({ filename: 'a.webm', original_name: 'a.webm' });
const deck = overlayChannels.create('Deck', 'deck').id;
const channels = [deck, overlayChannels.getDefault()!.id, overlayChannels.create('Hai').id];
/**
 * Both rules answer to the same event type, and one is switched on and off during the show. The
 * number of clips owed for a gift is counted the same either way.
 */
const tied = ['stays', 'comes and goes'].map(name =>
  triggerRules.create({ name, event_type: 'gift', video_id: video.id, repeat_combo: true }),
);
/**
 * Upper limit of clips for one streak: a count that goes from 18 to 22 adds 20 - 18 = 2 clips, and
 * from then on nothing.
 */
const MOST_CLIPS = 20;

/** A show in which anything may happen at any moment, and what must hold all the while. */
class Show {
  /**
   * The stage is handed this same generator, so a seed stands for one fixed sequence of draws and
   * a failing run can be repeated.
   */
  readonly random: () => number;
  readonly stage: Stage;
  /**
   * By channel: the clip on air, as its start was announced.
   */
  readonly onAir = new Map<number, PlaybackActivity>();
  /** By event: the clips that are still to go on air. */
  readonly owed = new Map<number, number>();
  /** By event: the channel of a clip played by hand. */
  readonly byHand = new Map<number, number>();
  /**
   * By streak: the count last sent and when, for the streaks that may still go on.
   */
  readonly streaks = new Map<number, { count: number; at: number }>();
  /**
   * Numbers both streaks and clips. It only grows, so a finished streak's number never returns.
   */
  serial = 0;

  constructor(seed: number) {
    this.random = randomFrom(seed);
    this.stage = new Stage({ random: this.random });
    this.stage.engine.setLanLuot(false);
  }

  below = (limit: number): number => Math.floor(this.random() * limit);
  chance = (share: number): boolean => this.random() < share;
  /**
   * The list must not be empty: below(0) gives 0, and the exclamation mark would hide the
   * undefined item.
   */
  pick = <Item>(items: readonly Item[]): Item => items[this.below(items.length)]!;

  // What happens

  clip(manual: boolean, channelId = this.pick(channels)): QueueItem {
    // The million keeps these numbers apart from those that tagEvent gives to gifts, as both are
    // keys of owed.
    const eventId = 1_000_000 + ++this.serial;
    this.owed.set(eventId, 1);
    if (manual) this.byHand.set(eventId, channelId);
    const texts = { videoUrl: '/uploads/b.webm', videoName: 'b', eventType: 'follow', user: 'An' };
    return { ruleId: this.below(5), manual, channelId, eventId, volume: 100, eventValue: null, ...texts };
  }

  /** A message of a new or running streak, perhaps its last. */
  gift(): void {
    const { engine, clock } = this.stage;
    const at = clock.now();
    // A streak silent for more than 60 s is dropped, so that no later message is counted on top of
    // its old total.
    for (const [key, last] of this.streaks) if (at - last.at > 60_000) this.streaks.delete(key);
    // One entry is a new number, so with three running streaks a new one begins one time in four.
    const streak = this.pick([...this.streaks.keys(), ++this.serial]);
    const before = this.streaks.get(streak)?.count ?? 0;
    const count = before + 1 + this.below(4);
    const meta = { giftId: '5655', repeatCount: count, streak };
    const event = engine.tagEvent({ type: 'gift', value: 'Rose', user: 'An', meta });
    const added = Math.min(MOST_CLIPS, count) - Math.min(MOST_CLIPS, before);
    // Only the growth is owed. Once the count is past the limit this books 0, and any clip for the
    // event would then fail in settle.
    this.owed.set(event.eventId!, (this.owed.get(event.eventId!) ?? 0) + added);
    const isLast = this.chance(0.3);
    if (isLast) this.streaks.delete(streak);
    else this.streaks.set(streak, { count, at });
    if (isLast) engine.handleEvent(event);
    else engine.buocCombo(event);
  }

  page(): void {
    const channelId = this.pick(channels);
    const [room, page] = [`overlay:${channelId}`, `${this.pick(['first', 'second'])} of ${channelId}`];
    if (this.chance(0.5)) this.stage.open(room, page);
    else this.stage.close(channelId, page);
  }

  /** About the clip on air, or whatever plays. */
  report(): void {
    const { engine } = this.stage;
    const channelId = this.pick(channels);
    // Half of the reports, and all of them on an idle channel, name no play and so concern
    // whatever is playing.
    const playId = this.pick([this.onAir.get(channelId)?.playId, undefined]);
    if (this.chance(0.5)) engine.onPlaybackEnded(channelId, playId);
    else engine.setPlaybackDuration(channelId, this.pick([0, 3, 20, Number.NaN]), playId);
  }

  /** From a page that still had an earlier clip. */
  lateReport(): void {
    const clip = this.onAir.get(this.pick(channels));
    if (!clip) return;
    // The number lies 1 to 5 below the current one: with play 12 on air, the report is about 7 to
    // 11.
    this.stage.engine.onPlaybackEnded(clip.channelId, clip.playId - 1 - this.below(5));
    this.look();
    assert.equal(this.onAir.get(clip.channelId), clip, 'a late report changes nothing');
  }

  /**
   * Switching effects off is taken to end the running streaks, so the next gift must start under a
   * new number.
   */
  effects(): void {
    this.stage.engine.setEffectsEnabled(false);
    this.streaks.clear();
    this.stage.engine.setEffectsEnabled(true);
  }

  act(): void {
    const { engine, clock } = this.stage;
    const often = [
      () => engine.enqueueDefault(this.clip(this.chance(0.3))),
      () => this.gift(),
      () => this.report(),
      () => this.lateReport(),
      () => clock.tick(this.below(9000)),
    ];
    const seldom = [
      () => engine.playNow(deck, this.clip(true, deck)),
      () => triggerRules.setEnabled(tied[1]!.id, this.chance(0.5)),
      () => this.page(),
      () => engine.stop(this.pick(channels)),
      () => engine.boQuaClip(this.pick(channels)),
      () => engine.stopEvent(this.pick([...this.owed.keys(), 0])),
      () => engine.setPaused(this.chance(0.4)),
      () => engine.setLanLuot(this.chance(0.5)),
    ];
    const hardlyEver = [() => engine.boLuat(this.below(5)), () => engine.clearAll(), () => this.effects()];
    // The groups get 70, 27 and 3 percent of the acts. Sweeping steps such as clearAll come about
    // once in a hundred acts, which leaves queues time to build up.
    this.pick(this.chance(0.7) ? often : this.chance(0.9) ? seldom : hardlyEver)();
    this.look();
  }

  // What must hold

  look(): void {
    for (const { event, payload } of this.stage.take()) {
      if (event === 'playback-activity') this.started(payload);
      if (event === 'playback-stopped') this.stopped(payload);
    }
    // Checked after the whole batch, because between a stop and the start that follows it a
    // channel may rightly be idle.
    this.queuesGoOn();
  }

  /**
   * Clips on the deck and clips played by hand are bound neither by Pause nor by turns. As an
   * arrow function it can be passed to some() without losing this.
   */
  readonly isAutomatic = ({ channelId, eventId }: PlaybackActivity): boolean =>
    channelId !== deck && !this.byHand.has(eventId!);

  started(clip: PlaybackActivity): void {
    const { paused, lanLuot } = this.stage.engine.getControls();
    // Copied before the new clip is entered, or the clip would count as its own rival for the
    // turn.
    const others = [...this.onAir.values()];
    assert.ok(!this.onAir.has(clip.channelId), 'one clip at a time');
    assert.ok(!paused || !this.isAutomatic(clip), 'Pause holds it');
    assert.ok(!lanLuot || !this.isAutomatic(clip) || !others.some(this.isAutomatic), 'one turn at a time');
    this.onAir.set(clip.channelId, clip);
    this.settle(clip.eventId!);
  }

  stopped({ channelId, playId, eventId }: PlaybackStopped): void {
    // Without a play number the clip was dropped before it went on air, so its debt is settled
    // here. A clip with a number was settled when it started.
    if (playId === null) {
      if (eventId !== null) this.settle(eventId);
      return;
    }
    assert.equal(this.onAir.get(channelId)?.playId, playId, 'only what is on air ends');
    this.onAir.delete(channelId);
  }

  /**
   * Takes one clip off the debt of an event. An event that was never booked counts as 0 and fails
   * too.
   */
  settle(eventId: number): void {
    const left = this.owed.get(eventId) ?? 0;
    assert.ok(left > 0, 'no clip comes twice');
    this.owed.set(eventId, left - 1);
  }

  queuesGoOn(): void {
    const { paused, lanLuot } = this.stage.engine.getControls();
    // Only Pause or an automatic clip on another channel excuses a waiting queue, and neither
    // excuses the deck.
    const isHeld = paused || (lanLuot && [...this.onAir.values()].some(this.isAutomatic));
    for (const channelId of channels.filter(id => !this.onAir.has(id))) {
      const { cho } = this.stage.engine.trangThaiKenh(channelId);
      assert.ok(cho === 0 || (isHeld && channelId !== deck), 'an idle channel plays what waits');
    }
    if (paused) return; // a play by hand that waited when Pause cleared the picture waits on
    // A play by hand may wait only behind a clip on its own channel.
    for (const [eventId, channelId] of this.byHand) {
      assert.ok(!this.owed.get(eventId) || this.onAir.has(channelId), 'no turn holds a play by hand');
    }
  }
}

for (let seed = 1; seed <= 10; seed++) {
  test(`every clip of a stormy show goes on air once or is dropped, seed ${seed}`, () => {
    const show = new Show(seed);
    for (let i = 0; i < 1000; i++) show.act();
    // Under Pause the automatic clips would stay queued, and the loop below could end with clips
    // still owed.
    show.stage.engine.setPaused(false);
    do {
      // Ten minutes at a time let clips run out; look then takes them off onAir, without which the
      // loop could not end.
      show.stage.clock.tick(600_000);
      show.look();
    } while (show.onAir.size > 0);
    assert.deepEqual(
      [...show.owed].filter(([, left]) => left > 0),
      [],
    );
  });
}
