/*
 * Sends room messages as frames into a live room and checks the events that come out, in their
 * order. `heard` hands over what was told since it was last called, so a bare call to it clears
 * the slate before the part that matters. The room remembers message ids, viewers, levels and
 * entries between messages, and most tests send a first message to set this memory and a later one
 * to see its effect.
 */
import assert from 'node:assert/strict';
import { join } from 'node:path';
import { DatabaseSync } from 'node:sqlite';
import { test } from 'node:test';
import * as wire from '../../stand-ins/webcast-frames.ts';
import { dataRoot } from '../../support/data-folder.ts';
import { liveRoom } from '../../support/live-room.ts';

const AVATAR = 'https://pictures.test/lan.webp';
const lan = { ...wire.LAN, avatar: AVATAR };
const minh = { id: '7000000000000000002', nickname: 'Minh', displayId: 'minh.test' };
const { rose, heartMe } = wire.GIFTS;

type Told = ReturnType<ReturnType<typeof liveRoom>['heard']>;
const names = (told: Told) => told.map(([name]) => name);
/**
 * An event without a text is passed through whole, so that an unexpected one spoils the comparison
 * instead of vanishing.
 */
const comments = (told: Told) =>
  told.map(([, payload]) => (payload && 'text' in payload ? payload.text : payload));

test('a message is taken once, whichever frame brings it again', () => {
  const live = liveRoom();
  const [first, second] = [wire.chat(lan, 'một'), wire.chat(lan, 'hai')];
  live.send(first);
  live.send(first, second);
  // Resetting the session must not forget the message ids: 'hai' is sent again right after it and
  // may not be told a second time.
  live.room.resetSession();
  live.send(second);
  // An id of '0' identifies nothing. Were it remembered, the second of these two would be lost as
  // a repeat.
  live.send(wire.chat(lan, 'không số', { msgId: '0' }), wire.chat(lan, 'không số', { msgId: '0' }));
  assert.deepEqual(comments(live.heard()), ['một', 'hai', 'không số', 'không số']);

  // Had the history message left its id behind, the fresh one with the same id would be swallowed.
  live.send(wire.chat(lan, 'cũ', { msgId: 77n, isHistory: true }));
  live.send(wire.chat(lan, 'mới', { msgId: 77n }));
  assert.deepEqual(comments(live.heard()), ['mới'], 'history is dropped without remembering its id');

  // The memory holds 5000 ids. With 77 and these 4,999 it is just full, so 77 is still known; one
  // message more pushes out the oldest, and 77 is taken as new. The empty chats tell nothing
  // themselves.
  live.send(...Array.from({ length: 4_999 }, () => wire.message('WebcastChatMessage', {})));
  live.send(wire.chat(lan, 'mới', { msgId: 77n }));
  assert.deepEqual(live.heard(), []);
  live.send(wire.message('WebcastChatMessage', {}));
  live.send(wire.chat(lan, 'sau 5000 tin', { msgId: 77n }));
  assert.deepEqual(comments(live.heard()), ['sau 5000 tin']);
});

test('a broken message or a failing listener costs nobody else a gift', t => {
  t.mock.method(console, 'error', () => {});
  const live = liveRoom();
  // Throws at each step of a streak. The step's gift must nevertheless be counted later.
  live.events.on('combo-buoc', () => {
    throw new Error('database is full');
  });
  const broken = { ...wire.chat(lan, ''), payload: new Uint8Array([0x0a, 0xff]) };
  // The unreadable message stands between two good gifts, so that giving up on the frame would
  // cost Minh's.
  live.send(wire.gift(lan, rose, { count: 2, groupId: 1 }), broken, wire.gift(minh, heartMe));
  // Lan's streak has no end and is counted only when time closes it. This is why Minh, who was
  // sent last, comes first.
  live.pass(8);
  const gifts = live
    .heard()
    .flatMap(([name, event]) => (name === 'event' ? [[event.user, event.meta.repeatCount]] : []));
  assert.deepEqual(gifts, [
    ['Minh', 1],
    ['Lan', 2],
  ]);
});

