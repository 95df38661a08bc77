/*
 * Checks the words and choices shown in the sidebar: the lit row, the connection, the TikTok
 * account, the role badge and the partner notices. Each function is called directly with a state
 * object, no browser involved. Many cases leave fields out or set them to null, since the texts
 * have to make sense with partial data.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { statusLineText } from '../../../app/public/shared/lib/reader-status.ts';
import { roleText } from '../../../app/public/shared/lib/sidebar/cloud-account.ts';
import { dangMo, NAV_ITEMS } from '../../../app/public/shared/lib/sidebar/nav-items.ts';
import {
  partnerLinkText,
  payoutReminderText,
} from '../../../app/public/shared/lib/sidebar/partner-notices.ts';
import { chuTaiKhoan } from '../../../app/public/shared/lib/sidebar/tiktok-account.ts';

test('which main row a path lights', () => {
  // A row covers its path with or without a trailing slash and everything beneath it, but not a
  // longer word: '/admins' lights nothing. One row can also cover another path, as '/chua-admin/'
  // under Donate.
  const paths = {
    '/admin': 'Trò chơi Tự Động',
    '/admin/': 'Trò chơi Tự Động',
    '/admin/x/y': 'Trò chơi Tự Động',
    '/admins': undefined,
    '/chua-admin/': 'Donate',
    '/deck/': 'Tapdesk',
    '/partner/': undefined,
  };
  for (const [path, label] of Object.entries(paths)) {
    assert.equal(NAV_ITEMS.find(item => dangMo(item, path))?.label, label, path);
  }
});

test('the connection and the TikTok account in words', () => {
  assert.equal(statusLineText({ status: 'waiting', username: 'linh' }), 'Đang chờ lên sóng @linh');
  assert.equal(statusLineText({}), 'Chưa kết nối');
  // `running` is decided first: while Chrome is off, neither false nor null for `loggedIn` alters
  // the words, and a missing state reads the same. When logged in without a name, the text says
  // just that.
  const names = [
    chuTaiKhoan({ running: true, loggedIn: true, username: 'linh' }),
    chuTaiKhoan({ running: true, loggedIn: true, username: null }),
    chuTaiKhoan({ running: true, loggedIn: false, username: null }),
    chuTaiKhoan({ running: false, loggedIn: false, username: null }),
    chuTaiKhoan({ running: false, loggedIn: null, username: null }),
    chuTaiKhoan(undefined),
  ].map(({ name }) => name);
  const [off] = ['Chrome chưa chạy'];
  assert.deepEqual(names, ['@linh', 'Đã đăng nhập', 'Chưa đăng nhập', off, off, off]);
});

test('the role badge', () => {
  // The shared base is a logged-in account with a partner code; each check changes what it is
  // about.
  const status = {
    baseUrl: '',
    loggedIn: true,
    username: 'a',
    expiresAt: null,
    lastBackupAt: null,
    maPartner: 'VZ1',
  };
  assert.equal(roleText({ ...status, role: 'partner' }), 'PARTNER · VZ1');
  assert.equal(roleText({ ...status, role: 'partner', maPartner: null }), 'PARTNER');
  assert.equal(roleText({ ...status, role: 'owner' }), 'CHỦ');
  assert.equal(roleText({ ...status, role: 'user' }), null);
  // A role left over in the state gives no badge once the account is logged out.
  assert.equal(roleText({ ...status, role: 'partner', loggedIn: false }), null);
});

test('the words of the partner notices', () => {
  // The ISO date is turned round to day/month/year. In the check below, no date is given: the
  // sentence about the next period disappears and the day falls back to 15.
  assert.match(
    payoutReminderText({ ngay: 20, keTiep: '2026-11-20' }),
    /ngày 20 hằng tháng\. Kỳ kế tiếp: 20\/11\/2026\.\n/,
  );
  assert.match(payoutReminderText({}), /ngày 15 hằng tháng\.\n/);
  const partner = { ten: 'Minh', maPartner: 'VZ1' };
  // The second result has `ok: false` but is not a failure, because the account already belongs to
  // a partner. The third has no `partner` object, so the name comes from `tenPartner` and the note
  // is used as the reason.
  const results = [
    partnerLinkText({ ok: true, partner }),
    partnerLinkText({ ok: false, lyDo: 'da-co-partner' }),
    partnerLinkText({ ok: false, tenPartner: 'Lan', note: 'vé hết hạn' }),
  ];
  assert.deepEqual(results, [
    { text: 'Tài khoản này đã được gắn vào Partner Minh (VZ1).', failed: false },
    { text: 'Tài khoản đã thuộc một Partner.', failed: false },
    { text: 'Không gắn được vào Partner Lan: vé hết hạn.', failed: true },
  ]);
});
