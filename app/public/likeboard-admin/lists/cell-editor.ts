// The strip under the grid that edits the selected cell.
import { cellNumber, cellText, timO } from '../../../common/layers/cells.ts';
import { byId, setText } from '../../shared/lib/dom.ts';
import { hoiDialog } from '../../shared/lib/layers/question.ts';
import { showPicture } from '../../shared/lib/picture.ts';
import { dinhDang } from '../../shared/lib/vietnamese.ts';
import { boundField } from '../frame/controls.ts';
import type { ListParts } from './list-parts.ts';

export function startCellEditor({ store, preview, sections, edits, moKhoQua }: ListParts): void {
  // Looked up anew at each click and each draw, so the buttons act on the cell as the store now
  // has it. Before the first config arrives the search runs over an empty array.
  const selected = () => timO(store.config?.danhSach ?? [], sections.oDangChon);
  const onClick = (id: string, act: (found: NonNullable<ReturnType<typeof selected>>) => unknown) => {
    byId(id).onclick = () => {
      // With nothing selected, a click does nothing.
      const found = selected();
      if (found) act(found);
    };
  };
  onClick('o-thu', ({ cell }) => preview.overlay.post('vzl-lop-phu-thu-o', { id: cell.id }));
  onClick('o-vang', ({ cell }) => edits.suaO(cell.id, { vang: !cell.vang }));
  onClick('o-doi', ({ cell }) => moKhoQua({ thay: cell.id }));
  onClick('o-bo', async ({ cell, list }) => {
    // The answer may come much later, so the change works on the list as it is then and finds the
    // cell by id. Null takes its place instead of the entry being cut out, which keeps every other
    // gift in its slot: [A, B, C] without B becomes [A, null, C].
    if (await hoiDialog(`Bỏ “${cellText(cell)}” khỏi danh sách? Chỗ đó thành chỗ trống.`, 'Bỏ', true))
      edits.suaDs(list.id, ({ o }) => ({ o: o.map(other => (other?.id === cell.id ? null : other)) }));
  });
  const label = byId<HTMLInputElement>('o-nhan');
  // The id comes with the text, not from the selection, which may have moved on by the time the
  // text is saved.
  const drawLabel = boundField(label, (nhan, id) => edits.suaO(id, { nhan }));

  store.onDraw(state => {
    const cell = selected()?.cell;
    byId('o-sua').hidden = !cell;
    if (!cell) return;
    const { so, noiBat } = state.config.qua;
    showPicture(byId('o-anh'), cell.anh);
    setText(byId('o-ten'), cell.ten || 'Quà');
    setText(byId('o-gia'), String(cell.kimCuong ?? ''));
    // Only null hides the price; a price of 0 is still shown as "0".
    byId('o-gia').hidden = cell.kimCuong === null;
    setText(byId('o-tong'), `${dinhDang(cellNumber(state, cell.id))} ${so === 'so-luong' ? 'món' : '💎'}`);
    label.placeholder = cell.ten || 'Chữ trên ô';
    drawLabel(cell.nhan, cell.id);
    // Choosing a gold cell by hand has a meaning only in the mode 'chon'.
    byId('o-vang').hidden = noiBat !== 'chon';
    byId('o-vang').setAttribute('aria-pressed', String(cell.vang));
  });
}
