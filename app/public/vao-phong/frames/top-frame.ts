/*
 * Plays a Top rank's clip and lays the viewer's picture, strip of text and badges over it. A play
 * or a sample first takes a turn, which makes the earlier one stale, then loads and dresses the
 * clip in prepare(). During a play, follow() watches the clip's position and switches the overlay
 * on and off; a sample stands at one fixed second instead. Box, video and badges are shared by all
 * turns, so a turn checks that it is still current after waiting.
 */
import { catChu } from '../../../common/clean.ts';
import { topFolder } from '../../../common/room-entry/artwork.ts';
import {
  TOP_DAI,
  TOP_DAI_RC,
  TOP_GRID,
  TOP_HIEN_DEN,
  TOP_HIEN_TU,
  type TopPlaces,
} from '../../../common/room-entry/geometry.ts';
import { Generations, type IsCurrent, wait } from '../../../common/waiting.ts';
import { callApi } from '../../shared/lib/api.ts';
import { byId } from '../../shared/lib/dom.ts';
import type { BadgeRow } from '../plates/badge-row.ts';
import { clipEvent, clipLoads, useClip } from '../stage/loading.ts';
import { type Greeting, versioned } from './choice.ts';
import { anhDaiDien } from './lettering.ts';
import { SMALLEST_SHARE, voiXu } from './wording.ts';

const LOAD_LIMIT_MS = 5000;
const USUAL_SECONDS = 7;
const LATE_END_MS = 600;
const FADE_MS = 320;
const SAMPLE_SECOND = 3.2;

/** A length on the grid, in per cent of the box's width. */
const share = (length: number): number => (length / TOP_GRID.width) * 100;

/**
 * Lengths come in on the grid and go out as a bare number times --u, so --u must hold a length:
 * one per cent of the box's width. Heights and tops use that same measure, not the box's height.
 */
function place({ style }: HTMLElement, left: number, top: number, width: number, height: number): void {
  for (const [side, length] of Object.entries({ left, top, width, height }))
    style.setProperty(side, `calc(${share(length)} * var(--u))`);
}

/** The clip of a Top rank, with the viewer's name and picture laid over it while it stands still. */
export class TopFrame {
  readonly box = byId('vp-top');
  private readonly video = byId<HTMLVideoElement>('vp-top-video');
  private readonly avatar = byId('vp-top-avt');
  private readonly strip = byId('vp-top-ten');
  private readonly topVong = new Generations();
  /**
   * A copy, so that places read later replace entries here and not in the shared table.
   */
  private readonly dragonPlaces: Record<string, TopPlaces> = { ...TOP_DAI_RC };
  private readonly badges: BadgeRow;

  constructor(badges: BadgeRow) {
    this.badges = badges;
    // Not awaited: until the answer comes, the built-in places are used.
    void this.readDragonPlaces();
  }

  get isShown(): boolean {
    return this.box.classList.contains('hien');
  }

  async choiKhungTop(entry: Greeting, isEntryCurrent: IsCurrent): Promise<void> {
    const isCurrent = this.takeTurn(isEntryCurrent);
    const places = await this.prepare(entry, isCurrent);
    if (!places) return;
    const { video } = this;
    video.currentTime = 0;
    video.play().catch(() => {}); // a clip that does not start never shows its strip, and its time runs out
    this.box.classList.add('hien');
    const stopFollowing = this.follow(entry, places, isCurrent);
    // a hidden OBS source gets no animation frames, so the end does not depend on them
    const seconds = Number.isFinite(video.duration) ? video.duration : USUAL_SECONDS;
    // The limit for a 7 second clip is 7600 ms. A duration that is unknown or endless is not
    // finite and counts as 7 seconds.
    await clipEvent(video, ['ended', 'error'], seconds * 1000 + LATE_END_MS);
    // Comes before the check, so the following ends for an overtaken play too.
    stopFollowing();
    if (!isCurrent()) return;
    this.box.classList.remove('hien', 'dung-yen');
    // Leaves time for the fade; tatTop then pauses the clip and clears the badges, unless a newer
    // turn has begun.
    await wait(FADE_MS);
    if (isCurrent()) this.tatTop();
  }

  async mauTop(entry: Greeting, isSampleCurrent: IsCurrent): Promise<void> {
    const places = await this.prepare(entry, this.takeTurn(isSampleCurrent));
    if (!places) return;
    this.video.pause();
    this.video.currentTime = SAMPLE_SECOND;
    // Nobody follows the clip of a sample, so the class that shows the overlay is set by hand.
    this.box.classList.add('hien', 'dung-yen');
    await this.showBadges(entry, places);
  }

  tatTop(): void {
    // Taking a new turn without using it makes the running one stale, so a play that is still
    // loading cannot show the box afterwards.
    this.topVong.next();
    this.box.classList.remove('hien', 'dung-yen');
    this.badges.tatBang(this.box);
    this.video.pause();
  }

