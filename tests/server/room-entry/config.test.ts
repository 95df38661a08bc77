/*
 * Checks how the room-entry settings are created, cleaned, patched and migrated. Single rules go
 * straight through lamSachLuat, while the other tests use an engine from roomEntry with setConfig,
 * reload or restart and look at its config or its store. Bad input is corrected, dropped or
 * ignored, but does not raise an error.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { lamSachLuat } from '../../../app/server/room-entry/rule.ts';
import { FRAMES, roomEntry } from './bench.ts';

const TIERS = ['lc0', 'lc1', 'lc2', 'lc3', 'lc4', 'lc5', 'lc6'];
const idsOf = ({ quyTac }: { quyTac: { id: string }[] }) => quyTac.map(rule => rule.id);

test('without a readable record the Top, sample and tier rules are made, and stored once', t => {
  t.mock.method(console, 'error', () => {});
  // No record, a record that breaks off, and valid JSON that holds no object.
  for (const stored of [undefined, '{"bat', 'null']) {
    const { engine, store, restart } = roomEntry(stored);
    assert.deepEqual(idsOf(engine.config), ['dbtop1', 'dbtop2', 'dbtop3', 'dbtop4', 'mau1', ...TIERS]);
    assert.deepEqual(JSON.parse(store.get('vao_phong')!), engine.config);
    // Watched from here on, after the first engine has stored its defaults. A restart has to read
    // them without writing again.
    const writes = t.mock.method(store, 'set');
    assert.deepEqual(restart().config, engine.config);
    assert.equal(writes.mock.callCount(), 0);
  }
});

test('every field of a rule is cleaned', () => {
  // Each case names only the fields it is about. A built-in id outranks the posted values: dbtop2
  // stays a top-2 rule, and "lc3!" becomes lc3 with its fixed name and level. "constructor" must
  // not pass for a built-in id by way of the object prototype. An upper end below the lower one is
  // raised to it, so 10 to 5 becomes 10 to 10, and user names lose their @ and capitals before
  // duplicates are removed.
  const cases: [raw: object, cleaned: object][] = [
    [
      { id: 'dbtop2', loai: 'cap', tu: 3 },
      { loai: 'top-2', kieuTop: 'tu-linh', tu: null, den: null },
    ],
    [
      { id: 'constructor', loai: 'len-cap' },
      { loai: 'cap', tu: 1, kieuTop: undefined },
    ],
    [
      { id: 'lc3!', ten: 'x', hien: 'video', loiChao: 'y' },
      { id: 'lc3', ten: 'Bậc 3 — Hiệp Sĩ Hồng Ngọc', tu: 3, hien: 'ca-hai', loiChao: '' },
    ],
    [{ tu: 10, den: 5 }, { den: 10 }],
    [
      { tu: '', den: '', videoId: '' },
      { tu: 0, den: null, videoId: null },
    ],
    [
      { tu: [7], den: 'x', videoDai: 99, videoAmLuong: 0 },
      { tu: 1, den: null, videoDai: 10, videoAmLuong: 0 },
    ],
    [{ loai: 'user', users: '@@Lan, minh;LAN\n hoa' }, { users: ['lan', 'minh', 'hoa'] }],
    [
      { loai: 'tat-ca', users: 'lan', khung: '../x' },
      { users: ['lan'], khung: FRAMES[0] },
    ],
  ];
  for (const [raw, cleaned] of cases) {
    const rule: Record<string, unknown> = { ...lamSachLuat(raw, FRAMES) };
    assert.deepEqual(Object.fromEntries(Object.keys(cleaned).map(key => [key, rule[key]])), cleaned);
  }
  // Nothing usable is left of this id, so a new one is made up.
  assert.match(lamSachLuat({ id: '!?' }, [])!.id, /^v[a-z0-9]{10,}$/);
  // With no frames to compare against, the name is kept and just trimmed.
  assert.equal(lamSachLuat({ khung: ' own ' }, [])!.khung, 'own');
});

test('a patch is never refused: numbers are clamped, nonsense keeps what was there', () => {
  const { engine } = roomEntry();
  // The steps build on each other in one engine: 0 for khungCo leaves the 0.46 of the step before,
  // and "abc" leaves 240, whereas null counts as 0. In kho the text "7" is a duplicate of 7.
  const steps: [field: 'khungCo' | 'choLaiPhut' | 'kho' | 'bat', posted: unknown, stored: unknown][] = [
    ['khungCo', 3, 2],
    ['khungCo', 0.456, 0.46],
    ['khungCo', 0, 0.46],
    ['choLaiPhut', 500, 240],
    ['choLaiPhut', 'abc', 240],
    ['choLaiPhut', null, 0],
    ['kho', [7, '7', 'x', 8], [7, 8]],
    ['bat', 0, true],
  ];
  for (const [field, posted, stored] of steps)
    assert.deepEqual(engine.setConfig({ [field]: posted })[field], stored);
  const place = (thangCap: object) => {
    const { x, cach, co } = engine.setConfig({ thangCap }).thangCap;
    return [x, cach, co];
  };
  assert.deepEqual(place({ x: 150, co: 1.234, cach: 'x' }), [100, null, 1.23]);
  assert.deepEqual(place({}), [100, null, 1.23]);
  // For x null is a value of its own and clears the 100, while an empty text for cach is read as
  // 0.
  assert.deepEqual(place({ x: null, cach: '' }), [null, 0, 1.23]);
});

test('in a full pool clips that are gone make way for new ones, before those that are still to come', () => {
  const { engine } = roomEntry();
  // 300 ids, none of them in the library of the bench.
  const pool = [900, ...Array.from({ length: 299 }, (_, index) => 100 + index)];
  assert.deepEqual(engine.setConfig({ kho: pool }).kho, pool);
  // Two real clips make 302, so two missing ones must go. These are 100 and 101, the lowest; 900
  // stays although it stands first.
  assert.deepEqual(engine.setConfig({ kho: [...pool, 7, 8] }).kho, [900, ...pool.slice(3), 7, 8]);
});

test('behind forty rules the tier rules can still be edited, and all survive a restart', () => {
  const { engine, restart } = roomEntry();
  const many = Array.from({ length: 45 }, (_, index) => ({ id: `r${index}` }));
  const { quyTac } = engine.setConfig({ quyTac: [{ id: 'dbhove' }, ...many] });
  // 45 rules are posted besides dbhove, which is dropped. The first 40 stay, and the seven tier
  // rules come on top of that limit.
  assert.deepEqual(idsOf({ quyTac }), [...idsOf({ quyTac: many.slice(0, 40) }), ...TIERS]);
  // All 47 rules are posted back. If the limit counted the tier rules, the change to lc3 would be
  // lost.
  engine.setConfig({ quyTac: quyTac.map(rule => ({ ...rule, bat: rule.id !== 'lc3' })) });
  assert.deepEqual(
    engine.config.quyTac.flatMap(rule => (rule.bat ? [] : rule.id)),
    ['lc3'],
  );
  assert.deepEqual(restart().config, engine.config);
});

test('an old record is migrated, also when it is imported while the app runs', () => {
  const { engine, store } = roomEntry();
  // Differs from the default, so the 30 further down shows that reload takes a missing field from
  // the defaults and not from the running config.
  engine.setConfig({ vienMo: 5 });
  const quyTac = [
    null,
    { id: 'dbhove', bat: false },
    { id: 'a', loai: 'top-2', hien: 'video', videoId: 8 },
    { id: 'b', loai: 'top-3', hien: 'video', videoId: 7 },
  ];
  // The record contradicts itself: hienHoVe is on, but its old dbhove rule is off. The rule wins
  // and then disappears from the list.
  store.set('vao_phong', JSON.stringify({ hienHoVe: true, quyTac }));
  const told: unknown[] = [];
  engine.on('update', ({ config }) => told.push(config));
  engine.reload();
  const { config } = engine;
  assert.deepEqual(told, [config]);
  assert.deepEqual([config.vienMo, config.hienHoVe, config.hienSuperFan], [30, false, true]);
  // Rules a and b already cover top 2 and top 3, so only dbtop1 and dbtop4 are added. The null
  // entry is dropped.
  assert.deepEqual(idsOf(config), ['dbtop1', 'dbtop4', 'a', 'b', ...TIERS]);
  assert.deepEqual(
    config.quyTac.slice(2, 4).map(rule => [rule.hien, rule.videoId]),
    [
      ['khung', null],
      ['video', 7],
    ],
  );
});
