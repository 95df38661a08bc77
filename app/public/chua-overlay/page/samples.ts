// What a preview shows while the real thing is missing.
import { congTrinhView } from '../../../common/temple/construction.ts';
import { CONG_TRINH, DANH_HIEU, DU_AN } from '../../../common/temple/tables.ts';
import type { TempleOverlayPackage } from '../../../types/temple.ts';

/**
 * Shared by the merit ranking, which uses the first ten, and the tap board, which uses all twelve.
 * A longer number list needs more names here, since the lookup by index assumes one exists.
 */
const NAMES = [
  'Minh Anh',
  'Bảo Ngọc',
  'Gia Huy',
  'Thu Hà',
  'Quốc Bảo',
  'Diệu Linh',
  'Tuấn Kiệt',
  'Hồng Nhung',
  'Thanh Tâm',
  'Mỹ Duyên',
  'Đức Thịnh',
  'Kim Oanh',
];
/**
 * The sixth entry is the viewer's own temple: it repeats `tenChua` below and is marked by `index
 * === 5`, so these three must move together.
 */
const TEMPLES = [
  'Chùa Mây Ngàn',
  'Chùa Sen Hồng',
  'Thiền viện Gió Lành',
  'Chùa Núi Đá',
  'Am Trúc Biếc',
  'Chùa của bạn',
  'Chùa Trăng Rằm',
  'Tự viện Suối Mơ',
  'Chùa Đồi Thông',
  'Thiền thất Hoa Cau',
  'Chùa Bến Nước',
  'Am Lá Vàng',
];
/**
 * Ranks are taken from the position, so this list and the two below must stay in descending order.
 */
const MERIT = [186_000, 152_400, 98_000, 61_500, 40_200, 22_000, 15_800, 9900, 5200, 3300];
const TAPS = [1860, 1524, 980, 615, 402, 220, 158, 99, 52, 33, 21, 12];
const TEMPLE_MERIT = [
  1_286_000, 952_400, 698_000, 461_500, 340_200, 222_000, 158_000, 99_000, 52_000, 33_000, 21_000, 9900,
];
const SEASON = 'Bính Ngọ';

/**
 * Each key stands in by itself when the live package lacks that part. `chiSo` 3 goes with the
 * names at 3 and 4 of the level table. `phanTram` is positive, so `seasonProgress` shows 31
 * without computing it from `kc`. `Date.UTC` counts months from 0, and 17:00 UTC is midnight in
 * Vietnam.
 */
export const SAMPLE: Pick<TempleOverlayPackage, 'trangThai' | 'bangTim' | 'congTrinh' | 'loiHua' | 'top50'> =
  {
    trangThai: {
      boChua: true,
      cheDo: null,
      chay: true,
      tenChua: 'Chùa của bạn',
      mua: { ma: '2026', ten: SEASON, den: Date.UTC(2027, 1, 5, 17) },
      duAn: { kc: 812_000, chiSo: 3, ten: DU_AN[3]!.ten, tiep: DU_AN[4]!, phanTram: 31 },
      bxh: MERIT.map((kc, index) => ({
        ten: NAMES[index]!,
        kc,
        chucVu: null,
        loai: 'tiktok',
        hang: index + 1,
        khoa: null,
      })),
      cauHinh: { duAn: [...DU_AN], danhHieu: [...DANH_HIEU], tenChua: null },
    },
    bangTim: {
      top: TAPS.map((tim, index) => ({
        id: `sample-${index}`,
        ten: NAMES[index]!,
        avatar: null,
        tim,
        hang: index + 1,
      })),
      tong: 6420,
      mucTieu: 10_000,
      tienDo: 0.64,
    },
    congTrinh: congTrinhView({ xu: 2300 }),
    loiHua: { tiep: { ...CONG_TRINH[4]!, chiSo: 4, con: 1700, loi: 'Hát một bài theo yêu cầu' }, cho: [] },
    top50: {
      mua: { ten: SEASON },
      ds: TEMPLE_MERIT.map((kc, index) => ({
        hang: index + 1,
        slug: `sample-${index}`,
        ten: TEMPLES[index]!,
        kc,
        cap: null,
        anh: null,
        cuaToi: index === 5,
      })),
    },
  };
