/*
 * Shows two overlay pages in frames and keeps their box fitted to the window. The stored
 * orientation and the measured panes go through `coKhung`, whose result becomes the box's size and
 * scale. The orientation button only saves; the new shape comes back through the store's draw.
 * Messages to the pages go through the two frame links, and the TikTok layer's visibility is kept
 * in page memory rather than in the layout.
 */
import type { AdminToPreview, PreviewToAdmin } from '../../../types/layers-preview.ts';
import { byId } from '../../shared/lib/dom.ts';
import { linkToFrame } from '../../shared/lib/frame-link.ts';
import { recall, remember } from '../../shared/lib/page-memory.ts';
import { choice, toggle } from './controls.ts';
import type { LayoutStore } from './layout-store.ts';
import { coKhung, PANE_EDGES_PX } from './preview-size.ts';

const HIDE_TIKTOK_KEY = 'lopPhu.anTikTok';

/** The right pane: the real overlay pages in edit mode, reduced to fit. */
export class Preview {
  readonly frame = byId<HTMLIFrameElement>('lp-khung');
  readonly overlay = linkToFrame<PreviewToAdmin, AdminToPreview>(this.frame);
  private readonly roomEntryFrame = byId<HTMLIFrameElement>('lp-khung-vp');
  private readonly roomEntry = linkToFrame<object, { 'vzl-vp-gioi': { hien: boolean } }>(this.roomEntryFrame);
  private readonly box = byId('lp-hop-xem');
  private readonly panes = byId('lp-hai-khung');
  private readonly area = byId('lp-vung-xem');
  /**
   * The shape now drawn; it changes only when a draw brings another one.
   */
  private khung: 'doc' | 'ngang' = 'doc';

  constructor(store: LayoutStore) {
    // Sizing the pane can wrap its rows and so change the area again: not inside the watcher's own turn.
    const sizes = new ResizeObserver(() => requestAnimationFrame(() => this.fit()));
    sizes.observe(this.panes);
    sizes.observe(this.area);
    const drawOrientation = choice<'doc' | 'ngang'>('lp-huong', khung => store.luu({ khung }));
    store.onDraw(({ config }) => {
      drawOrientation(config.khung);
      // Draws come often, so the box is measured again only when the orientation differs. The
      // buttons are lit before this, as the stored value may equal the starting one.
      if (config.khung === this.khung) return;
      this.khung = config.khung;
      this.fit();
    });
    // A freshly loaded page has heard nothing yet, so it is told again; the class on the box
    // remembers the state.
    this.roomEntryFrame.onload = () => this.baoLopVaoPhong(this.box.classList.contains('chi-vao-phong'));
    this.frame.src = '/morvantine/lopphu?chinh=1';
    this.roomEntryFrame.src = '/morvantine/vaophong?chinh=1';
    startTikTokLayer();
    this.fit();
  }

  /** While its section is open, room entry has the preview to itself. */
  baoLopVaoPhong(hien: boolean): void {
    this.box.classList.toggle('chi-vao-phong', hien);
    this.roomEntry.post('vzl-vp-gioi', { hien });
  }

  private fit(): void {
    // For 'doc', panes 1200 px wide and an area 812 px high leave 800 px of room: the box becomes
    // 450 by 800, the scale 450 / 1080, and the right pane 484 px wide.
    const { width, height, scale } = coKhung(this.khung, this.panes.clientWidth, this.area.clientHeight);
    this.box.classList.toggle('ngang', this.khung === 'ngang');
    this.box.style.cssText = `width: ${width}px; height: ${height}px; --scale: ${scale}`;
    byId('lp-phai').style.width = `${width + PANE_EDGES_PX}px`;
  }
}

function startTikTokLayer(): void {
  const layer = byId('lp-tiktok');
  // Hidden only if '1' was remembered, so the layer shows on a first visit.
  layer.hidden = recall(HIDE_TIKTOK_KEY) === '1';
  const draw = toggle('lp-tiktok-bat', shown => {
    layer.hidden = !shown;
    remember(HIDE_TIKTOK_KEY, shown ? '0' : '1');
  });
  // Sets the checkbox to match; setting it from code fires no change event, so nothing is stored.
  draw(!layer.hidden);
}
