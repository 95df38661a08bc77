/*
 * Follows gifts from the temple to the cloud's books and checks that nothing is lost, doubled or
 * booked to the wrong account. Each test sets how the stage's cloud routes answer, gives gifts and
 * lets the clock run; then it compares the booked rows with the gifts and with the counts of
 * dropped ones. The waits after failures, the limits of the queue, the saved state and the codes
 * sent from comments are tested in the same way.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { Fields } from '../../../app/common/fields.ts';
import type { MeritQueueRow } from '../../../app/server/temple/local-state.ts';
import { randomFrom } from '../../support/random.ts';
import { gift, HOUR, MINUTE, refuse, TempleStage } from '../../support/temple-stage.ts';

const carries = (body: Fields, name: string) =>
  (body['qua'] as MeritQueueRow[]).some(({ ten }) => ten === name);
const booked = (stage: TempleStage, account: 'an' | 'binh' = 'an') => [...stage.books[account].rows.values()];

test('an evening of faults: the books of both accounts hold every gift once', async () => {
  const stage = new TempleStage();
  // The fixed seed gives the same gifts, weather and pauses in each run, so a failure can be
  // repeated.
  const random = randomFrom(7);
  const given = { an: [] as string[], binh: [] as string[] };
  const weathers = ['fine', 'offline', 'reply lost', 'slow', 503, 409, 401, 404] as const;
  let weather: (typeof weathers)[number] = 'fine';
  stage.routes['/qua'] = async body => {
    if (weather === 'offline') refuse();
    if (typeof weather === 'number') refuse(weather);
    if (carries(body, 'refused')) refuse(422);
    if (carries(body, 'poison')) refuse(500);
    // The order matters: for 'reply lost' the gifts are booked before the call fails. The sender
    // cannot tell this from a call that never arrived and sends them again, and the books must
    // still hold them once.
    const reply = stage.book(body);
    if (weather === 'reply lost') refuse();
    if (weather === 'slow') await new Promise<void>(resolve => stage.clock.after(12_000, resolve));
    return reply;
  };
  const dropped = { hong: 0, doc: 0, cu: 0, day: 0, trang: 0 };
  // Adds up the drop counts before each restart, since they are not carried over to the next run.
  const countDrops = () => {
    for (const [reason, count] of Object.entries(stage.chua.state().boLyDo))
      dropped[reason as 'hong'] += count;
  };
  let step = 0;
  const play = async () => {
    const coins = 1 + Math.floor(random() * 500);
    stage.chua.nhanQua(gift(coins, `viewer ${++step}`));
    // The gift is noted under the account signed in at this moment, whichever account is active
    // when it is finally sent.
    given[stage.username!].push(`viewer ${step}: ${coins}`);
    await stage.clock.pass(random() * 14_000);
  };
  while (step < 2000) {
    if (step % 25 === 0)
      weather = random() < 0.5 ? 'fine' : weathers[Math.floor(random() * weathers.length)]!;
    if (step % 170 === 0) stage.username = stage.username === 'an' ? 'binh' : 'an';
    if (step % 400 === 100) stage.chua.nhanQua(gift(9, 'refused'));
    if (step % 400 === 300) stage.chua.nhanQua(gift(9, 'poison'));
    if (step % 90 === 45) stage.clock.jump(random() < 0.5 ? HOUR : -HOUR);
    if (step % 230 === 229) {
      countDrops();
      stage.restart();
    }
    await play();
  }
  weather = 'fine';
  for (const account of ['an', 'binh'] as const) {
    stage.username = account;
    for (let count = 0; count < 200; count++) await play();
    await stage.clock.pass(5 * MINUTE);
    const entries = booked(stage, account).map(({ ten, xu }) => `${ten}: ${xu}`);
    // The step number makes each name unique, so a gift that is missing, doubled or in the other
    // account's books changes the sorted list.
    assert.deepEqual(entries.sort(), given[account].sort());
    assert.equal(stage.chua.state().hangDoi, 0);
  }
  countDrops();
  // 'refused' is given at steps 100, 500, 900, 1300 and 1700, and 'poison' 200 steps after each of
  // them, so five of each must be dropped and nothing else.
  assert.deepEqual(dropped, { hong: 5, doc: 5, cu: 0, day: 0, trang: 0 });
});

test('a large gift is split under one key, and only the five fields go out', async () => {
  const stage = new TempleStage();
  assert.equal(stage.chua.nhanQua(gift(1_000_001, '@Lan\ud83d', { uniqueId: '@Lan.Anh' })), 1_000_001);
  const luc = stage.clock.now();
  await stage.clock.pass(5000);
  const [first, second] = booked(stage);
  assert.match(first!.key, /^q[0-9a-f]{32}$/);
  assert.equal(first!.xu, 1_000_000);
  // A row holds at most 1,000,000 coins, so the last coin gets a row of its own with '-1' after
  // the key. luc is the time of the gift, not of the sending five seconds later.
  assert.deepEqual(second, { key: `${first!.key}-1`, tiktokId: 'lan.anh', ten: 'Lan', xu: 1, luc });
});

test('failures back off to two minutes, an outage costs no row, and a forced run skips the wait', async () => {
  const stage = new TempleStage();
  const start = stage.clock.now();
  const seconds: number[] = [];
  stage.routes['/qua'] = () => {
    seconds.push((stage.clock.now() - start) / 1000);
    return refuse(503);
  };
  for (let count = 0; count < 5; count++) stage.chua.nhanQua(gift(1));
  await stage.clock.pass(HOUR);
  // The waits between runs are 10, 20, 40 and 80 seconds and then 120 each time. The run at 35
  // seconds makes three calls.
  assert.deepEqual(seconds.slice(0, 9), [5, 15, 35, 35, 35, 75, 155, 275, 395]);
  stage.routes['/qua'] = body => stage.book(body);
  // The next automatic run may be up to two minutes away; calling sync sends all five rows now.
  const { daGui, daBo, loiGui } = await stage.chua.sync();
  assert.deepEqual([daGui, daBo, loiGui], [5, 0, '']);
});

test('a row that breaks the cloud holds up the others for 70 s, also while gifts keep coming', async () => {
  const stage = new TempleStage();
  stage.routes['/qua'] = body => (carries(body, 'poison') ? refuse(500) : stage.book(body));
  stage.chua.nhanQua(gift(1, 'poison'));
  // Eight gifts ten seconds apart take 80 seconds. If each new gift put off the next attempt,
  // nothing would be booked by then.
  for (let count = 0; count < 8; count++) {
    stage.chua.nhanQua(gift(1));
    await stage.clock.pass(10_000);
  }
  assert.ok(booked(stage).length > 0);
});

test('a 409 holds rows for six hours and asks once a minute; choosing a mode lifts the hold', async () => {
  const stage = new TempleStage();
  stage.routes['/qua'] = () => refuse(409);
  stage.chua.nhanQua(gift(1));
  await stage.clock.pass(6 * HOUR);
  // Six hours at one call a minute make 360, and the gift is still held at the end of them.
  assert.equal(stage.calls.length, 360);
  assert.equal(stage.chua.state().loiGui, 'Lỗi 409. Đang giữ 1 món (tối đa 6 giờ).');
  stage.chua.nhanQua(gift(2));
  await stage.clock.pass(10_000);
  stage.routes['/qua'] = body => stage.book(body);
  assert.equal(stage.chua.controls({ cheDo: 'qua' }).giu409, false);
  await stage.clock.pass(5000);
  // The first gift has passed its six hours and is dropped, counted under trang; the second, given
  // shortly before the mode was chosen, is booked.
  assert.deepEqual([booked(stage).map(({ xu }) => xu), stage.chua.state().boLyDo.trang], [[2], 1]);
});

test('the oldest rows leave a full queue, old rows expire, and both are counted', async () => {
  const stage = new TempleStage({ timers: false });
  for (let count = 0; count < 20_005; count++) stage.chua.nhanQua(gift(1, `viewer ${count}`));
  await stage.chua.sync();
  // The queue keeps 20,000 rows, so viewers 0 to 4 fall out. One forced run books 1000 rows,
  // oldest first.
  assert.deepEqual([booked(stage).length, booked(stage)[0]!.ten], [1000, 'viewer 5']);
  stage.clock.tick(47 * HOUR + MINUTE);
  const { boLyDo, daBo } = await stage.chua.sync();
  // The 19,000 rows left over are too old after 47 hours and a minute. With the 5 pushed out
  // earlier that makes 19,005.
  assert.deepEqual([boLyDo.day, boLyDo.cu, daBo], [5, 19_000, 19_005]);
});

test('the outcome of a call for another account touches nothing', async () => {
  const stage = new TempleStage();
  stage.routes['/qua'] = () => {
    // The account changes while the call is under way, so the 422 comes back when another user is
    // signed in. It must neither show as that user's error nor remove the row of the first.
    stage.username = 'binh';
    return refuse(422);
  };
  stage.chua.nhanQua(gift(1));
  await stage.clock.pass(5000);
  assert.deepEqual([stage.chua.state().loiGui, stage.chua.state().daBo], ['', 0]);
  stage.username = 'an';
  assert.equal(stage.chua.state().hangDoi, 1);
});

test('a burst costs one write, and a damaged field costs only itself', () => {
  const stage = new TempleStage({ timers: false });
  stage.clock.tick(HOUR);
  // An hour in which nothing happens must not write the state at all.
  assert.equal(stage.writes, 0);
  for (let count = 0; count < 50; count++) stage.chua.nhanQua(gift(1));
  stage.clock.tick(1500);
  assert.equal(stage.writes, 1);
  stage.restart(state => {
    // Neither a null nor a row with half a coin can be a valid gift; both are left out and the 50
    // good rows stay.
    (state['hangDoi'] as unknown[]).push(null, { key: 'k', xu: 1.5 });
    const khung = { bang: { noiDung: 'tu-dong' } };
    Object.assign(state, { ttCu: { luc: 'x', tt: 4 }, buoi: [], docTu: 50, khung, bangTimMd: undefined });
  });
  const { hangDoi, docTu, congTrinh, khung } = stage.chua.state();
  // docTu is raised from 50 to 100, and the damaged session counts as 0 coins. With bangTimMd
  // undefined a saved 'tu-dong' is read as 'tim', yet the same value chosen through controls
  // outlives a restart.
  assert.deepEqual([hangDoi, docTu, congTrinh.xu, khung.bang.noiDung], [50, 100, 0, 'tim']);
  stage.chua.controls({ khung: { bang: { noiDung: 'tu-dong' } } });
  stage.restart();
  assert.equal(stage.chua.state().khung.bang.noiDung, 'tu-dong');
});

test('codes in comments are reported once in ten minutes, and a refused one goes alone', async () => {
  const stage = new TempleStage();
  stage.open();
  stage.routes['/xac-minh'] = ({ ds }) => (JSON.stringify(ds).includes('bad') ? refuse(400) : { xacMinh: 1 });
  const say = (text: string, uniqueId = '@Lan') =>
    stage.chua.nhanBinhLuan({ text, uniqueId, userId: null, ten: 'Lan', avatar: null });
  // Five digits, a letter in front and an underscore are no codes, and the last text is 501
  // characters long.
  for (const text of ['VZL12345', 'aVZL1234', 'VZL_1234', `VZL1234 ${'a'.repeat(493)}`])
    assert.equal(say(text), false, text);
  say('xin xăm VZL0000');
  // An id of 25 characters is not reported.
  say('VZL1111', 'x'.repeat(25));
  say('VZL2222', 'bad');
  assert.deepEqual([say('mã vzl1234, VZL9999'), say('VZL1234')], [true, false]);
  await stage.clock.pass(5000);
  // The first code in the comment is taken, in capitals. A batch that holds 'bad' is refused as a
  // whole, so this row goes through only in a call of its own.
  assert.deepEqual(stage.callsOf('/xac-minh').at(-1), { ds: [{ tiktokId: 'lan', ma: 'VZL1234' }] });
  const { cho, daGui, ganDay } = stage.chua.state().xacMinh;
  assert.deepEqual([cho, daGui, ganDay.map(({ id }) => id)], [0, 1, ['lan']]);
  // The ten minutes run from the report, not from the comment: by now the comment is almost five
  // seconds older than that.
  await stage.clock.pass(10 * MINUTE - 1);
  assert.equal(say('VZL1234'), false);
  await stage.clock.pass(1);
  assert.equal(say('VZL1234'), true);
});
