/*
 * Plays a rule's clip in the bottom band, or holds the same video element on one frame as a still.
 * A clip waits for its metadata, is positioned and started, runs for its configured time and is
 * then faded out and released. After each wait the caller's isCurrent is asked again, because
 * turns share this one element and an outdated one must not touch what its successor has set up.
 */
import { clamp } from '../../../common/numbers.ts';
import { PLAIN_EFFECT } from '../../../common/room-entry/rules.ts';
import { type IsCurrent, wait, within } from '../../../common/waiting.ts';
import type { RoomEntryClip, RoomEntryConfig, RoomEntryRule } from '../../../types/room-entry.ts';
import { byId } from '../../shared/lib/dom.ts';
import { releaseMedia } from '../../shared/lib/media/release-media.ts';
import { clipEvent, clipLoads, useClip } from './loading.ts';

const METADATA_LIMIT_MS = 5000;
const START_LIMIT_MS = 4000;
const STILL_LIMIT_MS = 4000;
const FADE_MS = 500;
const WIDE_RATIO = 1.8;

export type ClipStill = Pick<RoomEntryClip, 'url' | 'tu' | 'y'>;

/** The band along the bottom in which a rule's clip plays. */
export class ClipBand {
  private readonly band = byId('vp-video-vung');
  private readonly video = byId<HTMLVideoElement>('vp-video');
  private rules: readonly RoomEntryRule[] = [];
  private playing: RoomEntryClip | null = null;
  private biChanTieng = false;
  private isSilent = false;

  configure({ cheDoVideo, quyTac }: RoomEntryConfig): void {
    this.band.classList.toggle('gon', cheDoVideo === 'gon');
    this.rules = quyTac;
    this.apAmLuong();
  }

  silence(isSilent: boolean): void {
    this.isSilent = isSilent;
    this.apAmLuong();
  }

  async choiVideo(clip: RoomEntryClip | null, isCurrent: IsCurrent): Promise<void> {
    if (!clip) return;
    this.video.src = clip.url;
    await clipLoads(this.video, 'loadedmetadata', METADATA_LIMIT_MS);
    if (!isCurrent()) return;
    // A length that is missing, zero or not a number falls back to the plain effect's, and
    // anything below one second is raised: 0.4 plays for 1 s.
    const seconds = Math.max(1, Number(clip.dai) || PLAIN_EFFECT.videoDai);
    if (!this.video.error) await this.start(clip, seconds, isCurrent);
    if (!isCurrent()) return;
    if (this.video.error) return this.clear();
    this.band.classList.add('hien');
    // The fade belongs to the clip's time: with 6 seconds this wait lasts 5500 ms and the last 500
    // ms pass after hide. An error event ends it sooner.
    await clipEvent(this.video, ['error'], seconds * 1000 - FADE_MS);
    if (!isCurrent()) return;
    this.hide();
    await wait(FADE_MS);
    if (isCurrent()) this.clear();
  }

  async showStill(clip: ClipStill | null, isCurrent: IsCurrent): Promise<void> {
    if (!clip) return this.hide();
    useClip(this.video, clip.url);
    await clipLoads(this.video, 'loadedmetadata', STILL_LIMIT_MS);
    if (!isCurrent()) return;
    this.frame(clip);
    this.video.pause();
    this.video.currentTime = clip.tu || 0;
    this.band.classList.add('hien');
  }

  hide(): void {
    this.band.classList.remove('hien');
  }

  clear(): void {
    this.hide();
    releaseMedia(this.video);
    this.playing = null;
    // The next clip gets a fresh try with sound, even if this one had to be muted.
    this.biChanTieng = false;
  }

  private async start(clip: RoomEntryClip, seconds: number, isCurrent: IsCurrent): Promise<void> {
    const { video } = this;
    this.frame(clip);
    this.playing = clip;
    this.apAmLuong();
    // The start is held back so that the whole length still fits: in a 10 s video, tu 7 with 5
    // seconds to play starts at 5.
    video.currentTime = Number.isFinite(video.duration)
      ? clamp(clip.tu || 0, 0, video.duration - seconds)
      : 0;
    if ((await within(START_LIMIT_MS, this.play())) || !isCurrent()) return;
    // mostly the browser refusing sound before the first click
    this.biChanTieng = true;
    this.apAmLuong();
    void this.play();
  }

  /**
   * A refusal becomes false instead of a rejection, so start can leave its second, muted try
   * unawaited.
   */
  private play(): Promise<boolean> {
    return this.video.play().then(
      () => true,
      () => false,
    );
  }

  private frame({ y }: ClipStill): void {
    const { videoWidth, videoHeight } = this.video;
    this.band.style.setProperty('--y', `${y ?? PLAIN_EFFECT.videoY}%`);
    // Before metadata both sizes are 0 and 0 >= 0 would count as wide, hence the height test. 1920
    // by 1080 is about 1.78 and stays below the ratio; 2000 by 1000 passes it.
    this.video.classList.toggle(
      'vp-video-top-ngang',
      videoHeight > 0 && videoWidth >= WIDE_RATIO * videoHeight,
    );
  }

  /** The rule's volume counts as it is now, so that its slider works on the clip that plays. */
  private apAmLuong(): void {
    const rule = this.rules.find(({ id }) => id === this.playing?.luatId);
    const volume = clamp(rule?.videoAmLuong ?? this.playing?.am ?? PLAIN_EFFECT.videoAmLuong, 0, 100) / 100;
    this.video.volume = volume;
    this.video.muted = volume === 0 || this.biChanTieng || this.isSilent;
  }
}
