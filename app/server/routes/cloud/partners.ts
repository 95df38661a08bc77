// The service computes every figure and judges every input; these routes only pass them on.
import { Router } from 'express';
import { asText } from '../../../common/fields.ts';
import { messageOf } from '../../../common/message-of.ts';
import type { Cloud } from '../../cloud/client.ts';
import { flagsOf } from '../../cloud/cloud-error.ts';
import { refuseOtherAccount } from '../../cloud/form-account.ts';
import type { PartnerCai } from '../../cloud/partner-cai.ts';
import { bodyOf, UserError } from '../../core/http.ts';
import { sendCloudError } from './failures.ts';

/** To an account without the role, the service says that there is no such page. */
const orMarker = (marker: string) => (error: unknown) =>
  flagsOf(error).status === 404 ? { [marker]: true } : sendCloudError(error);

/** These statuses of the service mean that the input was wrong. */
const refusedAt =
  (...statuses: unknown[]) =>
  (error: unknown) => {
    // An error without a status finds no match in the list and becomes 502. With refusedAt(400,
    // 404) a 404 of the service turns into 400, while a 500 turns into 502.
    throw new UserError(statuses.includes(flagsOf(error).status) ? 400 : 502, messageOf(error));
  };

/**
 * A 404 becomes an ordinary answer, { khongPhaiPartner: true }, which the page reads as data;
 * other failures still throw through sendCloudError.
 */
const notPartner = orMarker('khongPhaiPartner');
const refused = refusedAt(400);

export function partnerRoutes(cloud: Cloud, partnerCai: PartnerCai): Router {
  return Router()
    .get('/partner-cai', (_req, res) =>
      res.json({ partnerCai: partnerCai.thongTin(), ketQua: partnerCai.ketQuaCuoi() }),
    )
    .get('/partner', async (_req, res) => res.json(await cloud.partnerTongQuan().catch(notPartner)))
    .get('/partner/nhan-tien', async (_req, res) => res.json(await cloud.partnerNhanTien().catch(notPartner)))
    .post('/partner/nhan-tien', async (req, res) => {
      const { nganHang, soTaiKhoan, chuTaiKhoan, anhQr } = bodyOf(req);
      // Stands before the save, so that when it throws, no bank details are sent.
      refuseOtherAccount(cloud, req.query['account']);
      // The four fields are picked by name, so others in the body go no further. An empty anhQr is
      // left undefined.
      const details = { nganHang, soTaiKhoan, chuTaiKhoan, anhQr: anhQr || undefined };
      res.json(await cloud.partnerLuuNhanTien(details).catch(refused));
    })
    .get('/chu-partner', async (_req, res) =>
      res.json(await cloud.chuPartner().catch(orMarker('khongPhaiChu'))),
    )
    .post('/chu-partner/vai-tro', async (req, res) => {
      const { so, lam, ten } = bodyOf(req);
      // Only a real false turns lam off; a body without it counts as true. An unreadable so is
      // sent as empty text for the service to judge, and an empty ten as null.
      const change = { so: asText(so) ?? '', lam: lam !== false, ten: ten || null };
      res.json(await cloud.chuDatPartner(change).catch(refused));
    })
    .post('/chu-partner/chi-tra', async (req, res) => {
      const { partnerId, ghiChu } = bodyOf(req);
      // As above, an unreadable partnerId goes out as empty text, and the service's 400 then comes
      // back as the refusal.
      const payout = { partnerId: asText(partnerId) ?? '', ghiChu: ghiChu || null };
      res.json(await cloud.chuChiTra(payout).catch(refused));
    })
    .get('/chu-partner/nhan-tien/:id', async (req, res) =>
      res.json(await cloud.chuNhanTien(req.params.id).catch(refusedAt(400, 404))),
    );
}
