// Every change of the layout is a patch that is merged here, so the layout in force is always whole and clean.
import { chon, chuoi, flagOf, soNguyen, soTrongKhoang } from '../../common/clean.ts';
import { asFields, type Fields, isFields } from '../../common/fields.ts';
import { FIXED_BLOCKS, khoiMacDinhDs } from '../../common/layers/blocks.ts';
import { BLOCK_SCALE, GIOI_HAN, LIT_SECONDS, LONGEST_TEXT } from '../../common/layers/limits.ts';
import type {
  BlockPlacement,
  BlockPlacements,
  GiftList,
  GiftListOptions,
  LikeBoardTexts,
  OverlayLayoutConfig,
} from '../../types/layers.ts';
import { lamSachHu } from '../jar/config.ts';
import { cleanLists } from './gift-lists.ts';

/**
 * Merges a patch into the layout and returns a new object; as a rule, a field that the patch
 * leaves out keeps its old value. `apDung` first turns the old single board into a list, then
 * cleans the lists, and only then the placements, because these are keyed by the ids that the
 * lists end up with. The old layout itself is not changed.
 */
function lamSachKhoi(patch: Fields, old: BlockPlacement): BlockPlacement {
  return {
    hien: flagOf(patch['hien'], old.hien),
    ngang: chon(patch['ngang'], ['trai', 'phai'], old.ngang),
    doc: chon(patch['doc'], ['tren', 'duoi'], old.doc),
    x: soTrongKhoang(patch['x'], 0, 1, old.x),
    y: soTrongKhoang(patch['y'], 0, 1, old.y),
    co: soTrongKhoang(patch['co'], BLOCK_SCALE.min, BLOCK_SCALE.max, old.co),
  };
}

function cleanPlacements(patch: Fields, old: BlockPlacements, lists: GiftList[]): BlockPlacements {
  const placed = (id: string, base: BlockPlacement) => [id, lamSachKhoi(asFields(patch[id]), base)];
  // Built afresh from the fixed blocks and the present lists, so the placement of a removed list
  // goes with it. A new list starts from the default for its position.
  return Object.fromEntries([
    ...FIXED_BLOCKS.map(id => placed(id, old[id])),
    ...lists.map(({ id }, position) => placed(id, old[id] ?? khoiMacDinhDs(position))),
  ]);
}

function lamSachQuaChung(patch: Fields, old: GiftListOptions): GiftListOptions {
  return {
    so: chon(patch['so'], ['gia-tri', 'so-luong'], old.so),
    noiBat: chon(patch['noiBat'], ['dan-dau', 'chon', 'tat'], old.noiBat),
    hieuUng: flagOf(patch['hieuUng'], old.hieuUng),
    sangGiay: soNguyen(patch['sangGiay'], LIT_SECONDS.min, LIT_SECONDS.max, old.sangGiay),
    hienKhi: chon(patch['hienKhi'], ['luon', 'live'], old.hienKhi),
    tuDatLai: flagOf(patch['tuDatLai'], old.tuDatLai),
  };
}

function cleanLikeBoardTexts({ tieuDe, mau }: Fields, old: LikeBoardTexts): LikeBoardTexts {
  // A string replaces the title even when it is empty; only another type keeps the old one.
  return {
    tieuDe: typeof tieuDe === 'string' ? chuoi(tieuDe, LONGEST_TEXT.likeBoardTitle) : old.tieuDe,
    mau: flagOf(mau, old.mau),
  };
}

/** Older layouts had one board, whose cells lay in `qua.items`; it becomes the first list. */
function chuyenCauHinhCu(layout: Fields): Fields {
  // `items` and `cot` belong to the new list, so they are taken out here and the rest of `qua`
  // stays as the common options.
  const { items, cot: oldColumns, ...qua } = asFields(layout['qua']);
  if (Array.isArray(layout['danhSach']) || !Array.isArray(items)) return layout;
  const { TOI_DA_COT, TOI_DA_HANG, TOI_DA_O } = GIOI_HAN;
  const o = items.slice(0, TOI_DA_O);
  // No empty columns widen the board, but it gets as many as its cells need.
  const cot = Math.max(
    Math.min(soNguyen(oldColumns, 1, TOI_DA_COT, 3), o.length),
    Math.ceil(o.length / TOI_DA_HANG),
  );
  // Seven cells in three columns need three rows. An empty board comes out with zero columns, and
  // dividing by them would give NaN, so it gets a fixed grid.
  const grid = o.length > 0 ? { cot, hang: Math.ceil(o.length / cot) } : { cot: 3, hang: 2 };
  // The placement moves to `ds1`, the same id as the new list below, so the board keeps its place
  // on the screen.
  const { qua: placement, ...khoi } = asFields(layout['khoi']);
  return {
    ...layout,
    qua,
    khoi: isFields(placement) ? { ...khoi, ds1: placement } : khoi,
    danhSach: [{ id: 'ds1', ten: 'Danh sách 1', kieu: 'luoi', ...grid, o }],
  };
}

/** With `thayHet`, as when a stored layout is loaded, a list takes nothing from the old list of its id. */
export function apDung(old: OverlayLayoutConfig, change: unknown, thayHet = false): OverlayLayoutConfig {
  const patch = chuyenCauHinhCu(asFields(change));
  const entries = patch['danhSach'];
  // Without a `danhSach` array the old lists stay, even with `thayHet`; an empty array removes
  // them all.
  const danhSach = Array.isArray(entries) ? cleanLists(entries, thayHet ? [] : old.danhSach) : old.danhSach;
  // With `thayHet` a missing `goiYQua` becomes false instead of the old value, and by that
  // `loadLayout` knows that the suggested gifts are still to come.
  return {
    khoi: cleanPlacements(asFields(patch['khoi']), old.khoi, danhSach),
    qua: lamSachQuaChung(asFields(patch['qua']), old.qua),
    danhSach,
    hu: lamSachHu(patch['hu'], old.hu),
    likeboard: cleanLikeBoardTexts(asFields(patch['likeboard']), old.likeboard),
    khung: chon(patch['khung'], ['doc', 'ngang'], old.khung),
    goiYQua: flagOf(patch['goiYQua'], !thayHet && old.goiYQua),
  };
}
