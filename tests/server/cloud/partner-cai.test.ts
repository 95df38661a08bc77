import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import { existsSync, writeFileSync } from 'node:fs';
import { test } from 'node:test';
import { TEP } from '../../../app/server/cloud/partner-cai.ts';
import { PARTNER, PASSWORD, STREAMER } from '../../stand-ins/cloud/accounts.ts';
import type { Fault } from '../../stand-ins/cloud/faults.ts';
import { until } from '../../support/until.ts';
import { openRoutes } from './bench.ts';

const ATTACH = 'POST /partner/gan';

/**
 * The byte order mark in front has to be taken off by the reader, since JSON.parse throws on it.
 */
const leave = (ticket: object) => writeFileSync(TEP, `\uFEFF${JSON.stringify(ticket)}`);

test("the ticket waits through the partner's own sign-in, and attaches the customer", async t => {
  const { call, service, cloud, clock, partnerCai } = await openRoutes(t, null);
  // Without a replacement function, the mock counts calls and still runs the real method.
  const sent = t.mock.method(cloud, 'ganPartner');
  leave(service.partners.issueTicket());
  partnerCai.batTuDong();
  const signIn = async (username: string) =>
    (await call('POST /login', { username, password: PASSWORD })).data.partnerGan;

  assert.equal((await signIn(PARTNER)).lyDo, 'chinh-partner');
  await clock.pass(180_000);
  // Three minutes on the clock add no second call: after the refusal the ticket waits for another
  // account to sign in.
  assert.deepEqual([existsSync(TEP), sent.mock.callCount()], [true, 1]);

  const result = await signIn(STREAMER);
  assert.deepEqual([result.ok, result.tenPartner, result.luc], [true, 'Minh Anh Studio', clock.now()]);
  assert.deepEqual((await call('GET /partner-cai')).data, { partnerCai: null, ketQua: result });
});

test('a signed-in machine tries at 20 s, and then at every full minute', async t => {
  const { service, cloud, clock, partnerCai } = await openRoutes(t);
  const start = clock.now();
  const tries: number[] = [];
  t.mock.method(cloud, 'ganPartner', async () => {
    tries.push((clock.now() - start) / 1000);
    throw new Error('no network');
  });
  leave(service.partners.issueTicket());
  partnerCai.batTuDong();
  await clock.pass(180_000);
  // Full minutes count from the start, so the second try comes at 60 s and not at 20 + 60 = 80 s.
  assert.deepEqual(tries, [20, 60, 120, 180]);
});

test('only an answer of the service uses the ticket up, and no page ever reads it', async t => {
  const { call, service, partnerCai } = await openRoutes(t);
  const ve = 've-bi-mat';
  // One partnerCai serves the whole loop, so the kept cases come first: they expect ketQuaCuoi()
  // to be null still. The ticket's text sits in the messages and bodies to show that results are
  // stripped of it.
  const cases: [Fault, isKept: boolean][] = [
    ['drop', true],
    ['html', true],
    [{ page: 400 }, true],
    [{ status: 500, body: { error: `Lỗi ${ve}` } }, true],
    [{ status: 400, body: { error: `Vé ${ve} sai` } }, false],
    [{ status: 200, body: { lyDo: 'da-co-partner', ve, partner: { ve } } }, false],
  ];
  for (const [fault, isKept] of cases) {
    leave({ ve });
    service.faults.add(ATTACH, fault);
    const result = await partnerCai.ganNeuCo();
    assert.deepEqual([existsSync(TEP), partnerCai.ketQuaCuoi()], [isKept, isKept ? null : result]);
    assert.ok(!JSON.stringify([result, await call('GET /partner-cai')]).includes(ve));
  }
});

test('attempts at one moment are one call, which spares a ticket written meanwhile', async t => {
  const { service, partnerCai } = await openRoutes(t);
  // A ticket whose ve is a number counts as none.
  leave({ ve: 7 });
  assert.deepEqual([partnerCai.thongTin(), await partnerCai.ganNeuCo()], [null, null]);

  leave(service.partners.issueTicket());
  // While the answer is held back, a new ticket replaces the file; deleting by path alone
  // afterwards would lose P2.
  const letIn = service.faults.hold(ATTACH);
  const both = Promise.all([partnerCai.ganNeuCo(), partnerCai.ganNeuCo()]);
  await until(() => service.seen(ATTACH).length);
  leave({ ve: 'mới', maPartner: 'P2' });
  letIn();
  assert.deepEqual(
    (await both).map(result => result?.ok),
    [true, true],
  );
  assert.deepEqual([service.seen(ATTACH).length, partnerCai.thongTin()?.maPartner], [1, 'P2']);
});
