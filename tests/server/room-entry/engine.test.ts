/*
 * Checks how the room-entry engine chooses a greeting for a viewer, when it repeats one, and what
 * level-ups and simulated turns give. The tests build their own bench, so pauses and remembered
 * levels do not carry over from one to the next. Viewers go in through the engine's methods; the
 * results are read from the returned turn, from the played list and from ganDay, which holds its
 * newest row first. Time moves only when a test ticks the bench clock, so minutes and hours pass
 * at once.
 */
import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { EventChannel } from '../../../app/server/core/event-channel.ts';
import { SoXu } from '../../../app/server/gifts/coin-ledger.ts';
import { relayRoomEntry } from '../../../app/server/room-entry/relay.ts';
import { db } from '../../../app/server/store/index.ts';
import type { RankedViewer } from '../../../app/types/room-entry.ts';
import { roomEntry, viewer } from './bench.ts';

const MINUTE = 60_000;

/**
 * The list is built for its ties and gaps. Both "fan 20" rules cover the same levels, so expecting
 * the first name shows that the earlier rule wins. "top 2" is off, which makes a second-ranked
 * viewer fall through to a fan rule. "friend" is written with an at sign and capitals that differ
 * from the viewer's id.
 */
const RULES = [
  { ten: 'everyone', loai: 'tat-ca' },
  { ten: 'gifter', loai: 'cap', tu: 20 },
  { ten: 'fan', loai: 'tim-doi', tu: 10 },
  { ten: 'fan 20', loai: 'tim-doi', tu: 20, den: 30 },
  { ten: 'fan 20 again', loai: 'tim-doi', tu: 20, den: 30 },
  { ten: 'top 1', loai: 'top-1' },
  { ten: 'top 2', loai: 'top-2', bat: false },
  { ten: 'friend', loai: 'user', users: '@Minh.Anh' },
];

function withRules(quyTac: object[] = RULES, options = {}) {
  const bench = roomEntry(undefined, options);
  bench.engine.setConfig({ quyTac });
  return bench;
}

test('the most personal rule greets a viewer, with its priority', () => {
  // The priority is a base for the kind of rule plus a level: 2020 is 2000 plus gift level 20, and
  // 3025 is 3000 plus fan level 25, although the gift level there is 30. Bounds count as inside,
  // so gift level 20 meets "from 20", while fan level 31 is past "to 30" and drops to the
  // open-ended "fan".
  const cases: [Partial<RankedViewer>, rule: string, priority: number][] = [
    [{ id: 'MINH.anh', hangTop: 1, capTang: 3 }, 'friend', 10_003],
    [{ hangTop: 1, capTimDoi: 25 }, 'top 1', 9025],
    [{ hangTop: 2, capTimDoi: 25, capTang: 30 }, 'fan 20', 3025],
    [{ capTimDoi: 31 }, 'fan', 3031],
    [{ capTimDoi: 9, capTang: 20 }, 'gifter', 2020],
    [{ capTimDoi: 9, capTang: 4 }, 'everyone', 1009],
  ];
  for (const [fields, ...expected] of cases) {
    // A fresh engine for each case, because a second entry of the same viewer would fall into the
    // pause.
    const entry = withRules().engine.nhanVaoPhong(viewer(fields));
    assert.deepEqual([entry?.luat, entry?.uuTien], expected);
  }
});