test('only a room of which nothing can be read is an error', () => {
  const live = liveRoom();
  const garbage = () => live.room.handleFrame({ opcode: 1, payloadData: '{"no":"protobuf"}' });
  // One short of the 50 that make an error. The follow then starts the count anew, so 98
  // unreadable frames in all raise none.
  for (let i = 0; i < 49; i++) garbage();
  live.send(wire.follow(wire.LAN));
  for (let i = 0; i < 49; i++) garbage();
  assert.equal(live.errors.length, 0);
  // A heartbeat does not start the count anew: the first of the ten frames that follow is the
  // 50th. The error is raised once, though the garbage goes on.
  live.room.handleFrame(wire.asDevToolsFrame(wire.heartbeat()));
  for (let i = 0; i < 10; i++) garbage();
  assert.equal(live.errors.length, 1);

  live.room.resume();
  for (let i = 0; i < 50; i++) garbage();
  assert.equal(live.errors.length, 2, 'connecting again does not make the room look healthy');
});

test('a streak tells its steps, then the counted gift, and fills the catalogue first', () => {
  const live = liveRoom();
  const gift = {
    id: 990_001,
    name: 'Đèn trời',
    diamonds: 5,
    streaks: true,
    image: 'https://pictures.test/g.webp',
  };
  live.send(...wire.streak({ ...lan, fanClubLevel: 3 }, gift, 2, 1_767));
  // The key of a streak joins the sender, the gift and the group. It stays the same for the steps
  // and the counted gift, which lets a listener match them.
  const chuoi = `${lan.id}|990001|1767`;
  const event = (repeatCount: number) => ({
    type: 'gift',
    value: 'Đèn trời',
    user: 'Lan',
    meta: {
      repeatCount,
      giftId: '990001',
      avatar: AVATAR,
      userId: lan.id,
      uniqueId: 'lan.test',
      capTimDoi: 3,
      superFan: false,
      chuoi,
      streak: 1,
      countedBefore: 0,
    },
  });
  // The gift is unknown at first, so the catalogue has to be told before an event that refers to
  // it.
  const [catalogue, ...told] = live.heard();
  assert.equal(catalogue?.[0], 'gifts-updated');
  assert.deepEqual(told, [
    ['combo-buoc', event(1)],
    ['combo-buoc', event(2)],
    ['event', event(2)],
  ]);
});

test("the page's gift list gives a gift its name and tells whether it streaks, stored or not", t => {
  t.mock.method(console, 'error', () => {});
  const live = liveRoom();
  const otherProgram = new DatabaseSync(join(dataRoot, 'data/app.db'));
  // Holds the write lock of the database, so the gift list cannot be stored while it is learned.
  // Closing the connection gives the lock back.
  otherProgram.exec('BEGIN IMMEDIATE');
  live.room.learnGiftList({
    data: { gifts: [{ id: 990_002, name: 'Lồng đèn', type: 1, diamond_count: 9 }] },
  });
  otherProgram.close();
  assert.deepEqual(live.heard(), []);
  // Carries an id, a count, a sender and an end mark, but no description of the gift. Name and
  // streaking can then come from nowhere but the list learned above. Without it the first message
  // would not be known as a step of a streak.
  const bare = (count: number, end: boolean) =>
    wire.message('WebcastGiftMessage', { 2: 990_002, 5: count, 7: wire.user(lan), 9: end });
  live.send(bare(1, false), bare(1, true));
  const told = live.heard();
  assert.deepEqual(names(told), ['combo-buoc', 'event']);
  assert.equal(told[1]?.[0] === 'event' && told[1][1].value, 'Lồng đèn');
});

