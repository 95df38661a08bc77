// The preview cannot save: it reports what the user did there.
import { isFixedBlock, KHOI_CO_DINH } from '../../../common/layers/blocks.ts';
import type { OverlayLayoutPatch } from '../../../types/layers.ts';
import type { ListParts } from '../lists/list-parts.ts';

export function hearPreview({ store, preview: { overlay }, sections, edits, moKhoQua }: ListParts): void {
  const isKnown = (khoi: string) => Object.hasOwn(store.config?.khoi ?? {}, khoi);
  const openList = (id: string) => {
    sections.chonDs(id, false);
    sections.moMuc('qua', false);
  };
  let moving: OverlayLayoutPatch | null = null;
  overlay.on('vzl-lop-phu-vi-tri', ({ khoi, viTri, dangDi }) => {
    if (!isKnown(khoi) || !viTri) return;
    const place = { khoi: { [khoi]: viTri } };
    moving = dangDi ? place : null;
    if (!dangDi) store.luu(place);
  });
  // Where the arrow keys have brought a block is kept also when the page is left in mid-move.
  window.addEventListener('pagehide', () => {
    if (moving) store.luu(moving);
    moving = null;
  });
  overlay.on('vzl-lop-phu-co', ({ khoi, co, viTri }) => {
    if (isKnown(khoi)) store.luu({ khoi: { [khoi]: { ...viTri, co: Number(co) } } });
  });
  overlay.on('vzl-lop-phu-chon', ({ khoi, o }) => {
    if (!isKnown(khoi)) return;
    // the two fixed blocks without a section are the stations of the jar's game
    if (isFixedBlock(khoi)) return sections.moMuc(KHOI_CO_DINH.find(id => id === khoi) ?? 'hu', false);
    openList(khoi);
    if (o) sections.chonO(o, false);
  });
  overlay.on('vzl-lop-phu-them-o', ({ ds, cho }) => {
    if (!isKnown(ds) || isFixedBlock(ds)) return;
    openList(ds);
    moKhoQua({ ds, cho: Number(cho) });
  });
  overlay.on('vzl-lop-phu-sua-chu', edited => {
    const text = String(edited.chu ?? '');
    if (!store.config) return;
    if (edited.loaiChu === 'qua') edits.suaO(edited.id, { nhan: text });
    if (edited.loaiChu === 'tieu-de') store.luu({ likeboard: { tieuDe: text } });
    if (edited.loaiChu === 'hu-ten') store.luu({ hu: { tieuDe: text } });
  });
}
