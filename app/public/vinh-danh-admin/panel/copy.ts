import { copyText } from '../../shared/lib/copy-text.ts';
import { thongBao } from '../../shared/lib/layers/toast.ts';

/** Says that an address was copied only when it was; otherwise the notice holds the address itself. */
export async function chep(address: string, copiedText: string): Promise<void> {
  if (await copyText(address)) thongBao(copiedText, 'xong');
  else thongBao(`Trình duyệt không cho chép. Địa chỉ: ${address}`, 'loi');
}
