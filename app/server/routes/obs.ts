import { type Response, Router } from 'express';
import { messageOf } from '../../common/message-of.ts';
import { bodyOf, UserError } from '../core/http.ts';
import { chenNguon, chuyenCanh, doc, docCauHinh, docDanhSachCanh, luuCauHinh } from '../obs/index.ts';

/** The link as the pages see it; of the password only that there is one. */
function traTrangThai(res: Response): void {
  const { url, matKhau } = docCauHinh();
  res.json({ ...doc(), url, coMatKhau: matKhau !== '' });
}

/** The app's own pages only: the button is no way to put foreign ones into OBS. */
function readAddress(value: unknown): string {
  const url = URL.parse(String(value ?? ''));
  if (!url) throw new UserError(400, 'URL không hợp lệ.');
  const isOwn = /^https?:$/.test(url.protocol) && ['127.0.0.1', 'localhost'].includes(url.hostname);
  if (!isOwn) throw new UserError(400, 'Chỉ chèn được URL của app Velmora.');
  return url.href;
}

function readSourceName(value: unknown): string {
  const name = String(value ?? '')
    .replace(/\s+/g, ' ')
    .trim()
    .slice(0, 60);
  // \b knows only English letters and would take "VZLớp" for the word.
  if (!/^VZL(?![\p{L}\p{M}\p{N}_])/u.test(name)) {
    throw new UserError(400, 'Tên nguồn phải bắt đầu bằng VZL.');
  }
  return name;
}

/** Every failure tells the page whether to show the set-up steps and whether a password is stored. */
function insertError(error: unknown): UserError {
  const { status, flags } = error instanceof UserError ? error : { status: 400, flags: {} };
  const coMatKhau = docCauHinh().matKhau !== '';
  return new UserError(status, messageOf(error), { canCaiDat: false, ...flags, coMatKhau });
}

export function createObsRouter(): Router {
  const router = Router();

  router.get('/', (_req, res) => traTrangThai(res));

  router.put('/', (req, res) => {
    const { url, matKhau, bat } = bodyOf(req);
    if (url !== undefined && !/^wss?:\/\//i.test(String(url))) {
      throw new UserError(400, 'Địa chỉ phải bắt đầu bằng ws:// hoặc wss://');
    }
    luuCauHinh({ url, matKhau, bat });
    traTrangThai(res);
  });

  router.post('/doc-canh', async (_req, res) => {
    await docDanhSachCanh();
    res.json(doc());
  });

  router.post('/thu-chuyen-canh', async (req, res) => {
    const { canh, giay } = bodyOf(req);
    await chuyenCanh(String(canh ?? ''), Number(giay) || 0).catch(error => {
      throw new UserError(400, messageOf(error));
    });
    res.json({ ok: true });
  });

  router.post('/chen', async (req, res) => {
    const { url, ten } = bodyOf(req);
    try {
      res.json({ ok: true, ...(await chenNguon({ url: readAddress(url), ten: readSourceName(ten) })) });
    } catch (error) {
      throw insertError(error);
    }
  });

  return router;
}
