/*
 * Owns the players of the page and hands each entry to the right ones. One effect, which is a
 * level-up banner, a top frame or a name frame, starts together with the clip in the band, and the
 * caller receives both promises to wait on. Settings are spread over CSS custom properties, the
 * band and the banner. Ending an entry clears the players, whereas putting away a still sample
 * merely hides the frames and the band.
 */
import { runSteps } from '../../../common/guarded.ts';
import { quaApp } from '../../../common/room-entry/artwork.ts';
import type { IsCurrent } from '../../../common/waiting.ts';
import type { LevelUpPayload, RoomEntryConfig, RoomEntryTurn } from '../../../types/room-entry.ts';
import { LevelUpBanner } from '../banner/banner.ts';
import { NameFrame } from '../frames/name-frame.ts';
import { TopFrame } from '../frames/top-frame.ts';
import { BadgeRow } from '../plates/badge-row.ts';
import { ClipBand } from './clip-band.ts';

/** The players of the page, and the configuration that places them. */
export class Stage {
  /**
   * Must stay above the two frames: field initializers run in order, and both frames are handed
   * this same row.
   */
  private readonly badges = new BadgeRow();
  readonly nameFrame = new NameFrame(this.badges);
  readonly topFrame = new TopFrame(this.badges);
  readonly band = new ClipBand();
  readonly banner = new LevelUpBanner();
  /** Until the first state arrives the style sheet's own places hold. */
  config: RoomEntryConfig | null = null;
  luotDangDien: RoomEntryTurn | null = null;
  /**
   * The banner takes this in when it starts, so a change counts from the next level-up; the band
   * is told at once.
   */
  private isSilent = false;

  configure(config: RoomEntryConfig): void {
    this.config = config;
    const places = {
      '--vung': `${config.vungVideo}%`,
      '--mo': `${config.vienMo}%`,
      '--x': `${config.khungX}%`,
      '--cach': `${config.khungCach}%`,
      '--co': String(config.khungCo),
    };
    // Set on the root element so that the whole page inherits them: khungX 40 becomes --x: 40%,
    // while khungCo goes in as a bare number.
    for (const [name, value] of Object.entries(places))
      document.documentElement.style.setProperty(name, value);
    this.band.configure(config);
    this.banner.datViTri(config.thangCap);
  }

  /** A preview keeps quiet while OBS plays the same sounds. */
  silence(isSilent: boolean): void {
    this.isSilent = isSilent;
    this.band.silence(isSilent);
  }

  play(turn: RoomEntryTurn, isCurrent: IsCurrent): Promise<void>[] {
    this.luotDangDien = turn;
    return [this.playEffect(turn, isCurrent), this.band.choiVideo(turn.video, isCurrent)];
  }

  hideFrames(): void {
    this.topFrame.tatTop();
    this.nameFrame.hide();
  }

  /** Takes away whatever a still sample has put up. */
  boMau(): void {
    this.hideFrames();
    this.band.hide();
    this.banner.boMau();
  }

  donLuot(): void {
    runSteps([
      ['banner', () => this.banner.dung()],
      ['top frame', () => this.topFrame.tatTop()],
      ['name frame', () => this.nameFrame.clear()],
      ['clip', () => this.band.clear()],
    ]);
  }

  private playEffect(turn: RoomEntryTurn, isCurrent: IsCurrent): Promise<void> {
    this.hideFrames();
    // Tested before khungTop, so a level-up gets the banner whatever frame it may carry.
    if (turn.loai === 'len-cap') return this.choiLenCap(turn);
    return turn.khungTop
      ? this.topFrame.choiKhungTop(turn, isCurrent)
      : this.nameFrame.choiKhung(turn, isCurrent);
  }

  private choiLenCap(turn: LevelUpPayload): Promise<void> {
    // Pictures that are absent stay absent instead of going through quaApp. Sound is on unless
    // amThanh is exactly false, so a turn without that field is heard, provided the page is not
    // silenced.
    return this.banner.dien({
      ...turn,
      avatar: turn.avatar && quaApp(turn.avatar),
      chuPhong: turn.chuPhong && quaApp(turn.chuPhong),
      avatarChuPhong: turn.avatarChuPhong && quaApp(turn.avatarChuPhong),
      amThanh: turn.amThanh !== false && !this.isSilent,
    });
  }
}
