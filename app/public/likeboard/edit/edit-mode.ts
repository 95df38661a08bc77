// The overlay as the admin page's preview. It cannot save: it draws each change at once and reports it there.
import type { OverlayBlocks } from '../host/blocks.ts';
import type { OverlayHost } from '../host/host.ts';
import { textAt } from './editable-texts.ts';
import { Editor } from './editor.ts';
import { dragBlock, type Gesture, resizeBlock } from './gestures.ts';
import { Nudge } from './nudge.ts';
import { editInPlace } from './text-edit.ts';

const isInEditedText = ({ target }: Event): boolean =>
  target instanceof Element && target.closest('.dang-sua-chu') !== null;

export function startEditMode(host: OverlayHost, blocks: OverlayBlocks): void {
  document.documentElement.classList.add('che-do-chinh');
  const editor = new Editor(host, blocks);
  const nudge = new Nudge(editor);
  // A block also grows by itself, and its handles must follow.
  const sizes = new ResizeObserver(() => editor.sauKhiVe());
  host.hooks = {
    before: config => nudge.keepIn(config),
    after() {
      sizes.disconnect();
      for (const element of host.elements.values()) sizes.observe(element);
      requestAnimationFrame(() => editor.sauKhiVe());
    },
  };
  hearAdminPage(editor);

  let endTextEdit = () => {};
  window.addEventListener('dblclick', event => {
    const text = !isInEditedText(event) && textAt(editor, event.clientX, event.clientY);
    if (text) endTextEdit = editInPlace(text);
  });
  const isBusy = followGestures(press => {
    if (isInEditedText(press)) return undefined;
    endTextEdit(); // a press whose default is prevented takes no focus away
    nudge.send();
    return beginGesture(editor, press);
  });
  window.addEventListener('keydown', event => isBusy() || nudge.press(event));
}

function beginGesture(editor: Editor, press: PointerEvent): Gesture | undefined {
  const pressed = (press.target as Element).closest<HTMLElement>('.khoi, .tay-co');
  if (!pressed) editor.chon(null);
  if (!pressed || press.button !== 0) return undefined;
  press.preventDefault();
  window.focus(); // for the arrow keys
  return (pressed.matches('.khoi') ? dragBlock : resizeBlock)(editor, pressed, press);
}

/** One gesture at a time, followed over the whole window. Gives the way to ask whether one is under way. */
function followGestures(begin: (press: PointerEvent) => Gesture | undefined): () => boolean {
  let gesture: Gesture | undefined;
  let pointerId = 0;
  const end = (cancelled: boolean) => {
    const ending = gesture;
    gesture = undefined;
    ending?.end(cancelled);
  };
  const onMove = (event: PointerEvent) => {
    // released outside the preview, which then hears nothing of it
    if (event.pointerType === 'mouse' && event.buttons === 0) end(false);
    else if (event.pointerId === pointerId) gesture?.move(event);
  };
  window.addEventListener('pointerdown', press => {
    if (gesture) return;
    gesture = begin(press);
    pointerId = press.pointerId;
  });
  window.addEventListener('pointermove', onMove, true);
  window.addEventListener('pointerup', event => event.pointerId === pointerId && end(false));
  window.addEventListener('pointercancel', event => event.pointerId === pointerId && end(true));
  window.addEventListener('blur', () => end(true));
  return () => gesture !== undefined;
}

function hearAdminPage(editor: Editor): void {
  const { admin, blocks, host } = editor;
  // The admin page speaks as soon as the frame has loaded, which is before the lists are known here.
  const early = new Map<string, () => void>();
  const select = (kind: string, act: () => void) => (host.config ? act() : void early.set(kind, act));
  host.firstDraw.then(() => {
    for (const act of early.values()) act();
  });
  admin.on('vzl-lop-phu-chon', ({ khoi }) => select('block', () => editor.chon(khoi)));
  admin.on('vzl-lop-phu-chon-o', ({ id }) =>
    select('cell', () => {
      editor.chon(blocks.BangQua?.dsCua(id) ?? editor.selected);
      editor.chonO(id);
    }),
  );
  admin.on('vzl-lop-phu-thu-o', ({ id }) => blocks.BangQua?.thu(id));
  admin.on('vzl-lop-phu-hu-thu', ({ qua }) => blocks.HuQua?.thu(qua ?? []));
}
