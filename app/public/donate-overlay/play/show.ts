// Turns the server's packages and a setup page's drafts into card, ticker and voice.
import { isFields } from '../../../common/fields.ts';
import type { DonateFrameMessages, DonatePlayback, DonationItem } from '../../../types/donations.ts';
import { linkToParent } from '../../shared/lib/frame-link.ts';
import { guarded } from '../../shared/lib/guarded.ts';
import { reloadPage } from '../../shared/lib/page-shown.ts';
import { Card } from '../card/card.ts';
import { REVEAL_AT } from '../card/games.ts';
import { Ticker } from '../ticker/ticker.ts';
import { PageSpeakers } from '../voice/speakers.ts';
import { Voice } from '../voice/voice.ts';
import { Look } from './look.ts';
import { frameMs, type Playback } from './playback.ts';
import { SampleLoop } from './sample.ts';

export interface Modes {
  preview: boolean;
  muted: boolean;
  /** A sample card stands in while nothing plays. */
  mau: boolean;
}

const SAMPLE_LOOK_MS = 1000;
const VOICE_LOOK_MS = 1000;
/** How long past its frame a card waits for a server that has gone. */
const LONGEST_OUTAGE_MS = 10_000;

export class Show {
  /** The server's start that this page came from. */
  banDau: string | undefined;
  private readonly look = new Look();
  private readonly sample = new SampleLoop();
  private readonly ticker = new Ticker(this.look);
  private readonly card: Card;
  private readonly voice: Voice;
  private readonly playback: Playback;
  private readonly modes: Modes;
  /** The server's item, or the sample. */
  private active: DonationItem | null = null;
  private isLooping = false;
  private outageTimer: ReturnType<typeof setTimeout> | undefined;

  constructor(playback: Playback, modes: Modes) {
    this.playback = playback;
    this.modes = modes;
    this.card = new Card(this.look, modes);
    this.voice = new Voice(new PageSpeakers(this.look), playback, this.look);
  }

  start(): void {
    this.hearDrafts();
    // Off air no frame comes, but viewers still hear the voice, and the next donation waits for its end.
    setInterval(() => this.isLooping && this.active?.tts && this.readOn(this.active), VOICE_LOOK_MS);
    // The first package draws the sample by the server's clock; without one it shows a moment later.
    if (this.modes.mau) setInterval(() => this.render(), SAMPLE_LOOK_MS);
  }

  receive(state: Partial<DonatePlayback>): void {
    if (!isFields(state as unknown)) return;
    clearTimeout(this.outageTimer);
    this.banDau ??= state.ban;
    const isNewServer = state.ban !== undefined && state.ban !== this.banDau;
    if (isNewServer && !state.active && !state.thu && !this.modes.preview) return void reloadPage();
    this.look.take(state);
    this.playback.take(state);
    this.render();
  }

  connectionLost(): void {
    const { playback } = this;
    playback.connectionLost();
    this.voice.dungDoc();
    clearTimeout(this.outageTimer);
    if (!playback.item) return;
    const restMs = (1 - playback.progress(playback.item)) * frameMs(playback.item);
    this.outageTimer = setTimeout(() => this.giveUp(), restMs + LONGEST_OUTAGE_MS);
  }

  /** No package will take the card off the stream. A server that returns with the item shows it again. */
  private giveUp(): void {
    this.playback.item = null;
    this.render();
  }

  private hearDrafts(): void {
    const parent = linkToParent<DonateFrameMessages, never>({ tag: 'type' });
    const draft = (drafts: Look['drafts']) => {
      Object.assign(this.look.drafts, drafts);
      this.render();
    };
    parent.on('vzl-card-draft', ({ card }) => draft({ card }));
    parent.on('vzl-ticker-draft', ({ ticker }) => draft({ ticker }));
    parent.on('vzl-bo-draft', ({ bo }) => draft({ bo }));
    parent.on('vzl-congduc-draft', ({ congDuc }) => draft({ congDuc }));
    parent.on('vzl-mau-loai', ({ loai }) => {
      this.sample.choose(loai);
      this.active = null;
      this.render();
    });
  }

  /** Whatever fails to draw, a paid donation is still spoken and reported. */
  private render(): void {
    const { playback, modes } = this;
    const item = playback.item ?? (modes.mau ? this.sample.itemAt(playback.serverNow()) : null);
    const isNew = item?.id !== this.active?.id;
    this.active = item;
    if (isNew) this.voice.dungDoc();
    this.voice.tamDungDoc(item?.paused === true);
    guarded('ticker', () => this.ticker.renderTicker());
    guarded('card', () => this.card.show(item, isNew, this.queueLabel()));
    if (!item) return;
    if (playback.maySpeak && !modes.preview && !modes.muted) void this.voice.speak();
    if (!this.isLooping) this.frame();
  }

  private queueLabel(): string {
    const { item, lastState } = this.playback;
    if (!item) return 'Khung mẫu · kéo để đặt chỗ';
    if (lastState.thu) return 'Lượt thử · không phải tiền thật';
    return lastState.paused ? 'Đang tạm dừng phát' : 'Khoảnh khắc dành riêng cho bạn';
  }

  /** Runs only while an item plays; the package that ends a pause starts it again. */
  private readonly frame = (): void => {
    const { active: item, playback, voice } = this;
    this.isLooping = item !== null && !item.paused;
    if (!item) return;
    if (this.isLooping) requestAnimationFrame(this.frame);
    const progress = playback.progress(item);
    const played = playback.played(item);
    const isRevealDue = item.type === 'quiz' ? played >= voice.hold.lucLo(item) : progress >= REVEAL_AT;
    guarded('scene', () => this.card.advance(progress, isRevealDue));
    this.readOn(item);
  };

  private readOn(item: DonationItem): void {
    const { playback, voice } = this;
    guarded('voice', () => voice.sayIfDue());
    if (!voice.hold.choGiong(item, playback.played(item))) playback.reportIfOver();
  }
}
