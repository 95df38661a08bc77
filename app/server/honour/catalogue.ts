// The frames that a card can wear. Nothing is remembered: a folder dropped in shows in the next state.
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { chon } from '../../common/clean.ts';
import { asFields, type Fields, isFields } from '../../common/fields.ts';
import { FRAME_TONES, NAME_KEY } from '../../common/honour/shipped-frames.ts';
import { readNumber } from '../../common/numbers.ts';
import type {
  BuiltInFrame,
  FolderFrame,
  FrameCatalogueEntry,
  FrameLayer,
  FrameNameBox,
} from '../../types/honour.ts';
import { APP_DIR } from '../core/paths.ts';
import { nameOf, textOf } from './values.ts';

export const FRAMES_DIR = join(APP_DIR, 'public/vinh-danh/khung');

/**
 * `satisfies` checks each entry against BuiltInFrame while `as const` keeps the codes and ranks as
 * literal types.
 */
export const KHUNG_CO_SAN = [
  { ma: 'hoang-gia-1', ten: 'Hoàng gia · Vàng Ruby', loai: 'top-frames', hang: 1 },
  { ma: 'hoang-gia-2', ten: 'Hoàng gia · Bạc Sapphire', loai: 'top-frames', hang: 2 },
  { ma: 'hoang-gia-3', ten: 'Hoàng gia · Đồng Amber', loai: 'top-frames', hang: 3 },
] as const satisfies BuiltInFrame[];

const MOST_LAYERS = 8;
const USUAL_SIDE = 512;

/**
 * Turns NaN and the infinities into 0, so a coordinate from a hand-written file is a finite
 * number.
 */
function numberOf(value: unknown): number {
  const number = readNumber(value);
  return Number.isFinite(number) ? number : 0;
}

/**
 * Zero, negative and unreadable numbers all give null, which lets a caller supply its own default
 * with `??`.
 */
const positive = (value: unknown): number | null => (numberOf(value) > 0 ? numberOf(value) : null);

const colourOf = (value: unknown): string | null =>
  typeof value === 'string' && /^#[0-9a-f]{3,8}$/i.test(value) ? value : null;

/**
 * Both parts are encoded separately, so a slash in a file name becomes %2F and cannot add a path
 * segment. Whether the file exists is not checked.
 */
const addressOf = (code: string, file: unknown): string | null =>
  typeof file === 'string' && file !== ''
    ? `/vinh-danh/khung/${encodeURIComponent(code)}/${encodeURIComponent(file)}`
    : null;

const readNameBox = (box: Fields): FrameNameBox => ({
  x: numberOf(box['x']),
  y: numberOf(box['y']),
  rong: numberOf(box['rong']),
  cao: numberOf(box['cao']),
  imageKey: textOf(box['imageKey'], 30) || NAME_KEY,
  mau: colourOf(box['mau']),
  vien: colourOf(box['vien']),
  minFont: positive(box['minFont']),
  haiDong: box['haiDong'] === true,
});

/**
 * Gives a list of one layer or none, so that flatMap in readFrame drops a layer without a picture.
 */
function readLayer(code: string, value: unknown): FrameLayer[] {
  const { anh: file, chuyen, tam: pivot } = asFields(value);
  const anh = addressOf(code, file);
  if (!anh) return [];
  const tam: FrameLayer['tam'] = Array.isArray(pivot) ? [numberOf(pivot[0]), numberOf(pivot[1])] : null;
  return [{ anh, chuyen: textOf(chuyen, 20), tam }];
}

/**
 * A frame needs at least its picture and its hole; without either the folder yields null and is
 * left out. Other fields fall back to a default, null or an empty list.
 */
function readFrame(code: string, file: Fields): FolderFrame | null {
  const { lo: hole, lop: layers, oTen: nameBox } = file;
  const anh = addressOf(code, file['anh']);
  if (!anh || !isFields(hole)) return null;
  const svga = addressOf(code, file['svga']);
  // The cap comes after the unusable layers are dropped: of ten entries with three lacking a
  // picture, all seven good ones stay.
  const lop = Array.isArray(layers)
    ? layers.flatMap(layer => readLayer(code, layer)).slice(0, MOST_LAYERS)
    : [];
  // Shared by both return shapes below. A width of 0 or -5 becomes null in `positive` and then
  // 512.
  const fields = {
    ma: code,
    ten: nameOf(file['ten']) || nameOf(code),
    anh,
    oTen: isFields(nameBox) ? readNameBox(nameBox) : null,
    lop,
    mau: chon(file['mau'], FRAME_TONES, null),
    xemTruoc: addressOf(code, file['xemTruoc']),
    day: positive(file['day']),
    rong: positive(file['rong']) ?? USUAL_SIDE,
    cao: positive(file['cao']) ?? USUAL_SIDE,
    lo: { cx: numberOf(hole['cx']), cy: numberOf(hole['cy']), r: numberOf(hole['r']) },
  };
  // A "v3" frame without an animation address falls through, and its kind is then decided by
  // whether any layer survived.
  if (file['loai'] === 'v3' && svga) return { ...fields, loai: 'v3', svga };
  return { ...fields, loai: lop.length > 0 ? 'lop' : 'anh', svga };
}

function readFolder(root: string, code: string): FolderFrame | null {
  try {
    // editors on Windows put a byte-order mark in front, which trimming removes
    const text = readFileSync(join(root, code, 'khung.json'), 'utf8').trim();
    return readFrame(code, asFields(JSON.parse(text)));
  } catch {
    return null; // a plain file, or a broken folder: it costs only itself
  }
}

function namesIn(root: string): string[] {
  try {
    return readdirSync(root);
  } catch {
    return []; // the built-in frames remain
  }
}

/**
 * Built-in frames come first. The disk is read synchronously on each call, and `?? []` makes
 * flatMap skip folders that gave null.
 */
export const readCatalogue = (root: string): FrameCatalogueEntry[] => [
  ...KHUNG_CO_SAN,
  ...namesIn(root).flatMap(code => readFolder(root, code) ?? []),
];
