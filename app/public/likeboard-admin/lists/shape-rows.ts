// The rows of the open list's card that shape it: kind, grid, scrolling.
import { cellsOf, scrollSpan } from '../../../common/layers/cells.ts';
import type { GiftList } from '../../../types/layers.ts';
import { byId, setText } from '../../shared/lib/dom.ts';
import { choice, stepper } from '../frame/controls.ts';
import {
  doiCot,
  type ListChange,
  nearestSpeed,
  shownAtOnce,
  withKind,
  withRows,
  withScroll,
  withShown,
} from './reshape.ts';

type Edit = (change: (list: GiftList) => ListChange) => unknown;

/** A button is off when its step cannot be made. */
function countStepper(
  id: string,
  edit: Edit,
  countOf: (list: GiftList) => number,
  withCount: (list: GiftList, count: number) => ListChange,
) {
  // One calculation serves both the click and the state of the buttons, so they follow the same
  // limits. For 5 gifts in 3 columns by 2 rows, one column less leaves 4 slots, which gives
  // undefined and turns the "less" button off.
  const step = (list: GiftList, way: number) => withCount(list, countOf(list) + way);
  // The click works on the list that `edit` supplies at that moment, not on the one last drawn.
  const draw = stepper(id, way => edit(list => step(list, way)));
  // The steps are only tried here: `withCount` returns new fields, and nothing is saved.
  return (list: GiftList) => draw(countOf(list), { less: !!step(list, -1), more: !!step(list, 1) });
}

export function gridRows(edit: Edit): (list: GiftList) => void {
  const drawKind = choice<GiftList['kieu']>('ds-kieu', kieu => edit(list => withKind(list, kieu)));
  const drawColumns = countStepper('ds-cot', edit, list => list.cot, doiCot);
  const drawRows = countStepper('ds-hang', edit, list => list.hang, withRows);
  return list => {
    const filled = cellsOf(list).length;
    drawKind(list.kieu);
    drawColumns(list);
    drawRows(list);
    // A list of 6 slots holding 4 gifts reads "4 ô quà · 2 chỗ trống".
    setText(byId('ds-dem'), `${filled} ô quà · ${list.o.length - filled} chỗ trống`);
  };
}

function shownHint(list: GiftList): string {
  const [shown, span, unit] = [shownAtOnce(list), scrollSpan(list), list.cuon === 'doc' ? 'dòng' : 'cột'];
  // `shownAtOnce` is capped at the span, so the two are equal when everything fits. Showing 2 of 5
  // gives "2/5"; a stored 4 with a span of 3 counts as 3 and gives the second hint.
  return shown < span
    ? ` · ${shown}/${span} ${unit}, tự chạy qua hết`
    : ` · lưới chỉ có ${span} ${unit} — thêm ${unit} để có chỗ cuộn`;
}

export function scrollRows(edit: Edit): (list: GiftList) => void {
  const drawWay = choice<GiftList['cuon']>('ds-cuon', cuon => edit(list => withScroll(list, cuon)));
  const drawManner = choice<GiftList['cuonKieu']>('ds-cuon-kieu', cuonKieu => edit(() => ({ cuonKieu })));
  // Steps start from the capped figure, not the stored one. With 6 stored and a span of 4, "less"
  // goes to 3 at once, and "more" is off.
  const drawShown = countStepper('ds-cung-luc', edit, shownAtOnce, withShown);
  // The choices are strings while `tocDo` is a number, so it is converted here and back again when
  // drawn.
  const drawSpeed = choice('ds-toc-do', speed => edit(() => ({ tocDo: Number(speed) })));
  return list => {
    drawWay(list.cuon);
    byId('ds-khi-cuon').hidden = list.cuon === 'tat';
    drawManner(list.cuonKieu);
    drawShown(list);
    // A stored speed that matches no button still marks the closest: 60 is 15 from 45 and 20 from
    // 80, so 45 is marked. The stored speed stays 60 until a button is pressed.
    drawSpeed(String(nearestSpeed(list.tocDo)));
    setText(byId('ds-don-vi'), list.cuon === 'doc' ? 'Dòng' : 'Cột');
    setText(byId('ds-cung-luc-goi'), shownHint(list));
  };
}
