// Chooses the part of a tile's file that plays, on its waveform. It is tried out on this machine alone, never
// on air, so trimming during a show is safe.
import type { SoundSlot } from '../../../types/rows.ts';
import { el } from '../../shared/lib/dom.ts';
import { followPointer } from '../../shared/lib/follow-pointer.ts';
import { fileAddress } from '../../shared/lib/media/library-files.ts';
import {
  dragEnd,
  dragStart,
  pointOnTrack,
  type SoundSegment,
  segmentShares,
  soundLengthMs,
} from '../../shared/lib/media/sound-segment.ts';
import { isUnreadable, UNREADABLE } from '../../shared/lib/media/unreadable-sound.ts';
import { columnPeaks, readSamples, sizeCanvas, veSongAm } from '../../shared/lib/media/waveform.ts';
import { clockText } from '../../shared/lib/seconds.ts';
import type { SoundPatch } from './model.ts';
import type { PanelSaves } from './panel-saves.ts';
import { Preview } from './preview.ts';

const SAVE_DELAY_MS = 300;
/** An end this close to the file's end means the end of the file, however long a later file is. */
const WHOLE_FILE_MS = 60;

const PIXEL_DENSITY = 2;
const SAMPLE_STRIDE = 3;
const WAVE_LOOK = { fill: '#94a3b8', leastHeight: 2, share: 0.92 };

const STEP_MS = 100;
/**
 * Steps are added to the handle's position: PageUp at 2500 ms asks for 2500 + 1000 = 3500. Home
 * and End give an infinite position, which dragStart and dragEnd must bring back into range.
 */
const KEY_STEPS: Record<string, number> = {
  ArrowLeft: -STEP_MS,
  ArrowDown: -STEP_MS,
  ArrowRight: STEP_MS,
  ArrowUp: STEP_MS,
  PageDown: -10 * STEP_MS,
  PageUp: 10 * STEP_MS,
  Home: Number.NEGATIVE_INFINITY,
  End: Number.POSITIVE_INFINITY,
};

type End = 'start' | 'end';

export interface TrimHost {
  saves: PanelSaves;
  /** The tile's volume as the panel shows it. */
  volume(): number;
}

const percent = (share: number): string => `${share * 100}%`;

/**
 * Holds the segment in start and end. Drags, keys and the whole-file button change these fields,
 * draw() copies them to the page, and saveSoon asks for a save after a pause. The length arrives
 * later than the element, so each step has to cope with a length of 0.
 */
export class TrimEditor {
  readonly element: HTMLElement;
  private readonly saveSoon: () => void;
  private readonly preview: Preview;

  /** Milliseconds; 0 while the length is unknown, and then nothing can be dragged. */
  private length = 0;
  private start: number;
  /** null is the end of the file. */
  private end: number | null;

  /**
   * Field initialisers run in this order and before the constructor's body. handle() may therefore
   * read saveSoon, track and length only inside its listeners, and the canvas and dimmed parts
   * must be declared above the track that contains them.
   */
  private readonly handles = { start: this.handle('start'), end: this.handle('end') };
  private readonly canvas = el('canvas');
  private readonly before = el('div', { className: 'trim-dim' });
  private readonly after = el('div', { className: 'trim-dim trim-after' });
  private readonly track = el('div', { className: 'trim-track' }, this.canvas, this.before, this.after);
  private readonly span = el('span', { className: 'hint' });
  private readonly startTime = el('output');
  private readonly endTime = el('output');

  constructor(tile: SoundSlot, host: TrimHost) {
    // The caller must pass a tile that has a file.
    const url = fileAddress(tile.sound_filename!);
    // Takes a function instead of a finished patch, so the positions can be read when the save is
    // made and not when it is asked for.
    this.saveSoon = host.saves.afterPause(SAVE_DELAY_MS, () => this.patchToSave());
    this.start = Math.max(0, tile.start_ms);
    this.end = tile.end_ms;
    this.preview = new Preview(url);
    this.track.append(this.handles.start, this.handles.end);
    // The segment and volume are read at each press, so a preview uses the handles as they stand,
    // saved or not.
    this.preview.button.onclick = () => this.preview.toggle(this.segment(), host.volume());
    this.element = el(
      'div',
      { className: 'trim', attrs: { role: 'group', 'aria-label': 'Khoảng phát' } },
      el(
        'div',
        { className: 'trim-line' },
        el('span', { className: 'label' }, 'Khoảng phát'),
        this.span,
        el(
          'button',
          { type: 'button', className: 'btn btn-sm', onclick: () => this.chooseWhole() },
          'Cả file',
        ),
      ),
      this.track,
      el('div', { className: 'trim-line' }, this.startTime, this.preview.button, this.endTime),
    );
    // Shows the saved start at once; the end reads "—" until the length is known.
    this.draw();
    // The second function handles a failed length request alone, not an error thrown by setLength.
    // After a failure the length stays 0 and the handles stay inert, but the whole-file button
    // still works.
    void soundLengthMs(url).then(
      length => this.setLength(length),
      async () => {
        if (await isUnreadable(url)) this.track.append(el('p', { className: 'trim-note' }, UNREADABLE));
      },
    );
    void drawWave(this.canvas, url);
  }

  stop(): void {
    this.preview.stop();
  }

