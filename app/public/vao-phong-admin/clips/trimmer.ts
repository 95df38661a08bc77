/*
 * Shows a rule's clip with a strip of stills under it, on which the user moves or stretches the
 * part to play. Pointer moves turn pixels into seconds and go through `select`, which fits the cut
 * into the clip, redraws and seeks the video; saving follows when the pointer is let go. None of
 * this works until the video has told its duration. Playing starts at the cut's start and stops at
 * its end. The owner must call `dispose` when done.
 */
import type { RoomEntryLayout, RoomEntryRule, RoomEntryRuleDraft } from '../../../types/room-entry.ts';
import { el } from '../../shared/lib/dom.ts';
import { letDrag } from '../../shared/lib/follow-pointer.ts';
import { fileAddress } from '../../shared/lib/media/library-files.ts';
import { releaseMedia } from '../../shared/lib/media/release-media.ts';
import { anhVideo, button } from '../panel/parts.ts';
import { type Cut, fitted, minutesText, shifted, stretched } from './cut.ts';
import { slicePicker } from './slice.ts';

/**
 * The middle of each tenth of the clip, so ten stills side by side stand for its whole length.
 */
const STRIP_PERCENTS = [5, 15, 25, 35, 45, 55, 65, 75, 85, 95];

/** Chooses which seconds of a rule's clip play, and which part of its picture shows. */
export class Trimmer {
  readonly element: HTMLElement;
  private readonly video = el('video', { muted: true, playsInline: true, preload: 'auto' });
  private readonly handle = el('i', { className: 'vp-cat-tay', title: 'Kéo để đổi độ dài' });
  private readonly selection = el('div', { className: 'vp-cat-doan', hidden: true }, this.handle);
  private readonly playhead = el('i', { className: 'vp-cat-kim' });
  private readonly track = el('div', { className: 'vp-cat-dai' });
  private readonly text = el('p', { className: 'vp-cat-chu' }, 'Đang đọc độ dài video…');
  private readonly save: (changes: RoomEntryRuleDraft) => unknown;
  /**
   * In seconds. Once the duration is known, `select` is the one place that changes it, which keeps
   * it inside the clip.
   */
  private cut: Cut;
  /** 0 while it is not known; a recorded file may never tell it. */
  private duration = 0;

  constructor(
    filename: string,
    rule: RoomEntryRule,
    layout: RoomEntryLayout,
    save: (changes: RoomEntryRuleDraft) => unknown,
  ) {
    // This reads `this.element`, which is set at the end of the constructor; it may be handed out
    // earlier because it runs only on a user's action.
    this.save = changes => {
      // As a field tells it: what shows here is not stored yet, and a failed save takes it back.
      this.element.dispatchEvent(new Event('change', { bubbles: true }));
      return save(changes);
    };
    this.cut = { start: rule.videoTu, length: rule.videoDai };
    const play = button('vp-cat-phat', () => this.togglePlay(), '▶');
    play.title = 'Xem đoạn đã chọn';
    const screen = el('div', { className: 'vp-cat-xem' }, this.video, play);
    const side = el('div', { className: 'vp-cat-ben' }, this.track, this.text);
    // In the `gon` layout there is no slice to choose, so neither the window nor its presets are
    // made.
    if (layout.cheDoVideo !== 'gon') {
      const { pane, block } = slicePicker(this.video, layout.vungVideo, rule.videoY, videoY =>
        this.save({ videoY }),
      );
      play.before(pane);
      side.append(block);
    }
    this.track.append(
      ...STRIP_PERCENTS.map(percent => anhVideo(filename, '', percent)),
      this.selection,
      this.playhead,
    );
    this.element = el('div', { className: 'vp-cat' }, screen, side);
    // The handlers are in place before the address is set, so the first `durationchange` finds
    // them.
    this.followClip();
    this.followPointers();
    this.video.src = fileAddress(filename);
  }

  setVolume(percent: number): void {
    // The element takes a volume from 0 to 1 and throws outside it, so the percentage must lie
    // between 0 and 100.
    this.video.volume = percent / 100;
    // Left alone while paused, because `play` sets the sound anew from the volume.
    if (!this.video.paused) this.video.muted = percent === 0;
  }