test('a viewer is greeted again after the pause, or at once when late badges earn a better rule', () => {
  const { engine, clock } = withRules();
  const enter = (afterMs: number, fields = {}) => {
    clock.tick(afterMs);
    return engine.nhanVaoPhong(viewer(fields))?.luat;
  };
  // The clock stands at 0, 1, 3, 4, 24, 564 and 624 seconds over these calls. Fan outranks
  // everyone at 3 seconds and is greeted at once, gifter at 4 seconds is a step down, and at 24
  // seconds even the top rank comes too late. The last entry is greeted only 60 seconds after a
  // refused one, so refused entries do not prolong the pause.
  assert.equal(enter(0), 'everyone');
  assert.equal(enter(1000, { capTang: 5 }), undefined);
  assert.equal(enter(2000, { capTimDoi: 45 }), 'fan');
  assert.equal(enter(1000, { capTang: 50 }), undefined);
  assert.equal(enter(20_000, { hangTop: 1 }), undefined);
  assert.equal(enter(9 * MINUTE), undefined);
  assert.equal(enter(MINUTE), 'everyone');
  // All seven entries are listed, including the four that got no greeting.
  assert.equal(engine.ganDay.length, 7);
});

test('switched off, entries are only listed; a rule whose clip is gone greets nobody and forgets nobody', () => {
  const { engine, clips, played } = withRules([
    { id: 'r', loai: 'tat-ca', hien: 'video', videoId: 7, videoAmLuong: 0 },
  ]);
  // Kept so that the same clip can be put back after its deletion.
  const clip = clips.get(7)!;
  engine.setConfig({ bat: false });
  engine.nhanVaoPhong(viewer());
  engine.setConfig({ bat: true });
  clips.delete(7);
  engine.nhanVaoPhong(viewer());
  // The later entry matched the nameless rule and shows the fallback name; the earlier one came
  // while the engine was off and has no rule.
  assert.deepEqual(
    engine.ganDay.map(row => row.luat),
    ['(luật không tên)', null],
  );
  assert.equal(played.length, 0);
  clips.set(7, clip);
  // The clock has not moved, so this greeting shows that neither earlier entry started a pause. A
  // volume of 0 has to arrive as 0 and must not be taken for a missing value.
  const { khung, video } = engine.nhanVaoPhong(viewer())!;
  assert.deepEqual(
    [khung, video],
    [null, { url: '/uploads/a.webm', tu: 0, dai: 6, y: 100, am: 0, luatId: 'r' }],
  );
});

test('coins and rank come from the ledger, and the busy lists go out late and once', t => {
  // The ledger's time is fixed because the expected period label depends on it. Months count from
  // zero here, so 9 is October.
  const soXu = new SoXu({ db, bayGio: () => new Date(2026, 9, 16).getTime() });
  const { engine, clock } = withRules(RULES, { soXu });
  const sent: string[] = [];
  const io = { emit: (name: string) => sent.push(name) } as unknown as EventChannel;
  // The relay shares the bench clock, so one tick also releases the lists that it holds back.
  relayRoomEntry(io, engine, soXu, { mark: turn => turn }, clock);
  for (const xu of [12_000, 450]) soXu.cong({ userId: '71', xu });
  const lan = viewer();
  const { khung, khungTop, kieuTop, xu } = engine.nhanVaoPhong(lan)!;
  assert.deepEqual([khung, khungTop, kieuTop, xu], [null, 1, 'tu-linh', { so: 12_450, ky: 'tuần 3' }]);
  // The engine writes the ledger's total and rank into the viewer object that it was given.
  assert.deepEqual([lan.xu, lan.hangTop], [12_450, 1]);

  t.mock.method(console, 'error', () => {});
  // With a ledger that throws, the viewer must still be greeted, just without a rank.
  t.mock.method(soXu, 'hang', () => assert.fail('disk'));
  assert.equal(engine.nhanVaoPhong(viewer({ id: 'other' }))?.luat, 'everyone');
  clock.tick(3000);
  // Two greetings send two turns, but each list goes out once for both.
  assert.deepEqual(sent, ['vao-phong-luot', 'vao-phong-luot', 'vao-phong-gan-day', 'vao-phong-top-xu']);
});

