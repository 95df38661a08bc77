// Barrages are banners across the room. Two kinds matter: special entrances and fan-club level-ups.
import type { FanLevelUp, ViewerInfo } from '../../types/live.ts';
import { docNguoiXem, LA_HO_VE, nguoiTrongChu, so, soTrongChu, voiCapTimDoi } from './nguoi-xem.ts';
import type { BarrageMessage } from './webcast-records.ts';

export const BARRAGE_VAO_CAP_CAO = 9;
const BARRAGE_LEN_CAP_TIM_DOI = 10;
export const BARRAGE_VAO_TIM_DOI = 11;

/** TikTok names the kind of a banner in its text key; both tests look at that. */
const khoaDai = ({ content, commonBarrageContent }: BarrageMessage): string =>
  content?.key || commonBarrageContent?.key || '';

const FAN_CLUB_WORD = /fans?_?(?:club|level|team)|tim_?doi/i;
const UPGRADE_WORD = /upgrade|(?:level|lv)_?up|promot/i;

const LA_KHOA_LEN_CAP = (key: string): boolean => FAN_CLUB_WORD.test(key) && UPGRADE_WORD.test(key);

const LA_KHOA_VAO = (key: string): boolean => /join|enter|entrance/i.test(key) && !/leave|exit/i.test(key);

function numberInTexts({ content, commonBarrageContent }: BarrageMessage): number {
  for (const piece of [...(content?.pieces ?? []), ...(commonBarrageContent?.pieces ?? [])]) {
    const number = soTrongChu(piece.stringValue);
    if (number > 0) return number;
  }
  return 0;
}

/** A viewer's fan-club level-up, when that is what the banner tells. */
export function docLenCapTimDoi(data: BarrageMessage): FanLevelUp | null {
  if (data.msgType !== BARRAGE_LEN_CAP_TIM_DOI && !LA_KHOA_LEN_CAP(khoaDai(data))) return null;
  const user =
    data.fansLevelParam?.user ?? data.user ?? nguoiTrongChu(data.content, data.commonBarrageContent);
  if (!user) return null;
  const nx = docNguoiXem(user);
  const capMoi = so(data.fansLevelParam?.currentGrade) || numberInTexts(data) || nx.capTimDoi;
  return capMoi > 0 ? { nx: voiCapTimDoi(nx, capMoi), capMoi } : null;
}

/** The sender of a banner, wherever it stands. */
export const bannerUser = ({ user, fansLevelParam, userGradeParam }: BarrageMessage) =>
  user ?? fansLevelParam?.user ?? userGradeParam?.user;

function raisedByBanner(nx: ViewerInfo, data: BarrageMessage): ViewerInfo {
  const capTimDoi = so(data.fansLevelParam?.currentGrade);
  const capTang = so(data.userGradeParam?.currentGrade);
  if (data.msgType === BARRAGE_VAO_TIM_DOI && capTimDoi > nx.capTimDoi) return voiCapTimDoi(nx, capTimDoi);
  if (data.msgType === BARRAGE_VAO_CAP_CAO && capTang > nx.capTang) return { ...nx, capTang };
  return nx;
}

/** A viewer with an entrance effect, who enters by a banner in place of a plain member message. */
export function docVaoPhongDacBiet(data: BarrageMessage): ViewerInfo | null {
  const key = khoaDai(data);
  const isEntrance = data.msgType === BARRAGE_VAO_TIM_DOI || data.msgType === BARRAGE_VAO_CAP_CAO;
  if (!isEntrance && !LA_KHOA_VAO(key)) return null;
  const user = bannerUser(data) ?? nguoiTrongChu(data.content, data.commonBarrageContent);
  if (!user) return null;
  const nx = raisedByBanner(docNguoiXem(user), data);
  return {
    ...nx,
    hoVe: nx.hoVe ?? (LA_HO_VE.test(key) ? { anh: null } : null),
    superFan: nx.superFan ?? (/super_?fan|subscri/i.test(key) ? { anh: null } : null),
  };
}
