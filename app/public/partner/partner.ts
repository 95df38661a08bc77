// The partner centre. The cloud service computes every figure; names and notes are strangers' and go in as text.
import { messageOf } from '../../common/message-of.ts';
import type { CloudStatus } from '../../types/cloud.ts';
import type { PartnerOverview } from '../../types/partner.ts';
import { byId } from '../shared/lib/dom.ts';
import { startBlocks } from '../shared/lib/guarded.ts';
import { keepTrying } from '../shared/lib/keep-trying.ts';
import { read } from './cards/api.ts';
import { drawBooks } from './cards/books.ts';
import { startInstall } from './cards/install.ts';
import { startOwner } from './cards/owner.ts';
import { napNhanTien } from './cards/payout.ts';
import { drawThanks } from './cards/thanks.ts';

/** By then the cards have risen to their places. */
const SCROLL_AFTER_MS = 400;

function showMessage(text: string): void {
  byId('message').textContent = text;
  byId('message').hidden = false;
}

function draw(overview: PartnerOverview, account: string): void {
  const { khongPhaiPartner, vaiTro, canNhanTien, tongQuan, chiTra } = overview;
  if (khongPhaiPartner || (vaiTro !== 'partner' && vaiTro !== 'owner')) {
    showMessage(
      'Trang này dành riêng cho Partner của Velmora. Liên hệ Morvantine nếu bạn muốn trở thành đối tác.',
    );
    return;
  }
  const commission = `${overview.quyenLoi?.hoaHong ?? 50}%`;
  startBlocks({
    owner: () => vaiTro === 'owner' && startOwner(),
    thanks: () => drawThanks(overview, commission),
    install: () => startInstall(overview.congCuCaiNhanh, commission),
    payout: () => canNhanTien && napNhanTien(overview, account),
    books: () => tongQuan && drawBooks(tongQuan, chiTra?.keTiep),
  });
  if (canNhanTien && location.hash === '#nhan-tien')
    setTimeout(() => byId('payout').scrollIntoView({ behavior: 'smooth' }), SCROLL_AFTER_MS);
}

async function nap(): Promise<void> {
  try {
    // Asked for first: after a change of account in between, the form's save is refused instead of misdirected.
    const { username } = await read<CloudStatus>('/status', 'Không tải được.');
    const overview = await read<PartnerOverview>('/partner', 'Không tải được.');
    byId('message').hidden = true;
    draw(overview, username ?? '');
  } catch (error) {
    showMessage(`Không tải được số liệu Partner: ${messageOf(error)}`);
    throw error;
  }
}

void keepTrying(nap).then(() => globalThis.appReady?.());
