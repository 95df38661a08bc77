/*
 * Drives the jar design routes over HTTP against a cloud set up for the tests: installing a
 * picture, serving it and passing refusals on. `openRelay` mounts the routes beside the installed
 * pictures and registers one design under `ID`. The first test expects no picture folder at all,
 * so it has to stay ahead of the one that installs.
 */
import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import { existsSync, readdirSync } from 'node:fs';
import { type TestContext, test } from 'node:test';
import { createHuQuaAiRouter, installedDesigns, THU_MUC } from '../../../app/server/routes/jar-designs.ts';
import { openApi } from '../../support/api-bench.ts';
import { openCloud } from '../../support/cloud-bench.ts';

/**
 * The mixed case makes a change of case in the stored file name show up.
 */
const ID = '01234567-89AB-cdef-0123-456789abcdef';
/**
 * The PNG signature, padded with zeros by Buffer.concat up to `length`.
 */
const pngOf = (length: number) => Buffer.concat([Buffer.from('89504e470d0a1a0a', 'hex')], length);

async function openRelay(t: TestContext) {
  const { cloud, service } = await openCloud(t);
  const api = await openApi({ '/ai': createHuQuaAiRouter(cloud) });
  api.app.use('/installed', installedDesigns());
  await api.call('POST /ai', { id: ID, ten: 'Na', phongCach: 'sen' });
  const refusalOf = async (route: string) => {
    const { status, data } = await api.call(route, {});
    return `${status} ${data.error}`;
  };
  return { ...api, cloud, service, refusalOf };
}

test('a bad id or a bad picture is refused and leaves no file', async t => {
  const { url, service, refusalOf } = await openRelay(t);
  // Decoded, '../' has three characters and replaces three of the id, so the text keeps the usual
  // length of 36 and cannot be refused for its length.
  assert.equal(await refusalOf(`POST /ai/..%2F${ID.slice(3)}/cai`), '400 Mã thiết kế không hợp lệ.');
  assert.equal(await refusalOf('POST /ai/cute/yeu-thich'), '400 Mã thiết kế không hợp lệ.');
  assert.equal(await refusalOf('POST /ai/cute/kho'), '400 Hũ mặc định không thể xóa.');
  assert.equal((await fetch(`${url}/ai/cute/anh`)).status, 404);
  // No picture, one a byte shorter than the 24 bytes accepted in the next test, one a byte above
  // 20,000,000, and one without the PNG signature.
  for (const bytes of [undefined, pngOf(23), pngOf(20_000_001), Buffer.alloc(99, 0xff)]) {
    service.jarDesigns.png = bytes?.toString('base64');
    assert.equal(await refusalOf(`POST /ai/${ID}/cai`), '502 Ảnh tải về không hợp lệ.');
  }
  assert.equal(existsSync(THU_MUC), false);
});

test('a second install replaces the first, under the id as it was written', async t => {
  const { url, call, service } = await openRelay(t);
  // The second picture is shorter than the first, so bytes left over from the first would show in
  // the comparison.
  for (const bytes of [pngOf(90), pngOf(24)]) {
    service.jarDesigns.png = bytes.toString('base64');
    assert.deepEqual((await call(`POST /ai/${ID}/cai`)).data, { url: `/hu-qua-ai/anh/${ID}.png`, ten: 'Na' });
    for (const path of [`/installed/${ID}.png`, `/ai/${ID}/anh`])
      assert.deepEqual(Buffer.from(await (await fetch(url + path)).arrayBuffer()), bytes);
  }
  assert.deepEqual(readdirSync(THU_MUC), [`${ID}.png`]);
});

test("the cloud's refusals keep their status and words", async t => {
  const { cloud, refusalOf } = await openRelay(t);
  // 36 zeros pass the check of the id but name no design, so this 404 comes from the cloud.
  assert.equal(await refusalOf(`POST /ai/${'0'.repeat(36)}/cai`), '404 Không tìm thấy thiết kế.');
  await cloud.logout();
  assert.equal(await refusalOf(`POST /ai/${ID}/cai`), '502 Chưa đăng nhập tài khoản đám mây.');
});
