// Four files of JSON lines in the data folder, for a person to read after a show. Nothing here ever throws.
import { join } from 'node:path';
import type { ViewerInfo } from '../../types/live.ts';
import { appendJsonLine } from '../core/json-lines.ts';
import { DATA_DIR } from '../core/paths.ts';
import { bannerUser } from './banners.ts';
import { asList, docCap, SCENE_FAN_CLUB, SCENE_GIFTER_LEVEL, sceneOf } from './nguoi-xem.ts';
import type { BarrageMessage, MemberMessage, WebcastBadge, WebcastUser } from './webcast-records.ts';

const MB = 1024 * 1024;
const SO_KIEU_HUY_HIEU = 300;

function writer(name: string, maxMegabytes: number, whenFull: 'stop' | 'roll') {
  const file = join(DATA_DIR, name);
  const limit = { maxBytes: maxMegabytes * MB, whenFull };
  return (fields: object): void => appendJsonLine(file, fields, limit);
}

/** The gift book: what remains to trace a gift after the app was closed. */
export const ghiSoQua = writer('nhat-ky-qua.jsonl', 4, 'roll');
const ghiDongLa = writer('nhat-ky-tin-la.jsonl', 1, 'stop');
const ghiDongTimDoi = writer('nhat-ky-tim-doi.jsonl', 3, 'stop');
const ghiDongSoi = writer('soi-barrage.jsonl', 4, 'roll');

type LoggedMessage = MemberMessage & BarrageMessage;

const textsOf = ({ content, commonBarrageContent, common }: LoggedMessage) => [
  content,
  commonBarrageContent,
  common?.displayText,
];

const keyOf = (data: LoggedMessage) => textsOf(data).find(text => text?.key)?.key;

/** Messages and badges of shapes that the viewer readers do not expect. */
export function ghiTinLa(loai: string, data: LoggedMessage, them: object = {}): void {
  const user = bannerUser(data);
  ghiDongLa({
    loai,
    msgType: data.msgType,
    action: data.action,
    key: keyOf(data),
    chu: (textsOf(data).find(text => text?.defaultPattern)?.defaultPattern ?? '').slice(0, 160),
    ten: user?.nickname,
    id: user?.displayId ?? user?.uniqueId,
    ...them,
  });
}

const huyHieuDaGhi = new Set<string>();

function soiMotHuyHieu(user: WebcastUser, badge: WebcastBadge): void {
  const sceneType = sceneOf(badge);
  if (sceneType === SCENE_GIFTER_LEVEL || sceneType === SCENE_FAN_CLUB) return;
  const anh = badge.combine?.icon?.uri ?? badge.image?.image?.uri ?? '';
  const kind = [sceneType, anh, badge.combine?.str ?? ''].join('|');
  if (huyHieuDaGhi.has(kind) || huyHieuDaGhi.size > SO_KIEU_HUY_HIEU) return;
  huyHieuDaGhi.add(kind);
  const { privilegeId, level } = badge.privilegeLogExtra ?? {};
  ghiTinLa(
    'huy-hieu',
    { user },
    {
      sceneType,
      displayType: badge.displayType,
      anh,
      str: badge.combine?.str ?? badge.text?.defaultPattern ?? '',
      privilegeId,
      level,
    },
  );
}

/** Logs each kind of badge once that is neither a gifter level nor a fan-club level. */
export function soiHuyHieuLa(user: WebcastUser): void {
  for (const badge of asList(user.badgeList)) soiMotHuyHieu(user, badge);
}

/** The fan-club fields as they came, to learn whether points or thresholds are among them. */
export function ghiTimDoiTho(user: WebcastUser | undefined, nx: ViewerInfo): void {
  const { fansClubInfo = null, fansClub = null, badgeList } = user ?? {};
  if (nx.capTimDoi <= 0 && !fansClubInfo && !fansClub?.data?.level) return;
  const huyHieu = asList(badgeList).filter(badge => sceneOf(badge) === SCENE_FAN_CLUB);
  ghiDongTimDoi({ id: nx.id, cap: nx.capTimDoi, fansClubInfo, fansClub, huyHieu });
}

/** A summary of every entry and banner, while the developer's switch is on. */
export function soiTin(loai: string, data: LoggedMessage): void {
  if (!process.env['VZL_SOI_BARRAGE']) return;
  const user = bannerUser(data);
  ghiDongSoi({
    loai,
    msgType: data.msgType,
    action: data.action,
    fansGrade: data.fansLevelParam?.currentGrade,
    userGrade: data.userGradeParam?.currentGrade,
    key: keyOf(data),
    ten: user?.nickname,
    ...(user && docCap(user)),
  });
}
