/*
 * Draws the overlay from the latest state: a new state and a resize of the window both run the
 * same full redraw. A redraw first adds and removes elements to match the gift lists, then places
 * them, and only then passes the state on to the block scripts, because the gift boards look up
 * their elements here. Nothing is drawn until a first state has come. Edit mode shares the state's
 * config object and joins each redraw through two hooks.
 */
import { guarded } from '../../../common/guarded.ts';
import { isFixedBlock } from '../../../common/layers/blocks.ts';
import { DEFAULT_BOARD_TITLE } from '../../../common/layers/cells.ts';
import type { GiftList, OverlayLayersState, OverlayLayoutConfig } from '../../../types/layers.ts';
import { el, frameSize } from '../../shared/lib/dom.ts';
import { isBeingEdited, type OverlayBlocks, type OverlayPage } from './blocks.ts';
import { placementStyle } from './geometry.ts';

/** Where edit mode joins a redraw. */
export interface RedrawHooks {
  /**
   * Gets the live config, so a change made in it here already counts for the placement that
   * follows.
   */
  before(config: OverlayLayoutConfig): void;
  after(): void;
}

/** Places every block by the layout, and hands each block's script its share of the state. */
export class OverlayHost {
  /** By block id. */
  readonly elements = new Map<string, HTMLElement>();
  readonly firstDraw: Promise<unknown>;
  hooks: RedrawHooks | undefined;
  private readonly blocks: OverlayBlocks;
  private state: OverlayLayersState | undefined;

  constructor({ socket }: OverlayPage, blocks: OverlayBlocks) {
    this.blocks = blocks;
    for (const element of document.querySelectorAll<HTMLElement>('.khoi'))
      this.elements.set(element.dataset['khoi']!, element);
    socket.on('lop-phu', state => {
      this.state = state;
      this.veLai();
    });
    this.firstDraw = new Promise(resolve => socket.once('lop-phu', resolve));
    window.addEventListener('resize', () => this.veLai());
  }

  /** Edit mode writes its changes into it; they last until the next state. */
  get config(): OverlayLayoutConfig | undefined {
    return this.state?.config;
  }

  datCho(id: string): void {
    const element = this.elements.get(id);
    const placement = this.config?.khoi[id];
    // A block that is being dragged keeps its position and visibility; a later call places it once
    // the class is gone.
    if (!element || !placement || element.classList.contains('dang-keo')) return;
    Object.assign(element.style, placementStyle(placement, frameSize()));
    // Takes an explicit false: a layout without an entry for the jar does not hide this block.
    const lacksItsJar = element.classList.contains('khoi-tc') && this.config?.khoi.hu?.hien === false;
    element.hidden = !placement.hien || lacksItsJar;
    element.dataset['ngang'] = placement.ngang;
    element.dataset['nhan'] = `Lớp phủ · ${element.dataset['ten']}`;
  }

  private veLai(): void {
    const { state, blocks } = this;
    if (!state) return;
    const { config } = state;
    this.hooks?.before(config);
    this.dongBoKhoi(config.danhSach);
    for (const id of this.elements.keys()) this.datCho(id);
    this.drawBoardTitle(config.likeboard.tieuDe || DEFAULT_BOARD_TITLE);
    guarded('like board', () => blocks.BangTim?.datMau(config.likeboard.mau !== false));
    guarded('jar', () => blocks.HuQua?.ve(config));
    // The search covers all descendants, so it still finds a board that BoardScroll has wrapped in
    // its frame.
    guarded('gift boards', () =>
      blocks.BangQua?.ve(state, id => this.elements.get(id)?.querySelector<HTMLElement>('.qua-bang')),
    );
    this.hooks?.after();
  }

  private drawBoardTitle(text: string): void {
    const title = this.elements.get('likeboard')?.querySelector('.title-text');
    // Text that is already right is left untouched, which spares the title's child nodes on every
    // redraw.
    if (title && !isBeingEdited(title) && title.textContent !== text) title.textContent = text;
  }

  private dongBoKhoi(lists: readonly GiftList[]): void {
    for (const { id, ten } of lists) {
      const element = this.elements.get(id) ?? this.addListBlock(id);
      element.dataset['ten'] = ten || 'Danh sách quà';
    }
    for (const [id, element] of this.elements) {
      // Deleting the current entry while iterating a Map is allowed and skips none of the others.
      // Fixed blocks stay although no list has their id.
      if (isFixedBlock(id) || lists.some(list => list.id === id)) continue;
      element.remove();
      this.elements.delete(id);
    }
  }

  private addListBlock(id: string): HTMLElement {
    const board = el('div', { className: 'qua-bang', hidden: true });
    const element = el('div', { className: 'khoi', data: { khoi: id } }, board);
    document.body.append(element);
    this.elements.set(id, element);
    return element;
  }
}