  private segment(): SoundSegment {
    // While the length is unknown, an open end comes out as 0, so draw() must not show it as a
    // time.
    return { start: this.start, end: this.end ?? this.length };
  }

  private setLength(length: number): void {
    this.length = length;
    // A shorter file took the old one's place. A file that hides its length says nothing about the segment.
    if (length > 0) {
      // With a new file of 8000 ms, a saved end of 9000 becomes the end of the file and a start of
      // 8000 or more becomes 0. An end of exactly 8000 stays. This corrects the fields and the
      // picture without asking for a save.
      if (this.end !== null && this.end > length) this.end = null;
      if (this.start >= length) this.start = 0;
    }
    this.draw();
  }

  /**
   * Derives the whole display from the fields, so it must follow each change to start, end or
   * length and can be repeated freely.
   */
  private draw(): void {
    const segment = this.segment();
    const { from, to } = segmentShares(segment, this.length);
    const isKnown = this.length > 0;
    this.track.classList.toggle('is-ready', isKnown);
    this.before.style.width = percent(from);
    // The right dimmed part is measured from the far edge: shares of 0.25 and 0.75 leave 25%
    // dimmed on both sides.
    this.after.style.width = percent(1 - to);
    this.handles.start.style.left = percent(from);
    this.handles.end.style.left = percent(to);
    // Where both meet at the right edge, only the start can still move.
    this.handles.start.style.zIndex = from > 0.5 ? '1' : '';
    this.startTime.textContent = clockText(segment.start, 1);
    this.endTime.textContent = isKnown ? clockText(segment.end, 1) : '—';
    this.span.textContent = isKnown ? `(${((segment.end - segment.start) / 1000).toFixed(1)}s)` : '';
    for (const which of ['start', 'end'] as const) this.describe(which, segment[which]);
  }

  private describe(which: End, at: number): void {
    const handle = this.handles[which];
    handle.setAttribute('aria-valuemax', String(Math.round(this.length)));
    // Positions from the pointer can be fractions, so the slider's values are rounded for
    // assistive technology while the fields keep the exact number.
    handle.setAttribute('aria-valuenow', String(Math.round(at)));
    handle.setAttribute('aria-valuetext', clockText(at, 1));
  }

  private handle(which: End): HTMLElement {
    const handle = el('div', {
      className: 'trim-handle',
      tabIndex: 0,
      attrs: {
        role: 'slider',
        'aria-label': which === 'start' ? 'Điểm bắt đầu' : 'Điểm kết thúc',
        'aria-valuemin': '0',
      },
    });
    handle.onpointerdown = press => {
      // Other mouse buttons are left alone, and without a length a pointer position cannot be
      // turned into a time.
      if (press.button !== 0 || this.length === 0) return;
      press.preventDefault();
      // Cancelling the press can also cancel the browser's own focusing, so focus is given by hand
      // and the arrow keys work straight after a drag.
      handle.focus({ preventScroll: true });
      followPointer(press, handle, {
        // Each move redraws, but a save is asked for only when the drag ends.
        move: ({ clientX }) => this.moveTo(which, pointOnTrack(this.track, clientX, this.length)),
        end: this.saveSoon,
      });
    };
    handle.onkeydown = event => {
      const step = KEY_STEPS[event.key];
      // Keys without a step, such as Tab, keep their normal effect; the others are cancelled below
      // so they do not scroll the panel.
      if (step === undefined || this.length === 0) return;
      event.preventDefault();
      this.moveTo(which, this.segment()[which] + step);
      this.saveSoon();
    };
    return handle;
  }

  /**
   * Changes one side only. A dragged end becomes a number even at the far edge, and patchToSave
   * turns it back into null there.
   */
  private moveTo(which: End, at: number): void {
    if (which === 'start') this.start = dragStart(this.segment(), at).start;
    else this.end = dragEnd(this.segment(), at, this.length).end;
    this.draw();
  }

  /**
   * Needs no length, so it works for a file whose length could not be read.
   */
  private chooseWhole(): void {
    this.start = 0;
    this.end = null;
    this.draw();
    this.saveSoon();
  }

  private patchToSave(): SoundPatch {
    // In a file of 10000 ms an end of 9950 is 50 away and becomes null, while 9940 is exactly 60
    // away and is kept. The length must be known, or a very early end would count as close to 0.
    // The field changes too, so the panel agrees with what is saved.
    if (this.end !== null && this.length > 0 && Math.abs(this.end - this.length) < WHOLE_FILE_MS) {
      this.end = null;
      this.draw();
    }
    // Null is kept apart because Math.round(null) would give 0.
    const end_ms = this.end === null ? null : Math.round(this.end);
    return { start_ms: Math.round(this.start), end_ms };
  }
}

/** The handles work without the picture: a large or unreadable file has none. */
async function drawWave(canvas: HTMLCanvasElement, url: string): Promise<void> {
  const samples = await readSamples(url).catch(() => null);
  // The panel may have been closed while the samples were being read.
  if (!samples || !canvas.isConnected) return;
  // Resizing a canvas clears it and sets the width that decides the number of columns, so it must
  // come before the drawing.
  sizeCanvas(canvas, PIXEL_DENSITY);
  veSongAm(canvas, columnPeaks(samples, canvas.width, SAMPLE_STRIDE), WAVE_LOOK);
}
