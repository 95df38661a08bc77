import assert from 'node:assert/strict';
import { test } from 'node:test';
import { deliver, readFrame } from '../../../app/server/live/webcast.ts';
import type { LikeMessage, WebcastHandlers } from '../../../app/server/live/webcast-records.ts';
import * as room from '../../stand-ins/webcast-frames.ts';

const KINDS = ['gift', 'member', 'barrage', 'chat', 'follow', 'share', 'like', 'superFan'] as const;

/** Every record of the frame with its kind, in order. */
function read(frame: Uint8Array): [string, unknown][] {
  const records: [string, unknown][] = [];
  const take = (kind: string) => (record: unknown) => records.push([kind, record]);
  // One handler for each kind writes to the same list, so the order across kinds can be compared
  // too.
  const handlers = Object.fromEntries(KINDS.map(kind => [kind, take(kind)])) as unknown as WebcastHandlers;
  // readFrame can give nothing to iterate over; that counts as no records.
  for (const message of readFrame(frame) ?? []) deliver(message, handlers);
  return records;
}

const { LAN: lan } = room;

test('frames as the room sends them are read field by field', () => {
  // A step of a running streak, its end, a like.
  const frames = [
    `080110012a150a0d636f6d70726573735f7479706512046e6f6e65320270623a
     036d7367427a0a780a1257656263617374476966744d65737361676512580a1e
     0a1257656263617374476966744d65737361676510e58090cfb09985d9661097
     2c28033a1a088180f09d99ddbf92611a034c616eb202086c616e2e7465737458
     818ca1cbb6337a0e28972c58016001820104526f736518e58090cfb09985d966`,
    `08021002320270623a036d7367427c0a7a0a1257656263617374476966744d65
     7373616765125a0a1e0a1257656263617374476966744d65737361676510e680
     90cfb09985d96610972c28033a1a088180f09d99ddbf92611a034c616eb20208
     6c616e2e74657374480158818ca1cbb6337a0e28972c58016001820104526f73
     6518e68090cfb09985d966`,
    `08031003320270623a036d736742630a610a12576562636173744c696b654d65
     737361676512410a1e0a12576562636173744c696b654d65737361676510e780
     90cfb09985d966100f1880102a1a088180f09d99ddbf92611a034c616eb20208
     6c616e2e7465737418e78090cfb09985d966`,
  ].map(hex => Buffer.from(hex.replace(/\s/g, ''), 'hex'));
  const gift = { id: '5655', type: 1, diamondCount: 1, name: 'Rose' };
  const step = { giftId: '5655', repeatCount: 3, user: lan, groupId: '1767000000001', gift };

  // Strict comparison also proves absence: the step has no `repeatEnd`, and just the closing gift
  // adds it.
  assert.deepEqual(frames.flatMap(read), [
    ['gift', step],
    ['gift', { ...step, repeatEnd: 1 }],
    ['like', { count: 15, total: 2048, user: lan }],
  ]);
  // These ids exceed 2^53 and would lose their last digits as numbers, so they are kept as
  // strings.
  assert.deepEqual(frames.map(frame => readFrame(frame)?.[0]?.msgId).slice(0, 2), [
    '7400000000000000101',
    '7400000000000000102',
  ]);
});

test('one frame brings every kind in order, compressed or not', () => {
  // The battle has no handler and a payload that cannot be read, and the second gift is empty.
  // Neither gives a record or stops the messages after it.
  const messages = [
    room.gift(lan, room.GIFTS.rose),
    room.member(lan),
    room.chat(lan, 'Chào cả nhà'),
    room.follow(lan),
    room.share(lan),
    room.newSuperFan(lan),
    room.message('WebcastLinkMicBattle', { 2: new Uint8Array([0xff, 0xff]) }),
    room.message('WebcastGiftMessage', {}),
    room.barrage(lan, { msgType: 11, key: 'ttlive_superFan_commentNotif_superFanJoined' }),
  ];
  const plain = read(room.frame(messages));
  assert.deepEqual(
    plain.map(([kind]) => kind),
    ['gift', 'member', 'chat', 'follow', 'share', 'superFan', 'barrage', 'barrage'],
  );
  assert.deepEqual(read(room.frame(messages, { gzip: true })), plain);
  assert.deepEqual(read(room.heartbeat()), []);

  // U+202E reverses the direction of the text after it, so it has to be gone from the nickname.
  const [[, like]] = read(room.frame([room.like({ ...lan, nickname: 'Lan\u202E' }, 15, 0)])) as [
    [string, unknown],
  ];
  assert.equal((like as LikeMessage).user?.nickname, 'Lan', 'a name that would turn its line round');
});

test('numbers of the fan club that nobody knows yet are kept for study', () => {
  // Field 9 has no name and is kept under its number, as the string '1500'. The sender's field 12,
  // outside the club data, does not appear in the record.
  const fansClubInfo = room.fields({ 2: 4, 3: 120, 9: 1500 });
  const sender = room.fields({ 3: 'Lan', 12: 5, 66: fansClubInfo });
  assert.deepEqual(read(room.frame([room.message('WebcastChatMessage', { 2: sender })])), [
    ['chat', { user: { nickname: 'Lan', fansClubInfo: { fansLevel: 4, fansScore: 120, 9: '1500' } } }],
  ]);
});
