import { followPointer } from '../../shared/lib/follow-pointer.ts';

export interface Drag {
  /** By how many pixels the pointer has moved since the press. */
  move(across: number, down: number): void;
  end(): void;
}

/** A press on the handle reaches nothing behind it; `begin` may refuse it. */
export function letDrag(handle: HTMLElement, begin: () => Drag | null): void {
  handle.onpointerdown = press => {
    press.stopPropagation();
    const drag = press.button === 0 ? begin() : null;
    if (!drag) return;
    press.preventDefault();
    followPointer(press, handle, {
      move: ({ clientX, clientY }) => drag.move(clientX - press.clientX, clientY - press.clientY),
      end: drag.end,
    });
  };
}
