import type { BlockPlacement } from '../../../types/layers.ts';
import type { AdminToPreview, PreviewToAdmin } from '../../../types/layers-preview.ts';
import { linkToParent } from '../../shared/lib/frame-link.ts';
import type { OverlayBlocks } from '../host/blocks.ts';
import type { Box } from '../host/geometry.ts';
import type { OverlayHost } from '../host/host.ts';
import { Handles } from './handles.ts';

/** Nearer to the top of the frame, a block carries its label below itself. */
const LABEL_ROOM_PX = 90;

/** What the gestures of edit mode share: the selection, the handles and the way to the admin page. */
export class Editor {
  readonly host: OverlayHost;
  readonly blocks: OverlayBlocks;
  readonly admin = linkToParent<AdminToPreview, PreviewToAdmin>();
  readonly handles = new Handles();
  selected: string | null = null;
  private selectedCell: string | null = null;

  constructor(host: OverlayHost, blocks: OverlayBlocks) {
    this.host = host;
    this.blocks = blocks;
  }

  /** The selected block's element, while it can be seen. */
  get element(): HTMLElement | undefined {
    const element = this.host.elements.get(this.selected ?? '');
    return element?.hidden ? undefined : element;
  }

  get placement(): BlockPlacement | undefined {
    return this.host.config?.khoi[this.selected ?? ''];
  }

  chon(id: string | null): void {
    this.selected = id !== null && this.host.elements.has(id) ? id : null;
    for (const [block, element] of this.host.elements) element.classList.toggle('dang-chon', block === id);
    const keepsCell = this.selectedCell !== null && this.blocks.BangQua?.dsCua(this.selectedCell) === id;
    this.chonO(keepsCell ? this.selectedCell : null);
    this.datTayCo();
  }

  chonO(id: string | null): void {
    const cell = id === null ? undefined : this.blocks.BangQua?.phan(id)?.element;
    if (id !== this.selectedCell)
      for (const marked of document.querySelectorAll('.o-chon')) marked.classList.remove('o-chon');
    cell?.classList.toggle('o-chon', true);
    this.selectedCell = cell ? id : null;
  }

  /** Takes a block into the hand: with its origin at the top left, it does not move when its anchor changes. */
  camLen(element: HTMLElement): void {
    const box = element.getBoundingClientRect();
    element.classList.add('dang-keo');
    Object.assign(element.style, { right: 'auto', bottom: 'auto', transformOrigin: 'left top' });
    this.moveTo(element, box);
  }

  moveTo(element: HTMLElement, { left, top }: Box): void {
    Object.assign(element.style, { left: `${left}px`, top: `${top}px` });
  }

  /** Lets go of a block and draws its change at once, so that nothing jumps back while the save travels. */
  luuKhoi(id: string, change: Partial<BlockPlacement>): void {
    this.host.elements.get(id)?.classList.remove('dang-keo');
    Object.assign(this.host.config?.khoi[id] ?? {}, change);
    this.host.datCho(id);
    this.sauKhiVe();
  }

  sauKhiVe(): void {
    for (const element of this.host.elements.values())
      element.classList.toggle('nhan-duoi', element.getBoundingClientRect().top < LABEL_ROOM_PX);
    this.chon(this.selected);
  }

  private datTayCo(): void {
    if (document.querySelector('.khoi.dang-keo')) return; // the gesture decides what shows
    const box = this.placement && this.element?.getBoundingClientRect();
    if (box?.width && box.height) this.handles.surround(box);
    else this.handles.hide();
  }
}