  private takeTurn(isCallerCurrent: IsCurrent): IsCurrent {
    const isLatest = this.topVong.next();
    // Both must hold: no later turn in this frame, and the caller's own entry still wanted.
    return () => isLatest() && isCallerCurrent();
  }

  /** Loads the clip and dresses it; nothing when it cannot be shown or is no longer wanted. */
  private async prepare(entry: Greeting, isCurrent: IsCurrent): Promise<TopPlaces | undefined> {
    const table: Record<string, TopPlaces> = entry.kieuTop === 'rong-con' ? this.dragonPlaces : TOP_DAI;
    const places = table[entry.khungTop];
    // A rank without places in its table shows nothing, and the clip is not even loaded.
    if (!places) return undefined;
    const [x, y, radius] = places.v;
    useClip(this.video, versioned(`${topFolder(entry.kieuTop)}/top-${entry.khungTop}.webm`));
    // Picture and clip load side by side, so the wait is that of the slower one and not the sum.
    const [avatar] = await Promise.all([
      anhDaiDien(entry.avatar, entry.nguoi, { width: 2 * radius, height: 2 * radius }),
      clipLoads(this.video, 'loadeddata', LOAD_LIMIT_MS),
    ]);
    // A seek can lower readyState for a moment although the clip is loaded, so seeking counts as
    // having data.
    const hasData = this.video.readyState >= this.video.HAVE_CURRENT_DATA || this.video.seeking;
    if (!hasData || !isCurrent()) return undefined;
    // The places give centre and radius, the style wants a corner and a side: centre 100 with
    // radius 20 becomes left 80, width 40.
    place(this.avatar, x - radius, y - radius, 2 * radius, 2 * radius);
    this.avatar.replaceChildren(avatar);
    this.datDaiTop(places, entry);
    return places;
  }

  private datDaiTop({ x, y, w, h, m }: TopPlaces, { nguoi, loiChao, xu }: Greeting): void {
    place(this.strip, x, y, w, h);
    for (const [index, colour] of m.entries()) this.strip.style.setProperty(`--m${index}`, colour);
    byId('vp-top-dong').textContent = voiXu(loiChao, xu);
    const name = byId('vp-top-nguoi');
    name.textContent = catChu(nguoi ?? '', 60) || 'Ai đó';
    // The last viewer's shrinking must go before measuring, or the new name would be measured at
    // the wrong size.
    name.style.removeProperty('--thu');
    // With 200 of room and 249 needed the share is 199 / 250 = 0.796; with 399 needed it would be
    // 0.4975 and is held at SMALLEST_SHARE. A room of 0 means there is nothing to measure against,
    // and the size stays.
    const { clientWidth: room, scrollWidth: needed } = name;
    // both widths are rounded, and a name one hair too long would end in dots
    if (room > 0 && needed > room)
      name.style.setProperty('--thu', String(Math.max(SMALLEST_SHARE, (room - 1) / (needed + 1))));
  }

  /** Strip, picture and badges go by the clip's own position; gives the way to stop. */
  private follow(entry: Greeting, places: TopPlaces, isCurrent: IsCurrent): () => void {
    // Remembers the last state, so the badges are called in and sent out once at each change and
    // not in every animation frame.
    let wasStill = false;
    const look = () => {
      // Returning here asks for no further frame, so the loop of a stale turn ends by itself.
      if (!isCurrent()) return;
      const { currentTime } = this.video;
      const isStill = currentTime >= TOP_HIEN_TU && currentTime <= TOP_HIEN_DEN;
      this.box.classList.toggle('dung-yen', isStill);
      if (isStill && !wasStill) void this.showBadges(entry, places);
      if (wasStill && !isStill) this.badges.raBang();
      wasStill = isStill;
      frame = requestAnimationFrame(look);
    };
    // look() uses this variable before its line in the text, but first runs in a later animation
    // frame, when it is set.
    let frame = requestAnimationFrame(look);
    return () => cancelAnimationFrame(frame);
  }

  private showBadges(entry: Greeting, { y, h }: TopPlaces): Promise<void> {
    // The badges start one grid unit below the strip's lower edge.
    return this.badges.datHuyHieu(entry, this.box, share(y + h + 1));
  }

  private async readDragonPlaces(): Promise<void> {
    const url = versioned(`${topFolder('rong-con')}/vi-tri.json`);
    const { data } = await callApi<Record<string, TopPlaces | null>>(url);
    // A rank that comes as null or without a picture place is passed over and keeps its built-in
    // places, if it has any.
    for (const [rank, places] of Object.entries(data)) if (places?.v) this.dragonPlaces[rank] = places;
  }
}
