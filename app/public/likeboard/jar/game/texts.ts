// What the notice bar and the stage say of a turn.
import { formatNumber } from '../../../shared/lib/vietnamese.ts';
import type { Notice } from '../view/notice-queue.ts';
import type { StagedTurn, TurnScript } from './beads-of-turn.ts';

function deedOf({ phe, ketQua }: StagedTurn, count: number): string {
  // Tested first because it reads the same for both sides. After it, any theft that did not
  // succeed, an empty jar included, counts as a slip.
  if (ketQua === 'qua-nang') return 'Quà quá nặng!';
  if (phe === 'trom') return ketQua === 'thanh-cong' ? `Kéo trộm ${count} quà` : 'Trượt tay!';
  return ketQua === 'ban-phuoc' ? `Thả tặng ${count} quà` : `Trả lại ${count} quà`;
}

export function noticeOf(turn: StagedTurn): Notice {
  const { nguoi, avatar, anhQua, danhHieu, session } = turn;
  // With || a 0 falls through as well: soThucTe 0 and soLuong 5 give 5, and the notice never
  // counts 0.
  const soLuong = turn.soThucTe || turn.soLuong || 1;
  const ten = `${danhHieu} · ${deedOf(turn, soLuong)}`;
  return { nguoi, avatar, anh: anhQua, ten, soLuong, hang: null, session };
}

export function chuKetQua({ phe, ketQua, soThucTe, vienTacDong, tongXuTacDong }: TurnScript): string {
  // Turns from other scripts may have soThucTe 0; two entries in vienTacDong then give 2.
  const count = soThucTe || vienTacDong.length || 1;
  const haul = `${count} món · ${formatNumber(tongXuTacDong)} xu!`;
  if (phe === 'cuu') {
    if (ketQua === 'qua-nang') return '😵 Quà bị trộm quá lớn — cần bậc cao hơn!';
    return ketQua === 'ban-phuoc' ? `✈️ Thả tặng ${count} món quà vào hủ!` : `✈️ Trả lại ${haul}`;
  }
  if (ketQua === 'that-bai') return '💨 Gắp trượt — tay không!';
  if (ketQua === 'hu-trong') return '💨 Hủ đang trống trơn!';
  // Whatever result is left over is told as a successful haul.
  return ketQua === 'qua-nang' ? '😵 Quà trong hủ quá nặng — gắp không nổi!' : `🪝 Trộm ${haul}`;
}
