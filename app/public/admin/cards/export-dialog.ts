/*
 * Asks the user which parts of the set-up go into an export file. The counts are fetched first and
 * handed to the dialog, which sends no request of its own and resolves with the ticked parts.
 * Boxes, labels and answer are matched by their index in EXPORT_PARTS, so all of them must be
 * built from that list in its own order.
 */
import { EXPORT_PARTS } from '../../../common/settings-file.ts';
import type { ExportPart } from '../../../types/settings-file.ts';
import { callApi } from '../../shared/lib/api.ts';
import { el } from '../../shared/lib/dom.ts';
import { openDialog } from '../../shared/lib/layers/open-dialog.ts';

export interface ExportCounts {
  triggers: number;
  deck: number;
}

/**
 * Being a full Record, this fails the type check when a new part has no label.
 */
const LABELS: Record<ExportPart, string> = {
  triggers: 'Luật hiệu ứng tự động',
  deck: 'Ô Tapdesk',
  likeboard: 'Tính năng nâng cao (bảng thả tim, bảng quà, Hủ quà, Vòng quay)',
  settings: 'Công tắc chung của app',
};

/**
 * A refused call or a reply that is not a list counts as 0, so a missing number never keeps the
 * dialog from opening.
 */
async function lengthOf(address: string): Promise<number> {
  const { ok, data } = await callApi<unknown>(address);
  return ok && Array.isArray(data) ? data.length : 0;
}

export async function exportCounts(): Promise<ExportCounts> {
  const [triggers, deck] = await Promise.all([lengthOf('/api/triggers'), lengthOf('/api/deck')]);
  return { triggers, deck };
}

function choiceOf(part: ExportPart, box: HTMLElement, badge?: string): HTMLElement {
  const choice = el('label', { className: 'check' }, box, el('span', {}, LABELS[part]));
  // A count of 0 still gets its badge, because "0 ô" is not an empty string; parts without a count
  // have none.
  if (badge) choice.append(el('span', { className: 'badge' }, badge));
  return choice;
}

/** Gives the chosen parts, or null when cancelled. */
export function openExportDialog(counts: ExportCounts): Promise<ExportPart[] | null> {
  const badges: Partial<Record<ExportPart, string>> = {
    triggers: `${counts.triggers} luật`,
    deck: `${counts.deck} ô`,
  };
  const boxes = EXPORT_PARTS.map(value => el('input', { type: 'checkbox', value, checked: true }));
  const choices = EXPORT_PARTS.map((part, at) => choiceOf(part, boxes[at]!, badges[part]));
  const warning = el('p', { className: 'error-text min-h-[20px]', attrs: { role: 'status' } });
  const cancel = el('button', { type: 'button', className: 'btn btn-sm' }, 'Huỷ');
  const confirm = el('button', { type: 'button', className: 'btn btn-sm btn-primary' }, 'Xuất file');
  // Reads the boxes at each call, and gives the parts in the order of EXPORT_PARTS whatever the
  // order of the clicks.
  const chosen = () => EXPORT_PARTS.filter((_part, at) => boxes[at]!.checked);
  const dialog = el(
    'div',
    { className: 'w-[440px]' },
    el('h2', { className: 'dialog-head' }, 'Xuất file JSON'),
    el('p', { className: 'hint' }, PARTS_HINT),
    el('div', { className: 'grid gap-3', onchange: check }, ...choices),
    el('p', { className: 'hint' }, OVERLAYS_HINT),
    warning,
    el('div', { className: 'dialog-actions' }, cancel, confirm),
  );
  // Change events bubble up from the boxes to the grid. The button is disabled while nothing is
  // ticked, so a click cannot answer with an empty list. All boxes start ticked, so no check is
  // needed on opening.
  function check() {
    confirm.disabled = chosen().length === 0;
    warning.textContent = confirm.disabled ? 'Chọn ít nhất một phần.' : '';
  }
  const { answer, answered } = openDialog<ExportPart[]>(dialog);
  cancel.onclick = () => answer(null);
  confirm.onclick = () => answer(chosen());
  confirm.focus();
  return answered;
}

/**
 * The hints may stand below their use, since they are read only when a dialog opens, after the
 * module has loaded.
 */
const PARTS_HINT =
  'Phần không tick sẽ không nằm trong file, và khi nhập lại ở máy khác thì phần đó được giữ nguyên chứ không bị xoá.';
const OVERLAYS_HINT = 'Danh sách overlay luôn đi kèm, vì luật và ô Deck đều trỏ tới chúng.';
