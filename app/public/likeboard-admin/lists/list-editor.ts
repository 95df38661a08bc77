// The section "Danh sách quà": a tab for each gift list, and the card of the open one.
import { cellsOf } from '../../../common/layers/cells.ts';
import { GIOI_HAN } from '../../../common/layers/limits.ts';
import type { GiftList, OverlayLayoutConfig } from '../../../types/layers.ts';
import { byId, el, setText } from '../../shared/lib/dom.ts';
import { patchList } from '../../shared/lib/keyed-list.ts';
import { hoiDialog } from '../../shared/lib/layers/question.ts';
import { thongBao } from '../../shared/lib/layers/toast.ts';
import { boundField } from '../frame/controls.ts';
import { startCellEditor } from './cell-editor.ts';
import type { ListParts } from './list-parts.ts';
import type { ListChange } from './reshape.ts';
import { gridRows, scrollRows } from './shape-rows.ts';
import { startSharedOptions } from './shared-options.ts';
import { SlotGrid } from './slot-grid.ts';

const { TOI_DA_DS } = GIOI_HAN;

async function createList({ edits, sections }: ListParts): Promise<void> {
  // The new entry carries no id. It is read from the config that the save gives back, where the
  // new list is expected at the end. With two lists present, the name becomes "Danh sách 3".
  const config = await edits.luuDs(lists => {
    if (lists.length < TOI_DA_DS)
      return [...lists, { ten: `Danh sách ${lists.length + 1}`, kieu: 'luoi', cot: 3, hang: 2 }];
    thongBao(`Tối đa ${TOI_DA_DS} danh sách`, 'loi');
    // Undefined means there is nothing to save, so the result is null and the open tab stays as it
    // was.
    return undefined;
  });
  const created = config?.danhSach.at(-1);
  // Runs only when a config came back, so a failed save does not change the selection.
  if (created) sections.chonDs(created.id);
}

async function deleteOpenList({ edits, sections: { openList: list } }: ListParts): Promise<void> {
  if (!list) return;
  const filled = cellsOf(list).length;
  const question = `Xoá danh sách “${list.ten}”${filled > 0 ? ` cùng ${filled} ô quà trong đó` : ''}?`;
  // The list named in the question is the one removed, even if another tab was opened meanwhile:
  // its id was taken before asking. The filter runs on the store's current lists, so other changes
  // made in that time survive.
  if (await hoiDialog(question, 'Xoá', true))
    await edits.luuDs(lists => lists.filter(({ id }) => id !== list.id));
}

function tabStrip({ sections }: ListParts): (config: OverlayLayoutConfig) => void {
  // Lives outside the returned function so that each draw gives `patchList` the same map of tabs.
  const cells = new Map<number | string, HTMLElement>();
  // Only the id is used, for the click. Whatever can change about a list is written by `update`.
  const create = ({ id }: GiftList) =>
    el(
      'button',
      { type: 'button', className: 'ds-tab', attrs: { role: 'tab' }, onclick: () => sections.chonDs(id) },
      el('span'),
      el('b'),
      el('small'),
    );
  return ({ danhSach, khoi }) =>
    patchList(byId('ds-tab'), danhSach, {
      cells,
      create,
      update(tab, list) {
        // Only an explicit false counts as hidden; a list with no entry in `khoi` is treated as
        // shown.
        const isHidden = khoi[list.id]?.hien === false;
        // The order must match the children made in `create`: span, b, small. A list with 3 gifts
        // in 6 slots ends in "3/6".
        const texts = [
          list.kieu === 'thanh' ? '☰' : '▦',
          list.ten,
          `${cellsOf(list).length}/${list.o.length}`,
        ];
        for (const [index, text] of texts.entries()) setText(tab.children.item(index), text);
        tab.setAttribute('aria-selected', String(list.id === sections.dsDangChon));
        tab.classList.toggle('an', isHidden);
        tab.title = isHidden ? 'Đang ẩn trên lớp phủ' : '';
      },
    });
}

export function startListEditor(parts: ListParts): void {
  const { store, sections, edits } = parts;
  // The selected id is read when an edit is made, not when the controls are wired, so one set of
  // controls serves whichever list is open.
  const editOpenList = (change: (list: GiftList) => ListChange) => edits.suaDs(sections.dsDangChon, change);
  const veTab = tabStrip(parts);
  // The edit goes to the id drawn with the name, so text typed for one list is not given to the
  // next one opened. A blank name yields undefined and is not saved.
  const drawName = boundField(byId('ds-ten'), (text, id) =>
    edits.suaDs(id, () => (text.trim() ? { ten: text.trim() } : undefined)),
  );
  const drawShape = gridRows(editOpenList);
  const veCuon = scrollRows(editOpenList);
  const grid = new SlotGrid(parts);
  byId('ds-tao').onclick = () => createList(parts);
  byId('ds-xoa').onclick = () => deleteOpenList(parts);

  store.onDraw(state => {
    const list = sections.openList;
    veTab(state.config);
    // `createList` checks the limit again, on the lists as they are at the moment of saving.
    byId<HTMLButtonElement>('ds-tao').disabled = state.config.danhSach.length >= TOI_DA_DS;
    byId('ds-the').hidden = !list;
    byId('ds-trong').hidden = list !== undefined;
    // The tabs and the empty notice are already up to date here; the lines below need an open
    // list.
    if (!list) return;
    // Both marks follow the open list, so they are set again on every draw.
    byId('ds-the').dataset['khoiDk'] = list.id;
    byId('ds-hien').dataset['khoi'] = list.id;
    drawName(list.ten, list.id);
    drawShape(list);
    veCuon(list);
    grid.veLuoi(list, state);
  });
  startCellEditor(parts);
  startSharedOptions(store);
}
