// Chooses a segment of a sound file on its waveform. The segment lives in the two text fields alone: a drag
// writes into them, and typing into them draws the strip anew.
import { atLast } from '../../../common/again.ts';
import { byId } from '../../shared/lib/dom.ts';
import { followPointer } from '../../shared/lib/follow-pointer.ts';
import {
  dragEnd,
  dragStart,
  pointOnTrack,
  type SoundSegment,
  segmentShares,
  shiftSegment,
  soundLengthMs,
  sweepSegment,
} from '../../shared/lib/media/sound-segment.ts';
import { isUnreadable, UNREADABLE } from '../../shared/lib/media/unreadable-sound.ts';
import { columnPeaks, readSamples, sizeCanvas, veSongAm } from '../../shared/lib/media/waveform.ts';
import { clockText, docGiayAm, giayRaChu } from '../../shared/lib/seconds.ts';

const COLUMNS = 2000;
const STRIDE = 4;
/** An end this close to the file's end means the end of the file, however long a later file is. */
const WHOLE_FILE_MS = 40;

const READING = 'Đang đọc file…';
const NO_FILE = 'Chưa chọn file âm thanh';
const TOO_LARGE = 'File lớn hơn 12MB: không vẽ sóng, vẫn kéo chọn được';
const NO_PICTURE = 'Không vẽ được sóng — vẫn kéo chọn được';

/** Decoded once for each file, also while several rules with the same file are opened in a row. */
const peaksByUrl = new Map<string, Promise<Float32Array | null>>();

function peaksOf(url: string): Promise<Float32Array | null> {
  let reading = peaksByUrl.get(url);
  if (!reading) {
    reading = readSamples(url).then(samples => samples && normalised(columnPeaks(samples, COLUMNS, STRIDE)));
    peaksByUrl.set(url, reading);
    reading.catch(() => peaksByUrl.delete(url));
  }
  return reading;
}

/** A quietly recorded file still shows its shape. */
function normalised(peaks: Float32Array): Float32Array {
  const loudest = peaks.reduce((most, peak) => Math.max(most, peak), 0);
  return loudest > 0 ? peaks.map(peak => peak / loudest) : peaks;
}

export class SegmentCutter {
  private readonly canvas: HTMLCanvasElement;
  private readonly startField = byId<HTMLInputElement>('rule-am-tu');
  private readonly endField = byId<HTMLInputElement>('rule-am-den');
  private readonly status = byId('rule-am-song-trang-thai');
  private readonly playhead: HTMLElement;
  private readonly track: HTMLElement;

  /** Counts the choices of a file; an answer about an earlier one is dropped. */
  private choice = 0;
  /** Milliseconds; 0 while unknown, and then nothing can be dragged. */
  private length = 0;
  private peaks: Float32Array | null = null;
  private frame = 0;

  constructor(track: HTMLElement) {
    this.track = track;
    this.canvas = track.querySelector('canvas')!;
    this.playhead = this.part('kim');
    this.startField.addEventListener('input', this.ve);
    this.endField.addEventListener('input', this.ve);
    track.addEventListener('pointerdown', event => this.press(event));
    new ResizeObserver(() => this.drawWave()).observe(track);
  }

  /** Makes the file at the address the one to cut; an empty address clears the strip. */
  readonly chon = (url: string): void => {
    const choice = ++this.choice;
    this.length = 0;
    this.peaks = null;
    this.drawWave();
    this.ve();
    this.status.textContent = url ? READING : NO_FILE;
    const isCurrent = () => choice === this.choice;
    if (url) void atLast(() => this.read(url, isCurrent), isCurrent);
  };

  /** Lets the playhead follow a sound that plays the file; null hides it. */
  readonly theoNghe = (audio: HTMLAudioElement | null): void => {
    cancelAnimationFrame(this.frame);
    const follow = () => {
      const isPlaying = audio !== null && !audio.paused && !audio.ended && this.length > 0;
      this.playhead.hidden = !isPlaying;
      if (!isPlaying) return;
      this.playhead.style.left = `${Math.min(100, (audio.currentTime * 100_000) / this.length)}%`;
      this.frame = requestAnimationFrame(follow);
    };
    follow();
  };

