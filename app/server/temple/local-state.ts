// All that the temple keeps for one cloud account across restarts. A damaged field costs only itself.
import { chon } from '../../common/clean.ts';
import { asFields, asList, type Fields, isFields } from '../../common/fields.ts';
import { lamSachAm, lamSachCoHu, lamSachKhung } from '../../common/temple/layout.ts';
import { CHE_DO, CONG_TRINH, DOC_TU, DOC_TU_MD, LAST_STAGE } from '../../common/temple/tables.ts';
import type * as Types from '../../types/temple.ts';
import { lamSachNghiep } from './karma.ts';
import { isUpload, PICTURE_SOURCES } from './picture.ts';
import { chu, floorWithin, lineOf, tiktokIdCua, timeOf } from './text.ts';

export const HANG_TOI_DA = 20_000;
export const XM_HANG_TOI_DA = 1000;
export const MOST_DUE_PROMISES = 6;
export const MA_XM_RE = /\bVZL\d{4}\b/i;

export interface MeritQueueRow {
  key: string;
  tiktokId: string | null;
  ten: string;
  xu: number;
  luc: number;
  /** How often the row alone has broken the cloud. */
  hong?: number;
  /** The count of delivered batches at its last strike. */
  hongMoc?: number;
}

export interface VerificationRow {
  tiktokId: string;
  ma: string;
  luc: number;
}

type TemplePendingPromise = Types.DuePromise & { luc: number };

export interface TempleSession {
  xu: number;
  /** The date of the last gift. */
  luc: number;
  /** The same moment on the steady clock; not known of a gift that came before the start. */
  lastGiftAt?: number;
  batDau: number | null;
  /** The highest stage reached; a stage that is rebuilt does not ask for its promise again. */
  dinh: number;
  cho: TemplePendingPromise[];
}

export interface TempleLocalState {
  batTro: boolean;
  /** Both queues hold the oldest first. */
  hangDoi: MeritQueueRow[];
  xacMinh: VerificationRow[];
  khung: Types.TempleFrameLayout;
  amLuong: Types.TempleVolumes;
  coHieuUng: Types.TempleEffectSizes;
  /** A copy of the mode that is chosen at the cloud. */
  cheDo: Types.TempleMode | null;
  docTu: number;
  nghiLe: boolean;
  xinXam: boolean;
  denHoa: boolean;
  nghiep: Types.TempleKarmaSettings;
  anhNguon: Types.PictureSource;
  anhRieng: string | null;
  buoi: TempleSession;
  loiHua: string[];
  /** Tells a board content that was chosen from one that an older version took as its default. */
  bangTimMd: true;
  /** The cloud's last state, for a restart. */
  ttCu: { luc: number; tt: Fields } | null;
  /** The same for its ranking of all temples. */
  top50Cu: Fields | null;
}

export const emptySession = (batDau: number | null): TempleSession => ({
  xu: 0,
  luc: batDau ?? 0,
  batDau,
  dinh: 0,
  cho: [],
});

const isCount = (value: unknown, least: number): value is number =>
  Number.isSafeInteger(value) && (value as number) >= least;

const meritRowsOf = (value: unknown): MeritQueueRow[] =>
  asList(value)
    .map(asFields)
    .filter(({ key, xu }) => typeof key === 'string' && isCount(xu, 1))
    .slice(-HANG_TOI_DA)
    .map(({ key, tiktokId, ten, xu, luc, hong }) => ({
      key: key as string,
      tiktokId: tiktokIdCua(tiktokId),
      ten: chu(ten, 60),
      xu: xu as number,
      luc: timeOf(luc) ?? 0,
      ...(isCount(hong, 1) && { hong }),
    }));

const verificationRowsOf = (value: unknown): VerificationRow[] =>
  asList(value)
    .map(asFields)
    .map(({ tiktokId, ma, luc }) => ({ tiktokId: tiktokIdCua(tiktokId), ma: chu(ma, 20), luc: timeOf(luc) }))
    .filter(
      (row): row is VerificationRow => row.tiktokId !== null && row.luc !== null && MA_XM_RE.test(row.ma),
    )
    .slice(-XM_HANG_TOI_DA);

const lamSachCho = (value: unknown): TemplePendingPromise[] =>
  asList(value)
    .map(asFields)
    .filter(({ id, loi }) => typeof id === 'string' && typeof loi === 'string')
    .slice(-MOST_DUE_PROMISES)
    .map(({ id, chiSo, ten, loi, nguoi, luc }) => ({
      id: chu(id, 12),
      chiSo: floorWithin(chiSo, 1, LAST_STAGE),
      ten: chu(ten, 40),
      loi: chu(loi, 60),
      nguoi: chu(nguoi, 30),
      luc: timeOf(luc) ?? 0,
    }));

function sessionOf({ xu, luc, batDau, dinh, cho }: Fields): TempleSession {
  if (!isCount(xu, 0)) return emptySession(null);
  const times = { luc: timeOf(luc) ?? 0, batDau: timeOf(batDau) };
  return { xu, ...times, dinh: floorWithin(dinh, 0, LAST_STAGE), cho: lamSachCho(cho) };
}

export const lamSachLoiHua = (value: unknown): string[] =>
  CONG_TRINH.map((_, stage) => (stage === 0 ? '' : lineOf(asList(value)[stage], 60)));

const copyOf = ({ luc, tt }: Fields): TempleLocalState['ttCu'] =>
  isFields(tt) ? { luc: timeOf(luc) ?? 0, tt } : null;

export const readLocalState = (stored: Fields): TempleLocalState => ({
  batTro: stored['batTro'] !== false,
  hangDoi: meritRowsOf(stored['hangDoi']),
  xacMinh: verificationRowsOf(stored['xacMinh']),
  khung: lamSachKhung(stored['khung']),
  amLuong: lamSachAm(stored['amLuong']),
  coHieuUng: lamSachCoHu(stored['coHieuUng']),
  cheDo: chon(stored['cheDo'], CHE_DO, null),
  docTu: chon(stored['docTu'], DOC_TU, DOC_TU_MD),
  nghiLe: stored['nghiLe'] !== false,
  xinXam: stored['xinXam'] !== false,
  denHoa: stored['denHoa'] !== false,
  nghiep: lamSachNghiep(stored['nghiep']),
  anhNguon: chon<Types.PictureSource>(stored['anhNguon'], PICTURE_SOURCES, 'tu-dong'),
  anhRieng: isUpload(stored['anhRieng']) ? stored['anhRieng'] : null,
  buoi: sessionOf(asFields(stored['buoi'])),
  loiHua: lamSachLoiHua(stored['loiHua']),
  bangTimMd: true,
  ttCu: copyOf(asFields(stored['ttCu'])),
  top50Cu: isFields(stored['top50Cu']) ? stored['top50Cu'] : null,
});
