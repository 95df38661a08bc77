// /api/cap-nhat stands before the login: the update window may open before anybody has logged in.
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { type RequestHandler, Router } from 'express';
import { guarded } from '../../common/guarded.ts';
import type { UpdateReply } from '../../types/desktop.ts';
import { doc, hanhDong, type UpdateActions } from '../cap-nhat.ts';
import { chiMayNay, UserError } from '../core/http.ts';
import { APP_DIR, PROJECT_DIR } from '../core/paths.ts';

/** The action is only started; what comes of it arrives as a change of the state. */
const handOver =
  (action: keyof UpdateActions): RequestHandler =>
  (_req, res) => {
    let answer: unknown;
    guarded('cap-nhat', () => (answer = hanhDong()[action]()));
    if (action === 'kiemTra' && answer === false)
      throw new UserError(501, 'Chỉ bản cài đặt mới kiểm tra được.');
    res.json({ ok: true });
  };

export function createUpdatesRouter(): Router {
  const phienBanApp: string = JSON.parse(
    readFileSync(join(PROJECT_DIR ?? APP_DIR, 'package.json'), 'utf8'),
  ).version;
  // An update restarts the app and cuts the stream: that is for the person at the machine to decide.
  const atMachine = chiMayNay('Chỉ bấm được từ chính máy đang chạy app.');
  return Router()
    .get('/', (_req, res) => void res.json({ ...doc(), phienBanApp } satisfies UpdateReply))
    .post('/tai', atMachine, handOver('tai'))
    .post('/kiem-tra', atMachine, handOver('kiemTra'))
    .post('/de-sau', atMachine, handOver('deSau'));
}
