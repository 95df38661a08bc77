// A signed patch package: one JSON file that replaces or adds server and page files of one build of one version.
// Whatever builds packages can refuse here what the app would refuse.
import { createHash, verify } from 'node:crypto';
import { posix } from 'node:path';
import { asFields, type Fields } from '../../common/fields.ts';
import { KHOA_CONG_KHAI } from './public-key.ts';

const DINH_DANG = 1;
/** These are loaded before a patch is active, or run as a program of their own. */
export const KHONG_VA = [
  'server/cap-nhat.js',
  'server/cua-so.js',
  'server/phat-hanh.js',
  'server/giu-cho.js',
];
const DUOI_SERVER = ['.js', '.json'];
const DUOI_PUBLIC = ['.js', '.mjs', '.html', '.css', '.json', '.svg', '.txt'];
const LONGEST_PATH = 200;

/** The bytes of a PatchPackage and the Ed25519 signature over them, both in base64. */
export interface PatchEnvelope {
  goi: string;
  chuKy: string;
}

export interface PatchPackage {
  dinhDang: typeof DINH_DANG;
  phienBan: string;
  /** A higher number supersedes a lower one. */
  soVa: number;
  ghiChu?: string;
  taoLuc?: unknown;
  /** Without files a package takes the earlier ones back. */
  tep: PatchFile[];
}

export interface PatchFile {
  /** Relative to the application folder. */
  duong: string;
  /** In base64. */
  noiDung?: string;
  sha256: string;
  /** `bamGoc` of the file that is replaced; nothing for a new one. */
  goc?: string | null;
}

export interface VerifiedPatch {
  phienBan: string;
  soVa: number;
  ghiChu: string;
  taoLuc: unknown;
  tep: { duong: string; noiDung: Buffer }[];
}

/** The build that a package must fit. */
export interface BaseBuild {
  phienBan: string;
  docGoc(duong: string): Buffer | null | undefined;
  khoaCongKhai?: string | undefined;
}

export const sha256 = (bytes: Uint8Array | string): string =>
  createHash('sha256').update(bytes).digest('hex');

/** The same for CR LF and LF, so that one package fits the builds for Windows and for macOS. */
export const bamGoc = (bytes: Buffer): string => sha256(bytes.toString('utf8').replaceAll('\r\n', '\n'));

export function duongHopLe(duong: unknown): duong is string {
  if (typeof duong !== 'string' || duong.length > LONGEST_PATH || KHONG_VA.includes(duong)) return false;
  if (!/^(server|public)\/[\w./-]+$/.test(duong)) return false;
  if (duong.split('/').some(segment => ['', '.', '..'].includes(segment))) return false;
  return (duong.startsWith('server/') ? DUOI_SERVER : DUOI_PUBLIC).includes(
    posix.extname(duong).toLowerCase(),
  );
}

function readEnvelope(raw: Buffer | string): PatchEnvelope {
  let parsed: unknown;
  try {
    parsed = JSON.parse(raw.toString());
  } catch {
    throw new Error('gói vá không phải JSON');
  }
  const { goi, chuKy } = asFields(parsed);
  if (typeof goi !== 'string' || typeof chuKy !== 'string') throw new Error('gói vá thiếu goi/chuKy');
  return { goi, chuKy };
}

function isSigned(bytes: Buffer, chuKy: string, key: string): boolean {
  try {
    return verify(null, bytes, key, Buffer.from(chuKy, 'base64'));
  } catch {
    return false; // a key that is none
  }
}

function readFile(file: Fields, earlier: Set<string>, { docGoc }: BaseBuild): VerifiedPatch['tep'][number] {
  const { duong, goc } = file;
  if (!duongHopLe(duong)) throw new Error(`đường tệp không được phép: ${duong}`);
  if (earlier.has(duong)) throw new Error(`tệp lặp: ${duong}`);
  earlier.add(duong);
  const noiDung = Buffer.from(String(file['noiDung'] ?? ''), 'base64');
  if (sha256(noiDung) !== file['sha256']) throw new Error(`sha256 không khớp: ${duong}`);
  const base = docGoc(duong);
  if (goc === null || goc === undefined) {
    if (base) throw new Error(`gói tưởng tệp mới nhưng bản gốc đã có: ${duong}`);
  } else if (!base || bamGoc(base) !== goc) {
    throw new Error(`bản gốc trên máy không khớp gói (khác bản dựng): ${duong}`);
  }
  return { duong, noiDung };
}

/** The package, when it is the publisher's and made for this very build; otherwise an error that says why not. */
export function kiemGoi(raw: Buffer | string, build: BaseBuild): VerifiedPatch {
  const { goi, chuKy } = readEnvelope(raw);
  const bytes = Buffer.from(goi, 'base64');
  if (!isSigned(bytes, chuKy, build.khoaCongKhai ?? KHOA_CONG_KHAI)) throw new Error('chữ ký gói vá SAI');
  const { dinhDang, phienBan, soVa, ghiChu, taoLuc, tep } = asFields(JSON.parse(bytes.toString()));
  if (dinhDang !== DINH_DANG) throw new Error(`định dạng gói vá lạ: ${dinhDang}`);
  if (phienBan !== build.phienBan) throw new Error(`gói vá cho ${phienBan}, app đang là ${build.phienBan}`);
  if (typeof soVa !== 'number' || !Number.isInteger(soVa) || soVa < 1) throw new Error('số vá hỏng');
  if (!Array.isArray(tep)) throw new Error('gói vá thiếu danh sách tệp');
  const earlier = new Set<string>();
  const files = tep.map(file => readFile(asFields(file), earlier, build));
  return { phienBan, soVa, ghiChu: String(ghiChu ?? ''), taoLuc, tep: files };
}
