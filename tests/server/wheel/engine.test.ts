/*
 * Checks the wheel engine without a server: which rule an event meets, how many spins it causes,
 * what is recorded, and how settings are cleaned and stored. `wheelOver` builds an engine on an
 * in-memory store with a fixed draw, and collects its `quay` events in `spins`. Each call gives a
 * fresh engine, so the cases in a loop don't influence one another.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { VongQuay } from '../../../app/server/wheel/vong-quay.ts';
import type { LiveEvent } from '../../../app/types/live.ts';
import type { WheelSpin } from '../../../app/types/wheel.ts';

const chuanTen = (name: unknown) => String(name).toLowerCase();

/** The draw always falls on the last slot; "Hoa hồng" is also known as "Rose". */
function wheelOver(stored?: unknown) {
  // Objects are stored as JSON, while strings go in untouched, which lets a case supply broken
  // text. `writes` counts how often the engine saves.
  const store = { text: typeof stored === 'object' ? JSON.stringify(stored) : (stored as string), writes: 0 };
  const wheel = new VongQuay({
    settings: {
      get: () => store.text ?? null,
      set: (_key, text) => void Object.assign(store, { text, writes: store.writes + 1 }),
    },
    // The engine compares a gift by a set of names, so a rule written for "Rose" also catches "Hoa
    // hồng".
    tenCuaQua: ({ value }) => new Set(value === 'Hoa hồng' ? ['hoa hồng', 'rose'] : [chuanTen(value)]),
    chuanTen,
    ngauNhien: count => count - 1,
  });
  const spins: WheelSpin[] = [];
  wheel.on('quay', spin => spins.push(spin));
  return { wheel, store, spins };
}

const gift = (value: string, meta: LiveEvent['meta']) =>
  ({ type: 'gift', user: 'An', value, meta }) as LiveEvent;

test('the rule for the very gift goes before the rules for its value', () => {
  const { wheel } = wheelOver({
    kichHoat: [
      { id: 'off', loai: 'gia', tu: 0, bat: false },
      { id: 'cheap', loai: 'gia', tu: 0, den: 99 },
      { id: 'dear', loai: 'gia', tu: 500 },
      { id: 'nameless', loai: 'qua' },
      { id: 'rose', loai: 'qua', ten: 'Rose' },
      { id: 'lion', loai: 'qua', giftId: 7 },
    ],
  });
  // "Hoa hồng" costs 1 and would suit `cheap`, yet the rule for the gift itself wins. The text '7'
  // matches the number 7, even with no price. Ten hats at 99 are judged by the unit price, not by
  // 990. 100 falls between 99 and 500, and `dear` has no upper end. An unknown price is not taken
  // as 0, and a gift without a name doesn't meet the rule without one. The rule `off` would catch
  // low prices first, but is switched off.
  const cases: [LiveEvent, string | undefined][] = [
    [gift('Hoa hồng', { diamonds: 1 }), 'rose'],
    [gift('Sư tử', { giftId: '7', diamonds: null }), 'lion'],
    [gift('Mũ', { diamonds: 99, repeatCount: 10 }), 'cheap'],
    [gift('Mũ', { diamonds: 100 }), undefined],
    [gift('Mũ', { diamonds: 30_000 }), 'dear'],
    [gift('Mũ', { diamonds: null }), undefined],
    [gift('', {}), undefined],
  ];
  for (const [event, id] of cases) assert.equal(wheel.timLuat(event)?.id, id, JSON.stringify(event));
});

test('a gift spins once, or once for each unit up to ten', () => {
  const cases = [
    [false, 25, 1],
    [true, 3, 3],
    [true, 25, 10],
    [true, undefined, 1],
  ] as const;
  for (const [moiMon, repeatCount, expected] of cases) {
    const { wheel, spins } = wheelOver({ kichHoat: [{ loai: 'gia', moiMon }] });
    const event = gift('Mũ', { diamonds: 5, ...(repeatCount && { repeatCount }) });
    wheel.nhanSuKien(event);
    // The same data under another event type must add no spin.
    wheel.nhanSuKien({ ...event, type: 'like' } as LiveEvent);
    assert.equal(spins.length, expected);
    wheel.nhanSuKien({ ...event, meta: { ...event.meta, countedBefore: 1 } });
    // For the later part of a streak `repeatCount` holds the new units: with `moiMon`, 3 more give
    // 3 more spins and 25 again give 10. Without it, the streak has already had its spin.
    assert.equal(spins.length, moiMon ? 2 * expected : expected, 'the rest of a streak');
  }
});

