/*
 * Keeps the one selection that the page and its preview share: open section, gift list and cell.
 * Calls and hash changes set it; the methods then redraw or show the matching parts and, unless
 * told not to, post the outline to the preview. Each draw of the store checks the selection
 * against the stored lists, so it follows lists that vanish.
 */
import { timO } from '../../../common/layers/cells.ts';
import type { GiftList } from '../../../types/layers.ts';
import { byId } from '../../shared/lib/dom.ts';
import type { LayoutStore } from './layout-store.ts';
import type { Preview } from './preview.ts';

/**
 * Each name serves as the URL hash and as the end of a `muc-` element id, so a new section needs
 * its element in the page.
 */
export const MUC = ['likeboard', 'qua', 'hu', 'vongquay', 'vaophong', 'vinhdanh'] as const;
export type SectionName = (typeof MUC)[number];

/**
 * What the user is looking at: a section, a gift list, a cell. The preview outlines the same, and is told
 * unless the choice was made there.
 */
export class Sections {
  mucDangMo: SectionName = 'likeboard';
  dsDangChon: string | null = null;
  oDangChon: string | null = null;
  private readonly store: LayoutStore;
  private readonly preview: Preview;

  constructor(store: LayoutStore, preview: Preview) {
    this.store = store;
    this.preview = preview;
    store.onDraw(() => this.followLists());
    // A loaded preview knows no selection, so both outlines are sent again.
    preview.frame.addEventListener('load', () => {
      this.outlineBlock();
      this.outlineCell();
    });
    window.addEventListener('hashchange', () => this.moMuc(location.hash.slice(1)));
  }

  get openList(): GiftList | undefined {
    return this.lists.find(list => list.id === this.dsDangChon);
  }

  private get lists(): GiftList[] {
    return this.store.config?.danhSach ?? [];
  }

  moMuc(name: string, tellPreview = true): void {
    // An unknown name or an empty hash opens 'likeboard'.
    const open = MUC.find(section => section === name) ?? 'likeboard';
    const isRoomEntry = open === 'vaophong';
    // Opening the same section again keeps the scroll position.
    if (open !== this.mucDangMo) byId('lp-trai').scrollTop = 0;
    this.mucDangMo = open;
    for (const section of MUC) byId(`muc-${section}`).hidden = section !== open;
    this.preview.baoLopVaoPhong(isRoomEntry);
    byId('vp-thu').hidden = !isRoomEntry;
    byId('ban-thu').hidden = isRoomEntry;
    byId(isRoomEntry ? 'ban-thu-bao' : 'vp-thu-bao').hidden = true;
    // `replaceState` fires no hashchange, so this does not call the method again, and it adds no
    // step to the browser's history.
    if (location.hash !== `#${open}`) history.replaceState(null, '', `#${open}`);
    window.dispatchEvent(new Event('vzl-muc-con'));
    if (tellPreview) this.outlineBlock();
  }

  chonDs(id: string | null, tellPreview = true): void {
    this.dsDangChon = id;
    this.store.veTatCa();
    if (tellPreview && this.mucDangMo === 'qua') this.outlineBlock();
  }

  chonO(id: string | null, tellPreview = true): void {
    this.oDangChon = id;
    // The cell's own list opens with it; a cell that is not found leaves the open list as it was.
    // Both ids are set before the redraw, which would otherwise see a cell and a list that do not
    // match.
    this.chonDs(timO(this.lists, id)?.list.id ?? this.dsDangChon, false);
    if (tellPreview) this.outlineCell();
  }

  /** A list that is gone gives way to the first one, and the selected cell is always one of the open list. */
  private followLists(): void {
    // The list is settled before the cell, because the cell is then compared with the open list.
    // Without any list the choice becomes null and no outline is posted.
    if (!this.openList) {
      this.dsDangChon = this.lists[0]?.id ?? null;
      if (this.mucDangMo === 'qua') this.outlineBlock();
    }
    if (timO(this.lists, this.oDangChon)?.list !== this.openList) this.oDangChon = null;
  }

  private outlineBlock(): void {
    // Among the gift lists the block is the chosen list; elsewhere the section's name is itself
    // the block id.
    const khoi = this.mucDangMo === 'qua' ? this.dsDangChon : this.mucDangMo;
    if (khoi) this.preview.overlay.post('vzl-lop-phu-chon', { khoi });
  }

  private outlineCell(): void {
    if (this.oDangChon) this.preview.overlay.post('vzl-lop-phu-chon-o', { id: this.oDangChon });
  }
}