  /** Draws the segment as the fields have it. */
  readonly ve = (): void => {
    const segment = this.segment();
    const { from, to } = segmentShares(segment, this.length);
    const percent = (share: number) => `${share * 100}%`;
    this.part('tay-dau').style.left = percent(from);
    this.part('tay-cuoi').style.left = percent(to);
    this.part('mo-trai').style.width = percent(from);
    this.part('mo-phai').style.width = percent(1 - to);
    Object.assign(this.part('doan').style, { left: percent(from), width: percent(to - from) });
    this.track.classList.toggle('chua-san', this.length === 0);
    this.drawLabels(segment);
  };

  private part(name: string): HTMLElement {
    return this.track.querySelector<HTMLElement>(`.cat-${name}`)!;
  }

  private drawLabels({ start, end }: SoundSegment): void {
    const isKnown = this.length > 0;
    const span = ((end - start) / 1000).toFixed(2);
    const whole = (this.length / 1000).toFixed(1);
    byId('rule-am-nhan-dau').textContent = clockText(start, 2);
    byId('rule-am-nhan-cuoi').textContent = isKnown ? clockText(end, 2) : '—';
    byId('rule-am-nhan-dai').textContent = isKnown ? `Đoạn dài ${span} giây / file ${whole} giây` : '';
  }

  private segment(): SoundSegment {
    const start = (docGiayAm(this.startField.value) ?? 0) * 1000;
    const seconds = docGiayAm(this.endField.value);
    if (seconds === null) return { start, end: this.length };
    return { start, end: Math.min(seconds * 1000, this.length || Number.POSITIVE_INFINITY) };
  }

  private write({ start, end }: SoundSegment): void {
    const isWhole = Math.abs(end - this.length) < WHOLE_FILE_MS;
    this.startField.value = giayRaChu(start);
    this.endField.value = isWhole ? '' : giayRaChu(end);
    this.ve();
  }

  /** Fails as long as the file cannot be reached. */
  private async read(url: string, isCurrent: () => boolean): Promise<void> {
    const wave = peaksOf(url).then(
      peaks => ({ peaks, status: peaks ? '' : TOO_LARGE }),
      () => ({ peaks: null, status: NO_PICTURE }),
    );
    try {
      const length = await soundLengthMs(url);
      if (isCurrent()) this.setLength(length);
    } catch (error) {
      if (!(await isUnreadable(url))) throw error;
      if (isCurrent()) this.status.textContent = UNREADABLE;
      return;
    }
    const { peaks, status } = await wave;
    if (!isCurrent()) return;
    this.peaks = peaks;
    this.status.textContent = status;
    this.drawWave();
  }

  private setLength(length: number): void {
    this.length = length;
    // A shorter file took the old one's place. A file that hides its length says nothing about the segment.
    if (length > 0) {
      if ((docGiayAm(this.startField.value) ?? 0) * 1000 >= length) this.startField.value = '0';
      if ((docGiayAm(this.endField.value) ?? 0) * 1000 > length) this.endField.value = '';
    }
    this.ve();
  }

  private drawWave(): void {
    sizeCanvas(this.canvas, devicePixelRatio);
    if (!this.peaks) return;
    const fill = this.canvas.getContext('2d')!.createLinearGradient(0, 0, 0, this.canvas.height);
    fill.addColorStop(0, '#ff6b81');
    fill.addColorStop(0.5, '#ff2d55');
    fill.addColorStop(1, '#ff6b81');
    veSongAm(this.canvas, this.peaks, { fill, leastHeight: 1.5, share: 0.9 });
  }

  private press(event: PointerEvent): void {
    if (event.button !== 0 || this.length === 0) return;
    event.preventDefault();
    const drag = this.dragFrom(event);
    this.track.classList.add('dang-keo');
    followPointer(event, this.track, {
      move: ({ clientX }) => {
        const segment = drag(pointOnTrack(this.track, clientX, this.length));
        if (segment) this.write(segment);
      },
      end: () => this.track.classList.remove('dang-keo'),
    });
  }

  /** What a drag that begins with this press does to the segment. */
  private dragFrom({ target, clientX }: PointerEvent): (at: number) => SoundSegment | null {
    if (target === this.part('tay-dau')) return at => dragStart(this.segment(), at);
    if (target === this.part('tay-cuoi')) return at => dragEnd(this.segment(), at, this.length);
    const pressed = pointOnTrack(this.track, clientX, this.length);
    const before = this.segment();
    const isInside = before.start < pressed && pressed < before.end;
    return at => (isInside ? shiftSegment(before, at - pressed, this.length) : sweepSegment(pressed, at));
  }
}