  /** A clip that is only taken off the page keeps one of the browser's six connections. */
  dispose(): void {
    releaseMedia(this.video);
  }

  private followClip(): void {
    const { video } = this;
    video.ondurationchange = () => {
      // The duration may be NaN or Infinity. Both become 0, which makes `select`, the drags and
      // the track refuse to work instead of computing with them.
      this.duration = Number.isFinite(video.duration) ? video.duration : 0;
      this.select(this.cut);
    };
    video.onplay = () => this.element.classList.add('dang-phat');
    video.onpause = () => this.element.classList.remove('dang-phat');
    video.ontimeupdate = () => {
      // Seeking a paused video fires this event too, and must not move the playhead.
      if (!this.duration || video.paused) return;
      this.playhead.style.left = this.percentOf(video.currentTime);
      // The event comes only a few times a second, so playing may run slightly past the end before
      // it is paused and set back to the start.
      if (video.currentTime < this.cut.start + this.cut.length) return;
      video.pause();
      this.seek();
    };
  }

  private followPointers(): void {
    this.dragBy(this.selection, shifted);
    this.dragBy(this.handle, stretched);
    this.track.onpointerdown = ({ clientX }) => {
      if (!this.duration) return;
      const { left, width } = this.track.getBoundingClientRect();
      // A press centres the cut on the pointer: halfway along a 60 second clip with a length of 10
      // it starts at 25. Near the edges the start may fall outside, which `select` corrects.
      this.select({ ...this.cut, start: ((clientX - left) / width) * this.duration - this.cut.length / 2 });
      this.saveCut();
    };
  }

  private dragBy(handle: HTMLElement, change: (cut: Cut, seconds: number, duration: number) => Cut): void {
    letDrag(handle, press => {
      // The cut as it was at the press is the base for each move. On a 500 px track of a 60 second
      // clip, 100 px is 12 seconds from there, however many moves it took.
      const { cut, duration } = this;
      const width = this.track.clientWidth;
      if (!duration) return null;
      this.video.pause();
      return {
        move: ({ clientX }) =>
          this.select(change(cut, ((clientX - press.clientX) / width) * duration, duration)),
        // Only the end of a drag is stored; the moves before it just redraw.
        end: () => this.saveCut(),
      };
    });
  }

  private select(cut: Cut): void {
    if (!this.duration) return;
    // A stored cut can be too long for its clip: start 5 and length 10 in a clip of 8.6 seconds
    // become start 0.6 and length 8.
    this.cut = fitted(cut, this.duration);
    const { start, length } = this.cut;
    this.selection.hidden = false;
    Object.assign(this.selection.style, { left: this.percentOf(start), width: this.percentOf(length) });
    this.text.replaceChildren(
      el('b', {}, `${minutesText(start)} → ${minutesText(start + length)}`),
      ` · ${length} giây `,
      el('span', { className: 'text-ink-faint' }, `/ cả clip ${minutesText(this.duration)}`),
    );
    this.seek();
  }

  private percentOf(seconds: number): string {
    return `${(seconds / this.duration) * 100}%`;
  }

  private seek(): void {
    this.video.currentTime = this.cut.start + 0.05;
  }

  private saveCut(): void {
    // Whole seconds are stored although a drag moves the start by tenths, so 12.4 on screen is
    // saved as 12.
    this.save({ videoTu: Math.round(this.cut.start), videoDai: Math.round(this.cut.length) });
  }

  private togglePlay(): void {
    const { video } = this;
    if (video.paused)
      void this.play().catch(() => {}); // refused even without sound: the still stays
    else video.pause();
  }

  private async play(): Promise<void> {
    const { video } = this;
    this.seek();
    // Sound is tried first unless the volume is 0.
    video.muted = video.volume === 0;
    await video.play().catch((error: Error) => {
      // Browsers may refuse to play with sound, and then a second try goes without it. Other
      // errors, such as a pause before playing has begun, go on to `togglePlay`, which drops them.
      if (error.name !== 'NotAllowedError') throw error;
      video.muted = true;
      return video.play();
    });
  }
}
