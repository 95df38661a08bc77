// The three kinds of text that a double click edits in place.
import { DEFAULT_BOARD_TITLE, timO } from '../../../common/layers/cells.ts';
import { LONGEST_TEXT } from '../../../common/layers/limits.ts';
import type { Editor } from './editor.ts';
import type { EditableText } from './text-edit.ts';

/**
 * The cell is found by the id on the enclosing element. When the config holds no such cell the
 * answer is undefined, and the double click edits nothing.
 */
function cellLabel({ host, blocks, admin }: Editor, label: HTMLElement): EditableText | undefined {
  const id = label.closest<HTMLElement>('.qo')?.dataset['id'] ?? '';
  // A lookup instead of a kept object: the config can be replaced while the user types, and the
  // new text must go into the cell that is current when the edit ends.
  const find = () => timO(host.config?.danhSach ?? [], id)?.cell;
  const cell = find();
  if (!cell) return undefined;
  return {
    element: label,
    field: label.querySelector<HTMLElement>('.qo-chu') ?? label,
    text: cell.nhan || cell.ten,
    longest: LONGEST_TEXT.cellLabel,
    finish(chu) {
      // Null puts the label's own text back. An emptied label shows the cell's ten, yet the config
      // and the admin page receive the empty string, so the fallback is never stored as a label.
      blocks.BangQua?.veLaiChu(id, chu === null ? null : chu || cell.ten);
      if (chu === null) return;
      Object.assign(find() ?? {}, { nhan: chu });
      admin.post('vzl-lop-phu-sua-chu', { loaiChu: 'qua', id, chu });
    },
  };
}

function boardTitle({ host, admin }: Editor, element: HTMLElement): EditableText {
  const text = host.config?.likeboard.tieuDe || DEFAULT_BOARD_TITLE;
  return {
    element,
    field: element,
    text,
    longest: LONGEST_TEXT.likeBoardTitle,
    finish(chu) {
      // The ?? lets an empty new title through and the || then shows the default for it, while the
      // empty string itself is what gets stored and sent.
      element.textContent = (chu ?? text) || DEFAULT_BOARD_TITLE;
      if (chu === null) return;
      if (host.config) host.config.likeboard.tieuDe = chu;
      admin.post('vzl-lop-phu-sua-chu', { loaiChu: 'tieu-de', chu });
    },
  };
}

function jarTitle({ host, blocks, admin }: Editor, element: HTMLElement): EditableText {
  const text = host.config?.hu.tieuDe ?? '';
  return {
    element,
    field: element,
    text,
    longest: LONGEST_TEXT.jarTitle,
    finish(chu) {
      element.textContent = chu ?? text;
      blocks.HuQua?.apTen(chu ?? text);
      if (chu === null) return;
      if (host.config) host.config.hu.tieuDe = chu;
      admin.post('vzl-lop-phu-sua-chu', { loaiChu: 'hu-ten', chu });
    },
  };
}

const KINDS = [
  ['.qo-nhan', cellLabel],
  ['.title-text', boardTitle],
  ['.hu-ten', jarTitle],
] as const;

/** Goes by position: the event's target may be a handle that has captured the pointer. */
export function textAt(editor: Editor, x: number, y: number): EditableText | undefined {
  const stack = document.elementsFromPoint(x, y);
  for (const [selector, open] of KINDS) {
    // The stack runs from the topmost element down, and closest climbs from each hit. The order of
    // KINDS counts first: a cell label under the point wins over a title that lies above it.
    const element = stack.map(hit => hit.closest<HTMLElement>(selector)).find(Boolean);
    if (element) return open(editor, element);
  }
  return undefined;
}
