/*
 * Sends raw room messages through a live room and reads back the diagnostic files, which hold one
 * JSON object to a line. Gifts go to one book, odd messages and badges to a second and fan club
 * findings to a third. The files stay in the data folder from one test to the next, so later tests
 * build on what earlier ones left. The last test blocks a file to show that the events do not
 * depend on it.
 */
import assert from 'node:assert/strict';
import { existsSync, mkdirSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { test } from 'node:test';
import { setImmediate as turn } from 'node:timers/promises';
import * as wire from '../../stand-ins/webcast-frames.ts';
import { dataRoot } from '../../support/data-folder.ts';
import { liveRoom } from '../../support/live-room.ts';

const { LAN: lan } = wire;
const { rose } = wire.GIFTS;

const file = (name: string) => join(dataRoot, 'data', name);

/** The lines of a file without their times, once those of this turn are written. */
async function linesOf(name: string): Promise<unknown[]> {
  await turn();
  const lines = readFileSync(file(name), 'utf8').trimEnd().split('\n');
  return lines.map(line => {
    const { luc, ...fields } = JSON.parse(line);
    // The time differs on each run, so it is checked for its UTC form and then left out of the
    // comparison.
    assert.match(luc, /^\d{4}-\d\d-\d\dT[\d:.]+Z$/);
    return fields;
  });
}

test('the gift book has one line for each gift message', async () => {
  const live = liveRoom();
  const press = wire.gift(lan, rose, { count: 2, groupId: 1_767 });
  // The same message arrives twice but gets one line. The 8 s that follow close the streak and
  // count its 2 units, so the end message brings nothing new and is noted with soMoi 0.
  live.send(press, press);
  live.pass(8);
  live.send(wire.gift(lan, rose, { count: 2, groupId: 1_767, end: true }));
  const line = {
    qua: '5655',
    ten: 'Rose',
    xu: 1,
    nguoi: 'Lan',
    id: 'lan.test',
    dem: 2,
    nhom: '1767',
    noi: true,
  };
  assert.deepEqual(await linesOf('nhat-ky-qua.jsonl'), [
    { ...line, het: 0, xuLy: 'giua-chuoi' },
    { ...line, het: 1, xuLy: 'dem', soMoi: 0 },
  ]);
});

test('a full gift book begins anew and keeps one older copy', async () => {
  const live = liveRoom();
  // One byte over 4 MiB makes the file full. The next gift moves it aside whole, so the new book
  // holds a single line.
  writeFileSync(file('nhat-ky-qua.jsonl'), 'x'.repeat(4 * 1024 * 1024 + 1));
  live.send(wire.gift(lan, rose));
  assert.equal((await linesOf('nhat-ky-qua.jsonl')).length, 1);
  assert.equal(statSync(file('nhat-ky-qua.jsonl.1')).size, 4 * 1024 * 1024 + 1);
});

test('odd messages and badges are kept for study, each kind of badge once', async () => {
  const live = liveRoom();
  live.send(
    wire.member({ ...lan, guardian: true }),
    wire.member({ ...lan, guardian: true, fanClubLevel: 2 }),
    wire.member(lan, { action: 26 }),
    wire.barrage(lan, { msgType: 10, fanClubLevel: 8 }),
    wire.barrage(lan, { msgType: 11, fanClubLevel: 8 }),
    wire.barrage(lan, { msgType: 100, key: 'gift_gallery' }),
  );
  const who = { chu: '', ten: 'Lan', id: 'lan.test' };
  // Six messages give four lines: the guardian badge comes twice but is noted once, and the
  // barrage with msgType 11 leaves nothing here.
  assert.deepEqual(await linesOf('nhat-ky-tin-la.jsonl'), [
    {
      loai: 'huy-hieu',
      ...who,
      sceneType: 6,
      displayType: 1,
      anh: 'webcast-va/guardian.png',
      str: '',
      privilegeId: '76',
    },
    { loai: 'member', action: 26, key: 'live_room_enter_toast', ...who },
    { loai: 'barrage', msgType: 10, ...who, lenCap: 8 },
    { loai: 'barrage', msgType: 100, key: 'gift_gallery', ...who, nhan: false },
  ]);
  const fanClub = { id: 'lan.test', fansClubInfo: null, fansClub: null };
  // Both barrages carry level 8, yet only one line is kept for it.
  assert.deepEqual(await linesOf('nhat-ky-tim-doi.jsonl'), [
    { ...fanClub, cap: 2, huyHieu: [{ sceneType: 10, privilegeLogExtra: { level: '2' } }] },
    { ...fanClub, cap: 8, huyHieu: [] },
  ]);
  assert.equal(existsSync(file('soi-barrage.jsonl')), false);
});

test('a show goes on without its diary', async () => {
  const live = liveRoom();
  rmSync(file('nhat-ky-qua.jsonl'));
  // A folder in place of the file makes every write to it fail. The rmSync above throws if the
  // file is absent, so an earlier test must have written it.
  mkdirSync(file('nhat-ky-qua.jsonl'));
  live.send(wire.gift(lan, rose, { count: 3, end: true }));
  // Gives the failing write time to report its error before the check; the gift must still be
  // heard exactly once.
  await turn();
  assert.equal(live.heard().length, 1);
});