test('likes, follows and shares carry what earlier messages told of the viewer', () => {
  const live = liveRoom();
  live.send(wire.member({ ...lan, fanClubLevel: 7, superFan: true }));
  // Takes away the entry, which is not under test; what the room learned from it stays.
  live.heard();
  const player = { uniqueId: 'lan.test', capTimDoi: 7, superFan: true };
  // None of these senders has a badge of its own, so level 7 and the Super Fan mark for Lan come
  // from memory. Minh has not been seen and gets 0 and false. The empty like has no sender to look
  // up, and its meta lacks these fields.
  live.send(
    wire.like(lan, 15, 2_048),
    wire.follow(lan),
    wire.share(minh),
    wire.message('WebcastLikeMessage', {}),
  );
  assert.deepEqual(live.heard(), [
    [
      'event',
      {
        type: 'like',
        value: 2_048,
        user: 'Lan',
        meta: { userId: lan.id, likeCount: 15, avatar: AVATAR, ...player },
      },
    ],
    ['event', { type: 'follow', value: null, user: 'Lan', meta: player }],
    [
      'event',
      {
        type: 'share',
        value: null,
        user: 'Minh',
        meta: { uniqueId: 'minh.test', capTimDoi: 0, superFan: false },
      },
    ],
    ['event', { type: 'like', value: 0, user: 'Ai đó', meta: { userId: null, likeCount: 0, avatar: null } }],
  ]);

  // The follow shows no badge either, and is a Super Fan's because of the message before it.
  live.send(wire.newSuperFan(minh), wire.follow(minh));
  const superFan = { uniqueId: 'minh.test', capTimDoi: 0, superFan: true };
  assert.deepEqual(live.heard(), [
    ['event', { type: 'subscribe', value: null, user: 'Minh', meta: superFan }],
    ['event', { type: 'follow', value: null, user: 'Minh', meta: superFan }],
  ]);
});

test('a fan-club level that rises is told once, before the message that showed it', () => {
  const live = liveRoom();
  const levels = (...seen: number[]) => {
    live.send(...seen.map(fanClubLevel => wire.follow({ ...lan, fanClubLevel })));
    return live.heard().flatMap(([name, up]) => (name === 'len-cap-tim-doi' ? [[up.capCu, up.capMoi]] : []));
  };
  // The first 5 is a starting point and no rise. The 0 means a message without a badge, not a
  // fall, so the 6 after it is no news, and the next rise runs from 6 to 8.
  assert.deepEqual(levels(5, 6, 0, 6, 8), [
    [5, 6],
    [6, 8],
  ]);
  live.send(wire.follow({ ...lan, fanClubLevel: 9 }));
  assert.deepEqual(names(live.heard()), ['len-cap-tim-doi', 'event']);

  const newcomer = (fanClubLevel: number) => wire.chat({ ...minh, fanClubLevel }, '');
  // A viewer first seen without a badge has no known level to rise from, so a later 4 is recorded
  // in silence. The empty texts make no comments that would blur the result.
  live.send(newcomer(0), newcomer(4), newcomer(4));
  assert.deepEqual(live.heard(), [], 'from 0 to 4 an earlier message lacked the badge');
});

test('Heart Me makes a stranger a member of the fan club, and nobody else', () => {
  for (const [fanClubLevel, joins] of [
    [0, 1],
    [1, 1],
    [3, 0],
  ] as const) {
    const live = liveRoom();
    // The second gift shows level 3 and may bring a rise of its own. The filter on a new level of
    // 1 keeps that apart from joining the club, which is told as a step from 0 to 1, even when the
    // first gift already shows level 1.
    live.send(wire.gift({ ...lan, fanClubLevel }, heartMe), wire.gift({ ...lan, fanClubLevel: 3 }, heartMe));
    const ups = live
      .heard()
      .flatMap(([name, up]) => (name === 'len-cap-tim-doi' && up.capMoi === 1 ? [up.capCu] : []));
    assert.deepEqual(ups, Array(joins).fill(0), `level ${fanClubLevel}`);
  }
});

