// Packages and effects as the temple's overlay receives them.
import { bacNghiep, congTrinhView } from '../../app/common/temple/construction.ts';
import { lamSachAm, lamSachCoHu, lamSachKhung } from '../../app/common/temple/layout.ts';
import { CONG_TRINH } from '../../app/common/temple/tables.ts';
import { SAMPLE } from '../../app/public/chua-overlay/page/samples.ts';
import type * as Types from '../../app/types/temple.ts';

/**
 * The spread at the end is shallow: a test that gives khung, for example, replaces it whole.
 */
export const templePackage = (
  fields: Partial<Types.TempleOverlayPackage> = {},
): Types.TempleOverlayPackage => ({
  ...SAMPLE,
  batTro: true,
  dangChay: true,
  cheDo: 'qua',
  khung: lamSachKhung(),
  amLuong: lamSachAm(),
  coHieuUng: lamSachCoHu(),
  anh: null,
  timDoi: false,
  tim: [],
  ...fields,
});

/**
 * Views the construction before and after the strike, at built and at built - xu coins:
 * strikeFields(5, 2300) compares 2300 with 2295.
 */
function strikeFields(xu: number, built: number): Types.TempleEffectFields['tao-nghiep'] {
  const [truoc, sau] = [congTrinhView({ xu: built }), congTrinhView({ xu: built - xu })];
  // A collapse is told only when the index falls, and bears the name of the lowest level lost:
  // from 4 down to 2, that is entry 3.
  const sap =
    sau.chiSo < truoc.chiSo ? { tu: truoc.chiSo, ve: sau.chiSo, ten: CONG_TRINH[sau.chiSo + 1]!.ten } : null;
  return {
    bac: bacNghiep(xu),
    ten: 'Tèo',
    xu,
    conLai: sau.xu,
    chiSo: sau.chiSo,
    truoc,
    sau,
    avatar: null,
    sap,
  };
}

/**
 * One full set per kind, shared by all calls of templeEffect, which copies only the top level:
 * changing a nested object such as truoc in one effect would change it in later ones.
 */
const USUAL: Types.TempleEffectFields = {
  'danh-hieu': { ten: 'Minh Anh', hang: 1, danhHieu: 'Phật tổ', nguoi: 'tiktok', kc: 186_000 },
  'nang-cap': { tenChua: 'Chùa Mây', chiSo: 4, ten: 'Thiền viện', kc: 1_500_200 },
  'nghi-le': {
    bac: 3,
    ten: 'Bảo Ngọc',
    xu: 2000,
    qua: 'Thiên hà',
    so: 2,
    anh: null,
    avatar: null,
    doc: false,
  },
  'cong-trinh': { chiSo: 3, ten: 'Chính điện', nguoi: 'Gia Huy', xu: 1600, loiHua: null },
  'tao-nghiep': strikeFields(5, 2300),
  'xong-hua': { loi: 'Hát một bài theo yêu cầu', nguoi: 'Gia Huy' },
  'xin-xam': {
    so: 8,
    hangQue: 'Đại cát',
    cau: 'Mây tan trăng tỏ, việc khó hoá lành.',
    ten: 'Thu Hà',
    avatar: null,
  },
  den: { ten: 'Diệu Linh', avatar: null, nguon: 'cau-an', loi: 'Mong cả nhà bình an' },
  'combo-mo': { ten: 'Lan', avatar: null, chuoi: 30, tong: 4200, live: true, khoa: 'u:1', ngatMs: 4000 },
};

/**
 * Later spreads win, so fields can replace amThanh as well as the usual values. The id is the same
 * for every effect.
 */
export const templeEffect = <Kind extends Types.TempleEffectKind>(
  loai: Kind,
  fields: Partial<Types.TempleEffectFields[Kind] & { amThanh: boolean; thu: true }> = {},
) => ({ loai, id: 'hu-1', amThanh: true, ...USUAL[loai], ...fields }) as unknown as Types.TempleEffect<Kind>;

/** A karma gift of so many coins against a construction of so many. */
export const karmaStrike = (ten: string, xu: number, built = 2300) =>
  templeEffect('tao-nghiep', { ...strikeFields(xu, built), ten });
