/*
 * Signs the app in and out of the cloud, registers accounts and manages the login remembered on
 * this machine. A login takes either the typed password or the stored one, and its outcome decides
 * whether the stored one is kept, replaced or dropped. All requests share the one `remembered`
 * object, which can therefore change while a login is waiting for the cloud.
 */
import { Router } from 'express';
import { asText, type Fields } from '../../../common/fields.ts';
import { guarded } from '../../../common/guarded.ts';
import type { Cloud } from '../../cloud/client.ts';
import type { PartnerCai } from '../../cloud/partner-cai.ts';
import { GhiNhoDangNhap } from '../../cloud/remembered-login.ts';
import { bodyOf, UserError } from '../../core/http.ts';
import { settings } from '../../store/index.ts';
import { sendCloudError } from './failures.ts';

const remembered = new GhiNhoDangNhap(settings);

/**
 * Every refusal carries `needMatKhau`, so the page can tell that a password must be typed.
 */
function rememberedLogin(typedName: string) {
  const { username } = remembered.trangThai();
  const password = remembered.matKhau();
  const askAgain = (sentence: string) => new UserError(400, sentence, { needMatKhau: true });
  // The stored password belongs to one account and must not be sent along with another name.
  if (typedName && username && typedName !== username) {
    throw askAgain(`Máy này chỉ lưu mật khẩu cho ${username}. Nhập mật khẩu cho số vừa gõ.`);
  }
  if (!password) {
    remembered.quenMatKhau();
    throw askAgain('Không đọc được mật khẩu đã lưu trên máy này. Nhập lại mật khẩu.');
  }
  return { username: typedName || (username ?? ''), password };
}

function readLogin(body: Fields) {
  const typed = { username: (asText(body.username) ?? '').trim(), password: asText(body.password) ?? '' };
  // A typed password wins over the stored one, even if the page asks for the latter.
  const isRemembered = body.dungMatKhauDaNho === true && !typed.password;
  const { username, password } = isRemembered ? rememberedLogin(typed.username) : typed;
  if (!username || !password) throw new UserError(400, 'Nhập tên đăng nhập và mật khẩu.');
  return { username, password, isRemembered };
}

async function login(cloud: Cloud, partnerCai: PartnerCai, body: Fields) {
  const { username, password, isRemembered } = readLogin(body);
  // The value is copied before the wait. If it differs when the login fails, another request has
  // changed the stored login meanwhile, and that newer one must not be wiped.
  const { changes } = remembered;
  const account = await cloud.login(username, password).catch(error => {
    if (isRemembered && changes === remembered.changes) remembered.quenMatKhau();
    return sendCloudError(error);
  });
  // An explicit false forgets everything, while true or a login with the stored password saves
  // again. Otherwise, whatever is stored stays as it is. The name that the cloud returns is
  // preferred to the typed one.
  if (body.ghiNho === false) remembered.quenHet();
  else if (body.ghiNho === true || isRemembered)
    remembered.luu(asText(account?.username) ?? username, password);
  // Runs only after a successful login, since a failed one has already left through the catch.
  const partnerGan = await partnerCai.ganNeuCo();
  return { account, status: cloud.status(), partnerGan };
}

async function register(cloud: Cloud, body: Fields): Promise<Fields> {
  const [phone, password, email] = [
    asText(body.phone)?.trim(),
    asText(body.password),
    asText(body.email)?.trim(),
  ];
  if (!phone || !password) throw new UserError(400, 'Nhập số điện thoại và mật khẩu.');
  if (!email) throw new UserError(400, 'Nhập email để sau này lấy lại mật khẩu.');
  // The token is split off so that the page gets the rest of the reply without it.
  const { token: _notForPages, ...reply } = await cloud
    .register(phone, password, email)
    .catch(sendCloudError);
  return reply;
}

export function accountRoutes(cloud: Cloud, partnerCai: PartnerCai): Router {
  return Router()
    .get('/status', (_req, res) => res.json(cloud.status()))
    .get('/remembered', (_req, res) => res.json(remembered.trangThai()))
    .delete('/remembered', (_req, res) => {
      remembered.quenHet();
      res.json({ ok: true });
    })
    .post('/login', async (req, res) => res.json(await login(cloud, partnerCai, bodyOf(req))))
    .post('/register', async (req, res) => res.status(201).json(await register(cloud, bodyOf(req))))
    .post('/logout', (_req, res) => {
      // The password is dropped on logout; otherwise the next login could use it without anyone
      // typing it.
      remembered.quenMatKhau();
      // The machine is signed out at once, however long the cloud takes to hear of it.
      guarded('cloud/logout', () => cloud.logout());
      res.json({ status: cloud.status() });
    });
}
