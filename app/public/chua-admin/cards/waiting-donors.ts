// Donors who declared a TikTok ID and never wrote their code: the streamer may link them by hand.
import type { WaitingDonor, WaitingDonorsAnswer } from '../../../types/temple.ts';
import { Announced } from '../../shared/lib/announced.ts';
import { whileBusy } from '../../shared/lib/busy-button.ts';
import { byId, el } from '../../shared/lib/dom.ts';
import { hoiDialog } from '../../shared/lib/layers/question.ts';
import { notice, noticeFailure, onPress, pollWhileVisible } from '../../shared/lib/setup-page/page.ts';
import { formatNumber } from '../../shared/lib/vietnamese.ts';
import { whenChanged } from '../../shared/lib/when-changed.ts';
import { callTemple, type TempleState } from '../frame/temple-state.ts';

/**
 * Lists the donors whose declared TikTok ID is still unconfirmed, and joins the ID to the donor
 * when the streamer agrees. `read` fetches the list at the start, on a timer and on demand, and a
 * finished link brings a newer list in its own answer. Both end in the same `list`, which redraws
 * the rows and hides the card when nobody waits.
 */
const POLL_MS = 30_000;

function claimLine({ tiktokCho, kcQua, tenTiktok, tiktokId }: WaitingDonor): string {
  const gifts = kcQua
    ? `quà xu trên trang bạn: ${formatNumber(kcQua)} KC (tên trên live: ${tenTiktok || tiktokCho})`
    : 'ID này chưa tặng quà trên trang bạn';
  return `khai @${tiktokCho} · ${gifts}${tiktokId ? ` · đang gộp theo @${tiktokId}` : ''}`;
}

export function startWaitingDonors(temple: TempleState): void {
  const list = new Announced(
    whenChanged((donors: WaitingDonor[]) => {
      byId('cd-cho').hidden = donors.length === 0;
      byId('cho-ds').replaceChildren(...donors.map(rowOf));
    }),
  );

  async function link({ donorId, ten, tiktokCho }: WaitingDonor, pressed: HTMLButtonElement): Promise<void> {
    const question = `Gộp ID TikTok @${tiktokCho} vào thí chủ "${ten}"? Điểm quà xu của ID này sẽ cộng vào tài khoản đó.`;
    if (!(await hoiDialog(question, 'Gộp'))) return;
    // The answer already holds the list as it is after the link, so no second read is needed; the
    // refresh below is for the temple's own state.
    const { ds } = await whileBusy(pressed, () => callTemple<WaitingDonorsAnswer>('/xac-nhan', { donorId }));
    list.hear(ds);
    await temple.refresh();
    notice(`Đã gộp @${tiktokCho} vào thí chủ ${ten}.`);
  }

  function rowOf(donor: WaitingDonor): HTMLElement {
    const merge = el('button', { type: 'button', className: 'btn btn-sm' }, 'Gộp');
    merge.onclick = () => link(donor, merge).catch(noticeFailure);
    const claim = el('span', { className: 'hint block' }, claimLine(donor));
    return el('div', { className: 'with-button' }, el('span', {}, el('b', {}, donor.ten), claim), merge);
  }

  async function read(): Promise<void> {
    // Taken before the request goes out, so that it belongs to the moment of asking and not to
    // that of the answer.
    const take = list.ask();
    // A failed call is taken as an empty list, which hides the card.
    take((await callTemple<WaitingDonorsAnswer>('/cho-xac-minh').catch(() => null))?.ds ?? []);
  }

  onPress('cho-lam-moi', read);
  pollWhileVisible(POLL_MS, read);
  void read();
}
