/*
 * Runs GhiNhoDangNhap against the settings store and looks at both sides: what it returns, and
 * what lies under KEY. The prefix of a stored value tells how it was sealed, aes: in plain Node
 * and dpapi: in the desktop shell. The tests share one instance and one store, so each first sets
 * the value it needs.
 */
import '../../support/data-folder.ts';
import assert from 'node:assert/strict';
import Module from 'node:module';
import { test } from 'node:test';
import { GhiNhoDangNhap } from '../../../app/server/cloud/remembered-login.ts';
import type { SecureStore } from '../../../app/server/core/desktop-shell.ts';
import { settings } from '../../../app/server/store/settings.ts';

const KEY = 'cloud_remember_secret';
const remembered = new GhiNhoDangNhap(settings);

test('the password lies sealed, and the name outlives it', () => {
  remembered.luu(' lan ', 'mật khẩu');
  assert.match(settings.get(KEY)!, /^aes:/);
  assert.deepEqual(
    [remembered.trangThai(), remembered.matKhau()],
    [{ username: 'lan', coMatKhau: true }, 'mật khẩu'],
  );
  remembered.quenMatKhau();
  assert.deepEqual(
    [remembered.trangThai(), remembered.matKhau()],
    [{ username: 'lan', coMatKhau: false }, null],
  );
  remembered.luu('lan', 'x');
  // A name of blanks counts as no name, and the password stored just before goes with it.
  remembered.luu('  ', '');
  assert.deepEqual(remembered.trangThai(), { username: null, coMatKhau: false });
});

test('only a value that failed to open is cleared', () => {
  const zeros = (count: number) => Buffer.alloc(count).toString('base64');
  // The aes: values can be tried here and fail, so they go. The others cannot be tried, for want
  // of the desktop shell or of a known prefix, so they stay although matKhau() gives null.
  const cases = {
    [`aes:${zeros(16)}`]: false,
    [`aes:${zeros(40)}`]: false,
    'dpapi:AAAA': true,
    'next:AAAA': true,
    plain: true,
  };
  for (const [stored, stays] of Object.entries(cases)) {
    settings.set(KEY, stored);
    assert.deepEqual([remembered.matKhau(), settings.get(KEY)], [null, stays ? stored : null], stored);
  }
});

test("in the desktop shell the user's own secret store seals", t => {
  const safeStorage: SecureStore = {
    isEncryptionAvailable: () => true,
    encryptString: text => Buffer.from(text).reverse(),
    decryptString: sealed => (sealed.length ? sealed.reverse().toString() : assert.fail()),
  };
  // The shell shows itself by process.versions.electron, and its safeStorage arrives through
  // require; both are faked for this test.
  Reflect.set(process.versions, 'electron', '1');
  t.after(() => Reflect.deleteProperty(process.versions, 'electron'));
  t.mock.method(Module.prototype, 'require', () => ({ safeStorage }));
  remembered.luu('lan', 'abc');
  // 'abc' reversed is 'cba', which base64 turns into dpapi:Y2Jh.
  assert.deepEqual([settings.get(KEY), remembered.matKhau()], [`dpapi:${btoa('cba')}`, 'abc']);
  settings.set(KEY, 'dpapi:');
  assert.deepEqual([remembered.matKhau(), settings.get(KEY)], [null, null]);
});