test('a spin is drawn among the filled slots and recorded, also during a pause', () => {
  const { wheel, spins } = wheelOver();
  wheel.setConfig({ bo: 1, o: ['A', '', 'B'] });
  wheel.datTamDung(true);
  // Thirty spins by hand and one by gift make 31, of which the history keeps 30.
  for (let count = 0; count < 30; count++) wheel.quay();
  wheel.nhanSuKien(gift('Mũ', { diamonds: 30, avatar: 'javascript:1', thu: true }));
  const { o, trung, avatar, luc } = spins.at(-1)!;
  const { lichSu } = wheel.getState();
  // The empty slot is taken out before the draw, so `trung` is 1 in ['A', 'B'], not 2 as in the
  // configured list. An avatar that is no web address becomes null.
  assert.deepEqual([o, trung, avatar, lichSu.length], [['A', 'B'], 1, null, 30]);
  assert.deepEqual(lichSu[0], { luc, so: 1, nguoi: 'An', qua: 'Mũ', ketQua: 'B', nguon: 'thu' });
});

test('a patch is cleaned, and what is senseless keeps the current value', () => {
  const { wheel, store } = wheelOver({ kieu: 'ac-quy', kim: 'trai' });
  // `bo: 3` directs the slots in `o` to the third wheel, replacing the ['x'] given for it in
  // `cauHinh`.
  const config = wheel.setConfig({
    kieu: '2',
    kim: 'x',
    giayKetQua: '',
    amThanh: 'no',
    cauHinh: [null, { o: Array.from({ length: 20 }, (_, index) => index) }, { tieuDe: ' Ba ', o: ['x'] }],
    bo: 3,
    o: [`${'a'.repeat(39)}🎁`, null, ' b ', '', ''],
    kichHoat: [
      { id: 'a b!', loai: 'gia', tu: '10', den: 5, ten: 'x' },
      { id: 'ab', loai: 'gia', tu: '', den: '' },
      ...Array(28).fill({ loai: 'follow' }),
      { loai: 'gia' },
    ],
  });
  const [first, second, third] = config.cauHinh;
  // The first two keep their stored values; the other two were not stored, so they keep the
  // defaults.
  assert.deepEqual([config.kieu, config.kim, config.giayKetQua, config.amThanh], ['ac-quy', 'trai', 2, true]);
  assert.deepEqual([first!.o.length, second!.o.length], [6, 18]);
  // The emoji takes two UTF-16 units, 39 + 2 = 41, and goes as a whole, so no half of it is left
  // behind. The blank in the middle keeps its place; those at the end are cut off.
  assert.deepEqual(third, { tieuDe: 'Ba', o: ['a'.repeat(39), '', 'b'] });
  // Of 31 rules two remain: the last is beyond the limit of 30, which is applied before the
  // unknown `follow` rules are dropped. 'a b!' shrinks to 'ab', so the second 'ab' needs a new id.
  // An upper end of 5 below a lower end of 10 is raised to 10.
  assert.deepEqual(
    config.kichHoat.map(({ id, tu, den, ten }) => [id === 'ab', tu, den, ten]),
    [
      [true, 10, 10, ''],
      [false, 0, null, ''],
    ],
  );
  // Reading the saved text back must change nothing, so cleaning a clean configuration has no
  // effect.
  assert.deepEqual(wheelOver(store.text).wheel.getState().config, config);
});

test('the default rule is offered once, and an unreadable store leaves the defaults', () => {
  // Each case gives the stored value, the number of rules and the number of writes. An empty list
  // without `goiYKichHoat` gets the default rule and is saved; with the mark, an emptied list
  // stays empty.
  const cases: [unknown, number, number][] = [
    [undefined, 1, 0],
    ['{broken', 1, 0],
    [[], 1, 0],
    [{ kichHoat: [] }, 1, 1],
    [{ kichHoat: [], goiYKichHoat: true }, 0, 0],
  ];
  for (const [stored, rules, writes] of cases) {
    const { wheel, store } = wheelOver(stored);
    assert.deepEqual([wheel.getState().config.kichHoat.length, store.writes], [rules, writes]);
  }
});
