import type { OverlayLayoutConfig } from '../../../types/layers.ts';
import type { PreviewToAdmin } from '../../../types/layers-preview.ts';
import { frameSize } from '../../shared/lib/dom.ts';
import { ARROWS } from '../../shared/lib/overlay-preview/drag-placement.ts';
import { viTriTuKhung } from '../host/geometry.ts';
import type { Editor } from './editor.ts';
import { movedBox } from './moves.ts';

const STEP_PX = 3;
const LONG_STEP_PX = 20;
const SAVE_DELAY_MS = 350;

/** The arrow keys move the selected block at once; a held key is saved once, after it is let go. */
export class Nudge {
  private readonly editor: Editor;
  private unsent: PreviewToAdmin['vzl-lop-phu-vi-tri'] | undefined;
  private timer: ReturnType<typeof setTimeout> | undefined;

  constructor(editor: Editor) {
    this.editor = editor;
  }

  press(event: KeyboardEvent): void {
    const { element, selected: khoi } = this.editor;
    const way = ARROWS[event.key];
    if (!way || !element || !khoi) return;
    event.preventDefault();
    if (this.unsent?.khoi !== khoi) this.send();
    const step = event.shiftKey ? LONG_STEP_PX : STEP_PX;
    const box = movedBox(element.getBoundingClientRect(), { x: way.x * step, y: way.y * step }, frameSize());
    this.unsent = { khoi, viTri: viTriTuKhung(box, frameSize()) };
    this.editor.luuKhoi(khoi, this.unsent.viTri);
    this.editor.admin.post('vzl-lop-phu-vi-tri', { ...this.unsent, dangDi: true });
    clearTimeout(this.timer);
    this.timer = setTimeout(() => this.send(), SAVE_DELAY_MS);
  }

  /** While gifts come in, a state arrives four times a second, and knows nothing of an unsent move. */
  keepIn(config: OverlayLayoutConfig): void {
    if (this.unsent) Object.assign(config.khoi[this.unsent.khoi] ?? {}, this.unsent.viTri);
  }

  send(): void {
    clearTimeout(this.timer);
    if (this.unsent) this.editor.admin.post('vzl-lop-phu-vi-tri', this.unsent);
    this.unsent = undefined;
  }
}
