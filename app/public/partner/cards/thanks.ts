/*
 * Fills the greeting card from the partner overview and reveals it once its texts and copy button
 * are ready. An owner sees a preview with a placeholder name and a masked code.
 */
import type { PartnerOverview } from '../../../types/partner.ts';
import { copyText } from '../../shared/lib/copy-text.ts';
import { byId } from '../../shared/lib/dom.ts';

export function drawThanks({ vaiTro, ten, maPartner, banSom }: PartnerOverview, commission: string): void {
  const isPreview = vaiTro === 'owner';
  byId('partner-name').textContent = isPreview ? 'Partner của bạn' : ten || 'bạn';
  byId('partner-code').textContent = isPreview ? 'P•••••' : maPartner || '—';
  byId('commission').textContent = commission;
  if (banSom) {
    byId('early-build').textContent =
      `Trải nghiệm phiên bản mới trước khi phát hành chính thức — bản sớm hiện có: Velmora ${banSom.phienBan}.`;
  }
  byId('copy-code').onclick = async () => {
    // The label changes only when copying has succeeded.
    if (await copyText(maPartner ?? '')) byId('copy-code').textContent = 'Đã chép';
  };
  byId('thanks').hidden = false;
}
