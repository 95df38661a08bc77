// Cleaning of the gift lists and their cells. No input fails: a bad value keeps the old one.
import { chon, chuoi, lamSachAnh, maSach, soNguyen, soTrongKhoang, taoMa } from '../../common/clean.ts';
import { type Fields, isFields } from '../../common/fields.ts';
import { isFixedBlock } from '../../common/layers/blocks.ts';
import { DEFAULT_SCROLLING } from '../../common/layers/defaults.ts';
import { GIOI_HAN, LONGEST_TEXT, SCROLL_SPEED } from '../../common/layers/limits.ts';
import type { GiftCell, GiftList } from '../../types/layers.ts';
import { giftIdOf } from '../gifts/gift-id.ts';

const { TOI_DA_COT, TOI_DA_HANG, TOI_DA_DS } = GIOI_HAN;

const DEFAULT_GRID = { luoi: { cot: 3, hang: 2 }, thanh: { cot: 1, hang: 4 } };

/** Ids become keys of plain objects, and those of lists stand beside the fixed blocks. */
const isReserved = (id: string): boolean => id === '' || id in Object.prototype || isFixedBlock(id);

function claimId(wanted: unknown, prefix: string, used: Set<string>): string {
  let id = maSach(wanted);
  while (isReserved(id) || used.has(id)) id = taoMa(prefix);
  used.add(id);
  return id;
}

function priceOf(value: unknown): number | null {
  const price = value === null || value === '' ? -1 : soTrongKhoang(value, -1, Number.MAX_SAFE_INTEGER, -1);
  return price >= 0 ? price : null;
}

function lamSachO(cell: Fields, usedCellIds: Set<string>): GiftCell {
  return {
    id: claimId(cell['id'], 'o', usedCellIds),
    giftId: giftIdOf(cell['giftId'], 40),
    ten: chuoi(cell['ten'], 80),
    nhan: chuoi(cell['nhan'], LONGEST_TEXT.cellLabel),
    anh: lamSachAnh(cell['anh']),
    kimCuong: priceOf(cell['kimCuong']),
    vang: cell['vang'] === true,
  };
}

/** Cells that the capacity cuts off move up into the free slots; only a full grid loses any. */
function xepVaoLuoi(slots: unknown[], capacity: number, usedCellIds: Set<string>): GiftList['o'] {
  const cells = slots.map(slot => (isFields(slot) ? lamSachO(slot, usedCellIds) : null));
  const overflow = cells.slice(capacity).filter(cell => cell !== null);
  return Array.from({ length: capacity }, (_, index) => cells[index] ?? overflow.shift() ?? null);
}

function lamSachDs(
  patch: Fields,
  old: GiftList | undefined,
  position: number,
  usedListIds: Set<string>,
  usedCellIds: Set<string>,
): GiftList {
  const kieu = chon(patch['kieu'], ['luoi', 'thanh'] as const, old?.kieu ?? 'luoi');
  const base = old ?? {
    ten: `Danh sách ${position + 1}`,
    ...DEFAULT_GRID[kieu],
    ...DEFAULT_SCROLLING,
    o: [],
  };
  const cot = soNguyen(patch['cot'], 1, TOI_DA_COT, base.cot);
  const hang = soNguyen(patch['hang'], 1, TOI_DA_HANG, base.hang);
  return {
    id: claimId(patch['id'], 'ds', usedListIds),
    ten: chuoi(patch['ten'], LONGEST_TEXT.listName) || base.ten,
    kieu,
    cot,
    hang,
    cuon: chon(patch['cuon'], ['tat', 'ngang', 'doc'], base.cuon),
    cuonKieu: chon(patch['cuonKieu'], ['qua-lai', 'lap'], base.cuonKieu),
    hien: soNguyen(patch['hien'], 1, 12, base.hien),
    tocDo: soNguyen(patch['tocDo'], SCROLL_SPEED.min, SCROLL_SPEED.max, base.tocDo),
    o: xepVaoLuoi(Array.isArray(patch['o']) ? patch['o'] : base.o, cot * hang, usedCellIds),
  };
}

/** The entries replace all lists; what an entry leaves out comes from the old list of its id. */
export function cleanLists(entries: unknown[], oldLists: GiftList[]): GiftList[] {
  const [usedListIds, usedCellIds] = [new Set<string>(), new Set<string>()];
  return entries
    .filter(isFields)
    .slice(0, TOI_DA_DS)
    .map((entry, position) => {
      const old = oldLists.find(({ id }) => id === maSach(entry['id']));
      return lamSachDs(entry, old, position, usedListIds, usedCellIds);
    });
}
