/*
 * Plays an SVGA movie with the viewer's picture, name and second line drawn into its slots, once,
 * in a loop or as a still. Each of the three goes through show(), which loads the movie, draws the
 * picture, places the badges and only then hands the movie to the player. The box, the player and
 * the badge row are shared by successive entries, so isCurrent is asked again after the waits, and
 * an overtaken entry leaves them alone.
 */
import { FRAME_REST, FRAME_SIZE, type FrameSlot } from '../../../common/room-entry/geometry.ts';
import { type IsCurrent, wait, within } from '../../../common/waiting.ts';
import { byId } from '../../shared/lib/dom.ts';
import { hasSvgaPlayer, loadMovie, MOVIE_LIMIT_MS, SvgaPlayer } from '../../shared/lib/media/svga.ts';
import type { SvgaMovie } from '../../shared/lib/media/svga-movie.ts';
import type { BadgeRow } from '../plates/badge-row.ts';
import { chonKhung, type Greeting, versioned } from './choice.ts';
import { anhChu, anhDaiDien } from './lettering.ts';
import { coChuNguon, coO, frameAt, stillFrame, viTriTimDoi, widthOf } from './slots.ts';
import { chuDuoiTen } from './wording.ts';

const LATE_END_MS = 800;
const PLATES_LEAVE_MS = 280;
const FADE_MS = 600;
/** The movie's own pictures decode after the first paint. */
const REPAINTS_MS = [120, 330];

/** The animated frame that holds a viewer's picture, name and greeting. */
export class NameFrame {
  readonly box = byId('vp-khung');
  /**
   * Without a player, show() gives nothing and the other calls fall through their question marks.
   */
  private readonly player = hasSvgaPlayer() ? new SvgaPlayer(byId<HTMLDivElement>('vp-svga')) : null;
  private readonly badges: BadgeRow;

  constructor(badges: BadgeRow) {
    this.badges = badges;
  }

  get isShown(): boolean {
    return this.box.classList.contains('hien');
  }

  async choiKhung(entry: Greeting, isCurrent: IsCurrent): Promise<void> {
    const movie = await this.show(entry, isCurrent);
    if (!movie || !this.player) return;
    // A movie without its own figures counts as 300 frames at 60 a second: 5000 ms, and 5800 with
    // the allowance for a late end.
    const lengthMs = ((movie.frames || 300) / (movie.FPS || 60)) * 1000;
    await within(lengthMs + LATE_END_MS, this.player.playOnce());
    if (!isCurrent()) return;
    if (this.badges.raBang()) await wait(PLATES_LEAVE_MS);
    // Asked again after each wait: a newer entry may have taken the box meanwhile, and removing
    // the class would hide its frame.
    if (!isCurrent()) return;
    this.box.classList.remove('hien');
    // The player is stopped only after the fade, so the picture does not vanish while the box is
    // still going out.
    await wait(FADE_MS);
    if (isCurrent()) this.clear();
  }

  /** Repeats the part in which the frame is at rest. */
  async loop(entry: Greeting, isCurrent: IsCurrent): Promise<void> {
    const movie = await this.show(entry, isCurrent);
    const { from, to } = FRAME_REST;
    // The player wants a length and not an end, hence the difference of the two shares.
    if (movie) this.player?.loop({ location: frameAt(movie, from), length: frameAt(movie, to - from) });
  }

  async showStill(entry: Greeting, isCurrent: IsCurrent): Promise<void> {
    const movie = await this.show(entry, isCurrent);
    // Not awaited, so showStill ends without waiting for the repaints.
    if (movie) void this.stand(stillFrame(movie), isCurrent);
    else if (isCurrent()) this.hide();
  }

  pause(): void {
    this.player?.pause();
  }

  hide(): void {
    this.box.classList.remove('hien');
    this.badges.tatBang(this.box);
  }

  clear(): void {
    this.hide();
    this.player?.stop();
  }

  private async stand(frame: number, isCurrent: IsCurrent): Promise<void> {
    this.player?.stand(frame);
    // The delays add up: the repaints come 120 ms and 450 ms after the first paint.
    for (const delayMs of REPAINTS_MS) {
      await wait(delayMs);
      if (isCurrent()) this.player?.stand(frame);
    }
  }

  /** Gives the movie, ready to play; nothing when it cannot be had or the entry is no longer current. */
  private async show(entry: Greeting, isCurrent: IsCurrent): Promise<SvgaMovie | undefined> {
    const { url } = chonKhung(entry);
    if (!url || !this.player) return undefined;
    // A failed load is logged and becomes undefined, so callers see the same "nothing" as for an
    // entry without a frame.
    const movie = await within(MOVIE_LIMIT_MS, loadMovie(versioned(url))).catch(
      error => void console.warn(`[${url}]`, error),
    );
    if (!movie || !isCurrent()) return undefined;
    const avatar = await anhDaiDien(entry.avatar, entry.nguoi, coO(movie, 'avatar_dynamic'));
    if (!isCurrent()) return undefined;
    await this.badges.datHuyHieu(entry, this.box, viTriTimDoi(movie));
    if (!isCurrent()) return undefined;
    // The box takes the movie's own proportions, with the usual size standing in for a missing or
    // zero side.
    this.box.style.aspectRatio = `${widthOf(movie)} / ${movie.videoSize.height || FRAME_SIZE.height}`;
    this.player.setMovie(movie);
    this.player.setPicture('avatar_dynamic', avatar);
    this.write(movie, 'name_dynamic', entry.nguoi, 800, '#ffffff');
    this.write(movie, 'message_dynamic', chuDuoiTen(entry), 600, '#ffe9a8');
    // Shown last, when picture and texts are already in their slots, so the previous viewer's do
    // not appear first.
    this.box.classList.add('hien');
    return movie;
  }

  private write(movie: SvgaMovie, key: FrameSlot, text: string, weight: number, colour: string): void {
    this.player?.setPicture(
      key,
      anhChu(text, coO(movie, key), { weight, colour, size: coChuNguon(movie, key) }),
    );
  }
}
