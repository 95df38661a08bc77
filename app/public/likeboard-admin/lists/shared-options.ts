// The card "Tuỳ chọn chung cho mọi danh sách".
import { LIT_SECONDS } from '../../../common/layers/limits.ts';
import type { GiftCellTotal, GiftListOptions } from '../../../types/layers.ts';
import { callApi } from '../../shared/lib/api.ts';
import { byId, setText } from '../../shared/lib/dom.ts';
import { hoiDialog } from '../../shared/lib/layers/question.ts';
import { thongBao } from '../../shared/lib/layers/toast.ts';
import { formatNumber } from '../../shared/lib/vietnamese.ts';
import { choice, stepper, toggle } from '../frame/controls.ts';
import type { LayoutStore } from '../frame/layout-store.ts';
import { steppedGlow } from './reshape.ts';

/**
 * Keyed by the type of the option, so a mode added there without a hint here fails the type check.
 */
const GOLD_HINTS: Record<GiftListOptions['noiBat'], string> = {
  tat: 'Mọi ô cùng nền tối, chỉ vàng lúc vừa nhận quà',
  'dan-dau': 'Ô có tổng cao nhất mỗi danh sách luôn nền vàng',
  chon: 'Chọn một ô rồi bấm ★ để cho ô đó nền vàng',
};

function sumText(totals: GiftCellTotal[]): string {
  // Starts from 0, so no totals at all still give a figure. Values of 10 and 5 with counts of 2
  // and 1 add up to 15 💎 and 3 món.
  const sum = (field: keyof GiftCellTotal) => formatNumber(totals.reduce((all, one) => all + one[field], 0));
  return `${sum('giaTri')} 💎 · ${sum('soLuong')} món`;
}

async function resetTotals(): Promise<void> {
  if (
    !(await hoiDialog('Đưa mọi con số trên các danh sách quà về 0? Các ô quà vẫn giữ nguyên.', 'Về 0', true))
  )
    return;
  // Asks the server to clear the totals and changes nothing on the page; the sums are drawn again
  // when the store next draws.
  const { ok } = await callApi('/api/lop-phu/dat-lai', { method: 'POST' });
  if (!ok) thongBao('Không đặt lại được bảng quà', 'loi');
}

export function startSharedOptions(store: LayoutStore): void {
  // The patch names only the option that changed, so the controls do not send each other's values.
  const save = (qua: Partial<GiftListOptions>) => store.luu({ qua });
  const drawNumber = choice<GiftListOptions['so']>('qua-so', so => save({ so }));
  const drawEffect = toggle('qua-hieu-ung', hieuUng => save({ hieuUng }));
  // The step is worked out from the store's current seconds. Upwards 10 goes to 11 and then 16;
  // downwards 16 goes to 11 and then 10, so the same stops are met both ways.
  const drawGlow = stepper(
    'qua-sang',
    way => store.config && save({ sangGiay: steppedGlow(store.config.qua.sangGiay, way) }),
  );
  const drawGold = choice<GiftListOptions['noiBat']>('qua-noi-bat', noiBat => save({ noiBat }));
  // The switch stands for two words: on is 'live', off is 'luon'. The draw below makes the reverse
  // comparison, so both must keep the same words.
  const drawOnlyLive = toggle('qua-khi-live', on => save({ hienKhi: on ? 'live' : 'luon' }));
  const drawAutoReset = toggle('qua-tu-dat-lai', tuDatLai => save({ tuDatLai }));
  byId('qua-dat-lai').onclick = resetTotals;

  store.onDraw(({ config: { qua }, tong }) => {
    drawNumber(qua.so);
    drawEffect(qua.hieuUng);
    // Each button goes off once its limit is reached.
    drawGlow(qua.sangGiay, { less: qua.sangGiay > LIT_SECONDS.min, more: qua.sangGiay < LIT_SECONDS.max });
    drawGold(qua.noiBat);
    drawOnlyLive(qua.hienKhi === 'live');
    drawAutoReset(qua.tuDatLai);
    setText(byId('qua-noi-bat-goi'), GOLD_HINTS[qua.noiBat]);
    // Adds up every entry of `tong`, with no split by list.
    setText(byId('qua-tong'), sumText(Object.values(tong)));
  });
}
