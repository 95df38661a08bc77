import { type Response, Router } from 'express';
import { bodyOf, messageOf, UserError } from '../core/http.ts';
import { chuyenCanh, doc, docCauHinh, docDanhSachCanh, luuCauHinh } from '../obs/index.ts';

/** The link as the pages see it; of the password only that there is one. */
function traTrangThai(res: Response): void {
  const { url, matKhau } = docCauHinh();
  res.json({ ...doc(), url, coMatKhau: matKhau !== '' });
}

export const obsRouter: Router = Router();

obsRouter.get('/', (_req, res) => traTrangThai(res));

obsRouter.put('/', (req, res) => {
  const { url, matKhau, bat } = bodyOf(req);
  if (url !== undefined && !/^wss?:\/\//i.test(String(url))) {
    throw new UserError(400, 'Địa chỉ phải bắt đầu bằng ws:// hoặc wss://');
  }
  luuCauHinh({ url, matKhau, bat });
  traTrangThai(res);
});

obsRouter.post('/doc-canh', async (_req, res) => {
  await docDanhSachCanh();
  res.json(doc());
});

obsRouter.post('/thu-chuyen-canh', async (req, res) => {
  const { canh, giay } = bodyOf(req);
  try {
    await chuyenCanh(String(canh ?? ''), Number(giay) || 0);
  } catch (error) {
    throw new UserError(400, messageOf(error));
  }
  res.json({ ok: true });
});