test('one entry is told once, and again only when it brings more', () => {
  const live = liveRoom();
  const entries = (...messages: wire.RoomMessage[]) => {
    live.send(...messages);
    return live
      .heard()
      .flatMap(([name, nx]) => (name === 'member' ? [[nx.ten, nx.capTimDoi, nx.superFan !== null]] : []));
  };
  const banner = (fanClubLevel: number) => wire.barrage(lan, { msgType: 11, fanClubLevel });
  // Each row holds the name, the club level and whether the entry shows a Super Fan.
  assert.deepEqual(entries(wire.member(lan), wire.member(lan)), [['Lan', 0, false]]);
  live.clock.tick(3_000);
  // Within a short time another entry is told only if it adds something, here the level 4. The
  // repeated banner and the plain entry after it add nothing.
  assert.deepEqual(entries(banner(4), banner(4), wire.member(lan)), [['Lan', 4, false]]);
  assert.deepEqual(entries(wire.member({ ...lan, superFan: true })), [['Lan', 0, true]]);
  // After 20 seconds it counts as a new entry, told although it brings less than the last one. It
  // shows what its own message says, not the earlier badges.
  live.clock.tick(20_000);
  assert.deepEqual(entries(wire.member(lan)), [['Lan', 0, false]]);
  // Not each member message is an entry: one with action 2 is passed over.
  assert.deepEqual(entries(wire.member(minh, { action: 2 })), []);
  const key = 'ttlive_superFan_commentNotif_superFanJoined';
  assert.deepEqual(entries(wire.barrage(minh, { msgType: 100, key })), [['Minh', 0, true]]);
  assert.deepEqual(entries(wire.barrage(minh, { msgType: 3, key: 'room_exit_join' })), []);
});

test('a level-up banner is a level-up and no entry', () => {
  const live = liveRoom();
  live.send(wire.barrage(lan, { msgType: 10, fanClubLevel: 8 }));
  // The default keeps the destructuring from throwing when nothing was told, so the assertion on
  // the name reports it. `more` has to be empty, or the banner was also taken for an entry.
  const [[name, up] = [], ...more] = live.heard();
  assert.equal(name, 'len-cap-tim-doi');
  // The banner shows just the level that was reached, so the event carries no `capCu`.
  assert.deepEqual([up && 'capMoi' in up && up.capMoi, up && 'capCu' in up, more], [8, false, []]);
});

test('the room owner comes from the page or from a gift to the streamer, never to a guest', () => {
  const live = liveRoom('@Idol.Test');
  const owner = (nickname: string, displayId: string, avatar: string) => ({
    id: '9',
    nickname,
    displayId,
    avatar,
  });
  const state = {
    room: [{ liveRoomUserInfo: { user: { nickname: 'Idol', avatarMedium: 'https://pictures.test/1' } } }],
  };
  // The empty and the broken script are skipped, and the search goes on to the readable one.
  live.room.docChuPhongTuTrang('idol.test', ['', '{"liveRoomUserInfo": broken', JSON.stringify(state)]);
  // The guest is not the owner of this room. The second gift repeats the picture already known
  // from the page and tells nothing; the third brings another picture and is told with the gift as
  // its source.
  live.send(
    wire.gift(lan, heartMe, { receiver: owner('Guest', 'guest', 'https://pictures.test/guest') }),
    wire.gift(lan, heartMe, { receiver: owner('Idol', 'idol.test', 'https://pictures.test/1') }),
    wire.gift(lan, heartMe, { receiver: owner('Idol', 'idol.test', 'https://pictures.test/2') }),
  );
  const told = live.heard().flatMap(([name, who]) => (name === 'chu-phong' ? [who] : []));
  assert.deepEqual(told, [
    { id: 'idol.test', ten: 'Idol', avatar: 'https://pictures.test/1', nguon: 'trang-live' },
    { id: 'idol.test', ten: 'Idol', avatar: 'https://pictures.test/2', nguon: 'qua' },
  ]);
});

test('comments are only made for somebody who listens', () => {
  const live = liveRoom();
  live.events.removeAllListeners('binh-luan');
  // The level is read from the sender whether or not a comment is made, which is seen in the rise
  // from 1 to 2.
  live.send(wire.chat({ ...lan, fanClubLevel: 1 }, 'a'), wire.chat({ ...lan, fanClubLevel: 2 }, 'b'));
  assert.deepEqual(names(live.heard()), ['len-cap-tim-doi'], 'the level book still sees the sender');
});

test('a Super Fan who enters by a banner is still one at the next like', () => {
  const live = liveRoom();
  // The like has no badge, so its Super Fan mark has to be remembered from the banner.
  live.send(wire.barrage(wire.LAN, { msgType: 100, key: 'super_fan_entrance' }), wire.like(wire.LAN, 1, 1));
  const likes = live.heard().flatMap(([name, event]) => (name === 'event' ? [event.meta.superFan] : []));
  assert.deepEqual(likes, [true]);
});
