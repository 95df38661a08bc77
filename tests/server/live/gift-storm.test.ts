import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { GIFTS, gift, type RoomMessage } from '../../stand-ins/webcast-frames.ts';
import { liveRoom } from '../../support/live-room.ts';
import { randomFrom } from '../../support/random.ts';

const STREAKS = 150;
/** A closing message that comes later than this after the last press counts as a gifting of its own. */
const LATEST_END_MS = 22_000;

interface Arrival {
  at: number;
  message: RoomMessage;
}

/** One viewer's streak with pauses and losses on the way, and how many units of it the room can know of. */
function giftStorm(viewer: string, random: () => number): { arrivals: Arrival[]; units: number } {
  const from = { id: viewer, nickname: `Viewer ${viewer}` };
  const total = 1 + Math.floor(random() * 30);
  const pause = () => (random() < 0.1 ? 8_500 + random() * 15_000 : random() * 3_000);
  const arrivals: Arrival[] = [];
  let at = random() * 60_000;
  let units = 0;
  for (let count = 1; count <= total; count++) {
    at += pause();
    if (random() < 0.3) continue; // this press never arrives
    arrivals.push({ at, message: gift(from, GIFTS.rose, { count, groupId: viewer }) });
    units = count;
  }
  const lastPress = arrivals.at(-1)?.at ?? at;
  at += pause();
  if (random() < 0.8 && at - lastPress < LATEST_END_MS) {
    arrivals.push({ at, message: gift(from, GIFTS.rose, { count: total, groupId: viewer, end: true }) });
    units = total;
  }
  return { arrivals, units };
}

for (let seed = 1; seed <= 8; seed++) {
  test(`no gift of a stormy room is lost or counted twice, seed ${seed}`, () => {
    const random = randomFrom(seed);
    const live = liveRoom();
    const storms = Array.from({ length: STREAKS }, (_, i) => giftStorm(String(i + 1), random));
    const arrivals = storms.flatMap(storm => storm.arrivals).sort((a, b) => a.at - b.at);

    let now = 0;
    for (const [i, { at, message }] of arrivals.entries()) {
      live.clock.tick(at - now);
      now = at;
      // The socket brings some of the last messages again, in front of the new one.
      const repeats = random() < 0.2 ? arrivals.slice(Math.max(0, i - 10), i) : [];
      live.send(...repeats.map(repeat => repeat.message), message);
    }
    live.pass(8);

    const counted = new Map<string, number>();
    for (const [name, event] of live.heard()) {
      if (name !== 'event') continue;
      const { userId, repeatCount = 0 } = event.meta;
      counted.set(String(userId), (counted.get(String(userId)) ?? 0) + repeatCount);
    }
    assert.deepEqual(
      storms.map((_, i) => counted.get(String(i + 1)) ?? 0),
      storms.map(storm => storm.units),
    );
  });
}