test('a level-up knows its old level and plays once in six hours', () => {
  const { engine, clock } = roomEntry();
  engine.setConfig({ bat: false });
  const rise = (capMoi: number, reported = {}) => {
    const turn = engine.nhanLenCap({ nx: viewer(), capMoi, ...reported });
    return turn && [turn.capCu, turn.capMoi, turn.bac, turn.giaNhap, turn.uuTien];
  };
  // A reported old level of 5 cannot lie below the new level 1, so one less than the new level is
  // used, 0.
  assert.deepEqual(rise(1, { capCu: 5 }), [0, 1, 1, true, 1_000_001]);
  // Greetings are off, yet this entry still teaches the engine level 7, the old level of the next
  // rise.
  engine.nhanVaoPhong(viewer({ capTimDoi: 7 }));
  assert.deepEqual(rise(10), [7, 10, 2, false, 1_000_010]);
  assert.equal(rise(10), null);
  assert.equal(rise(0), null);
  // The two refused rises leave no row; the middle row is the plain entry.
  assert.deepEqual(
    engine.ganDay.map(row => row.lenCap),
    ['7 → 10', undefined, 'gia nhập'],
  );
  clock.tick(360 * MINUTE);
  assert.deepEqual(rise(10), [9, 10, 2, false, 1_000_010]);
  engine.setConfig({ thangCap: { bat: false, uuTien: false } });
  assert.equal(rise(150), null);
  engine.setConfig({ thangCap: { bat: true } });
  // Level 150 is cut to 100 and the reported 200 gives way to 99. The priority is now 3000 plus
  // 100, since uuTien stays false from the earlier call: setConfig merges thangCap.
  assert.deepEqual(rise(150, { capCu: 200 }), [99, 100, 6, false, 3100]);
});

test('the host’s picture is used only on the account that it was seen on', () => {
  let connected = '@IDOL ';
  // The connected name is asked for through a function, so assigning the variable later switches
  // the account. Its capitals, at sign and trailing space must not hinder the match with "idol".
  const { engine } = roomEntry(undefined, { idKetNoi: () => connected });
  engine.datChuPhong({ id: 'idol', ten: 'Mai', avatar: 'https://a', nguon: 'qua' });
  // A later report without a picture must not wipe the one already known.
  engine.datChuPhong({ id: 'idol', ten: 'Mai', avatar: null, nguon: 'qua' });
  assert.equal(engine.giaLapLenCap({}).luot?.chuPhong, 'https://a');
  connected = 'other';
  assert.deepEqual(engine.chuPhong(), { id: 'other', ten: 'Mai', avatar: null });
});

test('tests play past every switch and leave no trace', () => {
  const { engine, played } = withRules([
    ...RULES,
    { id: 'lc3', bat: false },
    { id: 'v9', loai: 'tat-ca', tu: 60 },
  ]);
  engine.setConfig({ bat: false });
  // Only the named fields are compared. The rule's "from 60" does not shape the sample viewer,
  // because a rule for everyone looks at no level.
  assert.partialDeepStrictEqual(
    engine.thu('v9'),
    { capTang: 25, capTimDoi: 10 },
    'for everyone, at no level',
  );
  assert.equal(engine.thu('nobody'), null);
  assert.partialDeepStrictEqual(engine.thu('lc3'), {
    capCu: 19,
    capMoi: 20,
    nguoi: 'Morvantine',
    diemTimDoi: 12_450,
  });
  assert.partialDeepStrictEqual(engine.giaLap({ hangTop: 1, xu: 5000, hoVe: 1 }), {
    luat: 'top 1',
    luot: { nguoi: 'Khách thử', xu: { so: 5000 }, hoVe: { anh: null }, superFan: null },
  });
  assert.partialDeepStrictEqual(engine.giaLapLenCap({ capMoi: 25, tenDoi: 'Mèo', amThanh: false }), {
    tat: true,
    luot: { capCu: 24, tenDoi: 'Mèo', amThanh: false },
  });
  // Five calls give four plays, since the unknown id played nothing. Each turn is marked as a test
  // and none is listed.
  assert.deepEqual([played.map(turn => turn.thu), engine.ganDay], [[true, true, true, true], []]);
});
