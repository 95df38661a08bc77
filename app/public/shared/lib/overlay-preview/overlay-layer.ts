// A second overlay page laid over or under the one that a preview stage already shows, with drag handles that
// follow its blocks.
import { el } from '../dom.ts';
import { followPointer } from '../follow-pointer.ts';
import { nudgePlace } from './drag-placement.ts';
import type { Block, DragMode, Placement } from './overlay-blocks.ts';

export interface StageHost {
  /** Holds the clipping box ".idol-clip" with the frames; the handles go into the stage itself. */
  stage: HTMLElement;
  /** Width and height of the overlay's canvas. */
  size(): [number, number];
  baoLoi?: ((text: string) => void) | undefined;
}

export interface LayerSource {
  page: string;
  beneath: boolean;
  blocks: Block[];
  /** Reads the saved state; gives whether the layer is to be seen. */
  read(): Promise<boolean>;
}

const REFRESH_MS = 3000;
const GRIP: Record<DragMode, { className: string; title: string }> = {
  doi: { className: '', title: '' },
  co: { className: 'card-scale', title: 'Kéo để đổi cỡ' },
  rong: { className: 'ticker-resize', title: 'Kéo để đổi độ rộng' },
};

export class OverlayLayer {
  readonly frame: HTMLIFrameElement;
  private readonly host: StageHost;
  private readonly source: LayerSource;
  private readonly handles: Map<Block, HTMLElement>;
  private shown = false;
  private wasRead = false;
  /** Settings under a drag, each with its newest drag; a drag lasts until its save has ended. */
  private readonly drags = new Map<Block['setting'], symbol>();

  constructor(host: StageHost, source: LayerSource) {
    this.host = host;
    this.source = source;
    this.frame = this.addFrame();
    this.handles = new Map(source.blocks.map(block => [block, this.addHandle(block)]));
    new ResizeObserver(this.fit).observe(host.stage);
    this.fit();
    this.follow();
    void this.lamMoi();
    setInterval(() => {
      if (!this.wasRead || !document.hidden) void this.lamMoi();
    }, REFRESH_MS);
    // Nothing was read while the page was hidden.
    document.addEventListener('visibilitychange', () => document.hidden || void this.lamMoi());
  }

  readonly fit = (): void => {
    const [width, height] = this.host.size();
    const scale = this.host.stage.clientWidth / width;
    Object.assign(this.frame.style, {
      width: `${width}px`,
      height: `${height}px`,
      transform: `scale(${scale})`,
    });
  };

  readonly lamMoi = async (): Promise<void> => {
    if (this.drags.size > 0) return;
    try {
      this.shown = await this.source.read();
    } catch {
      return; // the layer keeps its last state
    }
    this.wasRead = true;
    this.frame.style.visibility = this.shown ? 'visible' : 'hidden';
  };

  /** Shows a change that was made beside the stage, by a slider, before it is saved. */
  tryOut(block: Block, placement: Placement): void {
    block.set(placement);
    this.postDraft(block, block.setting.value);
  }

  /** Saves what was tried out. */
  async keep(block: Block): Promise<void> {
    await this.save(block);
    this.postDraft(block, null);
  }

  private addFrame(): HTMLIFrameElement {
    const frame = el('iframe', {
      src: this.source.page,
      tabIndex: -1,
      title: 'Lớp phủ (xem trước, không nhận lượt phát)',
      css: { visibility: 'hidden' },
    });
    // With unlike colour schemes the browser paints the frame opaque over what lies beneath.
    frame.addEventListener('load', () => {
      const page = frame.contentDocument?.documentElement;
      if (page) frame.style.colorScheme = getComputedStyle(page).colorScheme;
    });
    const clip = this.host.stage.querySelector('.idol-clip') ?? this.host.stage;
    if (this.source.beneath) clip.prepend(frame);
    else clip.append(frame);
    return frame;
  }

  private addHandle(block: Block): HTMLElement {
    const grips = block.grips.map(mode =>
      el('span', { ...GRIP[mode], title: block.gripTip ?? GRIP[mode].title, data: { kieu: mode } }),
    );
    const handle = el(
      'div',
      {
        className: 'idol-handle khung-gop',
        ...(block.handleId && { id: block.handleId }),
        hidden: true,
        tabIndex: 0,
        title: `${block.name} · ${block.tip ?? 'kéo để dời'}`,
        attrs: { role: 'group', 'aria-label': `${block.name} — kéo để di chuyển` },
      },
      ...grips,
    );
    handle.addEventListener('pointerdown', event => this.startDrag(event, block, handle));
    handle.addEventListener('keydown', event => this.nudge(event, block));
    this.host.stage.append(handle);
    return handle;
  }

  /** Keeps the handles on their blocks, also while these move or grow on the overlay. */
  private readonly follow = (): void => {
    requestAnimationFrame(this.follow);
    const { stage } = this.host;
    if (stage.clientWidth === 0) return;
    const scale = stage.clientWidth / this.host.size()[0];
    for (const [block, handle] of this.handles) {
      const box = this.shown ? this.boxOf(block) : null;
      handle.hidden = !box;
      if (!box) continue;
      for (const side of ['left', 'top', 'width', 'height'] as const)
        handle.style[side] = `${box[side] * scale}px`;
    }
  };

  private boxOf({ element, shownWith = element }: Block): DOMRect | null {
    const page = this.frame.contentDocument;
    const target = page?.getElementById(element);
    if (!target || target.hidden || page?.getElementById(shownWith)?.hidden) return null;
    return target.getClientRects().length > 0 ? target.getBoundingClientRect() : null;
  }

  private startDrag(press: PointerEvent, block: Block, handle: HTMLElement): void {
    if (!block.setting.value || press.button !== 0) return;
    press.preventDefault();
    handle.focus({ preventScroll: true }); // for the arrow keys
    const start = block.get();
    const { clientWidth: width, clientHeight: height, clientLeft } = this.host.stage;
    const stageLeft = this.host.stage.getBoundingClientRect().left + clientLeft;
    const mode = ((press.target as HTMLElement).dataset['kieu'] ?? 'doi') as DragMode;
    const handleWidth = Math.max(1, handle.offsetWidth);
    const drag = Symbol(block.name);
    this.drags.set(block.setting, drag);
    followPointer(press, handle, {
      move: event => {
        const travel = { x: event.clientX - press.clientX, y: event.clientY - press.clientY };
        const pointerX = event.clientX - stageLeft;
        const stage = { width, height };
        const canvasWidth = this.host.size()[0];
        this.tryOut(block, block.drag(start, { mode, travel, pointerX, stage, canvasWidth, handleWidth }));
      },
      end: async () => {
        await this.save(block);
        if (this.drags.get(block.setting) !== drag) return; // the next drag has begun
        this.drags.delete(block.setting);
        this.postDraft(block, null);
      },
    });
  }

  private nudge(event: KeyboardEvent, block: Block): void {
    if (!block.setting.value) return;
    const start: Placement = block.get();
    const place = nudgePlace(start, event.key, event.shiftKey, block.limits);
    if (!place) return;
    event.preventDefault();
    block.set({ ...start, ...place });
    void this.save(block);
  }

  private async save(block: Block): Promise<void> {
    try {
      await block.setting.save();
    } catch (error) {
      this.host.baoLoi?.((error as Error).message);
    }
  }

  /** null sends the overlay back to its saved setting. */
  private postDraft({ draft }: Block, value: object | null): void {
    try {
      this.frame.contentWindow?.postMessage({ type: draft.type, [draft.field]: value }, location.origin);
    } catch {
      // a frame that cannot be reached shows the block where it was saved
    }
  }
}
