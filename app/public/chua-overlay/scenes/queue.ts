// The order of the big effects: one card at a time, karma strikes first.
import type { Clock } from '../../../common/clock.ts';
import { guarded } from '../../../common/guarded.ts';
import type { TempleEffect } from '../../../types/temple.ts';

export type BigEffect = Exclude<TempleEffect, { loai: 'den' | 'combo-mo' }>;
export type Strike = TempleEffect<'tao-nghiep'>;

export interface Card {
  close(): void;
  remove(): void;
  /** A karma card is told its strike with a later one added. */
  merge?(strike: Strike): void;
}

export interface QueueStage {
  isPaused(): boolean;
  voices: { dangDoc: boolean; docQua(ritual: TempleEffect<'nghi-le'>): void };
  show(effect: BigEffect): Card;
  sound(effect: BigEffect): void;
}

/**
 * The limit checked before an ordinary effect is added. Strikes use the higher limit below, so a
 * strike can join a queue of seven without pushing anything out.
 */
const MOST_WAITING = 7;
const MOST_WITH_STRIKES = 8;
const HIEU_MS = 6500;
const CLOSING_MS = 650;
const AFTER_MERGE_MS = 2800;
const MERGE_BOOM_GAP_MS = 300;
const PAUSE_CHECK_MS = 400;
const VOICE_CHECK_MS = 300;
const CHO_DOC_MS = 30_000;

const isStrike = (effect: BigEffect): effect is Strike => effect.loai === 'tao-nghiep';

/**
 * A heavy strike is one of tier 2 or more, or one that brings a part down. It stays longer and is
 * never added to an older card.
 */
const isHeavy = ({ bac, sap }: Strike): boolean => bac >= 2 || Boolean(sap);

function durationMs(effect: BigEffect): number {
  if (effect.loai === 'nghi-le') return effect.bac >= 3 ? HIEU_MS : 4200;
  if (effect.loai === 'tao-nghiep') return isHeavy(effect) ? 5600 : 3400;
  if (effect.loai === 'xong-hua') return 4200;
  return effect.loai === 'cong-trinh' && effect.loiHua ? 8000 : HIEU_MS;
}

/**
 * Changes the older strike in place, because the queue and the card on air hold that same object.
 * Coins add up, so 50 and 30 become 80, while the remaining coins and the stage come from the
 * later strike. A missing `sau` keeps the older view.
 */
function congNghiep(older: Strike, { xu, conLai, chiSo, sau, amThanh, session }: Strike): void {
  Object.assign(older, {
    xu: older.xu + xu,
    conLai,
    chiSo,
    sau: sau ?? older.sau,
    amThanh: older.amThanh || amThanh,
    session,
  });
}

/**
 * Shows one card at a time and keeps the rest in `hang`. `chayTiep` either plays the front entry
 * or arms another look while the page is paused or a voice speaks; `play` arms the card's end, and
 * `henXong` closes it and returns to `chayTiep`. `dangChay` stays true during those waits too, so
 * a new effect does not start a second round.
 */
export class EffectQueue {
  private readonly clock: Clock;
  private readonly stage: QueueStage;
  private hang: BigEffect[] = [];
  private dangChay = false;
  private dangDien: { effect: BigEffect; card?: Card; isClosing?: true; heldUntil?: number } | undefined;
  /** The queue has one timer at a time: a card's end, or a look whether the wait is over. */
  private cancelTimer: (() => void) | undefined;
  private choDocTu = 0;
  private phaNhoLuc = Number.NEGATIVE_INFINITY;

  constructor(clock: Clock, stage: QueueStage) {
    this.clock = clock;
    this.stage = stage;
  }

  nhanHieuUng(effect: BigEffect): void {
    // At seven waiting, the front entry gives way to the new one.
    if (this.hang.length >= MOST_WAITING) this.hang.shift();
    this.hang.push(effect);
    if (!this.dangChay) this.chayTiep();
  }

  nhanNghiep(strike: Strike): void {
    if (this.gopNghiep(strike)) return;
    // Strikes keep their own order ahead of everything else: with strike A and ritual B waiting, a
    // new strike goes in at index 1. Trimming to eight then takes from the end, where the other
    // effects stand.
    const firstOther = this.hang.findIndex(effect => !isStrike(effect));
    const place = firstOther < 0 ? this.hang.length : firstOther;
    this.hang.splice(place, 0, strike);
    this.hang.splice(MOST_WITH_STRIKES);
    if (this.dangDien && !isStrike(this.dangDien.effect)) {
      // The cut card goes back right behind the new strike and will play from its beginning.
      this.cutTo(place + 1);
      // Waiting for the cut ritual's voice would leave the picture empty.
      this.play();
    } else if (!this.dangChay) this.chayTiep();
  }

  /** Also the card on air. */
  drop(isDropped: (effect: BigEffect) => boolean): void {
    this.hang = this.hang.filter(effect => !isDropped(effect));
    if (!this.dangDien || !isDropped(this.dangDien.effect)) return;
    // With an empty queue `chayTiep` arms nothing, so the old end timer would still fire and find
    // no card on air.
    this.cancelTimer?.();
    this.clearStage();
    this.chayTiep();
  }

  /** At the start of a pause: the card on air goes, and plays again afterwards. */
  yieldStage(): void {
    if (!this.dangDien) return;
    // Once back at the front, the card keeps the queue from being empty, so `chayTiep` surely
    // replaces its old end timer.
    this.cutTo(0);
    this.chayTiep();
  }

  private arm(delayMs: number, run: () => void): void {
    this.cancelTimer?.();
    this.cancelTimer = this.clock.after(delayMs, run);
  }

  private cutTo(place: number): void {
    this.hang.splice(place, 0, this.dangDien!.effect);
    this.clearStage();
  }

  private clearStage(): void {
    this.dangDien?.card?.remove();
    this.dangDien = undefined;
  }

  private chayTiep(): void {
    this.dangChay = this.hang.length > 0;
    if (!this.dangChay) this.choDocTu = 0;
    else if (this.stage.isPaused()) this.arm(PAUSE_CHECK_MS, () => this.chayTiep());
    else if (this.waitsForVoice()) this.arm(VOICE_CHECK_MS, () => this.chayTiep());
    else this.play();
  }

  private waitsForVoice(): boolean {
    if (!this.stage.voices.dangDoc) return false;
    // Zero means that no wait has begun, and the first look sets the start. A wait begun at 10,000
    // ms holds the queue until 40,000 ms at most; after that the next card plays even over a
    // voice.
    this.choDocTu ||= this.clock.steady();
    return this.clock.steady() - this.choDocTu < CHO_DOC_MS;
  }

  private play(): void {
    const effect = this.hang.shift()!;
    const showing: typeof this.dangDien = { effect };
    this.dangDien = showing;
    this.choDocTu = 0;
    // Armed before the scene is drawn: if drawing throws, the card still has an end and the queue
    // moves on. `card` is then missing, which is why it is reached with `?.` elsewhere.
    this.arm(durationMs(effect), () => this.henXong());
    guarded('temple scene', () => {
      showing.card = this.stage.show(effect);
      this.stage.sound(effect);
      if (effect.loai === 'nghi-le') this.stage.voices.docQua(effect);
    });
  }

  private henXong(): void {
    const showing = this.dangDien!;
    // A ritual stays while a voice speaks, looked at every 300 ms. The limit of 30 seconds is set
    // once, at the first look, so repeated looks cannot extend it.
    if (showing.effect.loai === 'nghi-le' && this.stage.voices.dangDoc) {
      showing.heldUntil ??= this.clock.steady() + CHO_DOC_MS;
      if (this.clock.steady() < showing.heldUntil) {
        this.arm(VOICE_CHECK_MS, () => this.henXong());
        return;
      }
    }
    showing.isClosing = true;
    showing.card?.close();
    this.arm(CLOSING_MS, () => {
      this.clearStage();
      this.chayTiep();
    });
  }

  /** A viewer's small strikes add up on one card. */
  private gopNghiep(strike: Strike): boolean {
    if (isHeavy(strike)) return false;
    // A card that is already closing takes no more strikes; the new one then gets a card of its
    // own.
    const onAir = this.dangDien?.isClosing ? undefined : this.dangDien;
    const older = [...this.hang, ...(onAir ? [onAir.effect] : [])]
      .filter(isStrike)
      .find(({ ten, sap }) => ten === strike.ten && !sap);
    if (!older) return false;
    congNghiep(older, strike);
    if (older === onAir?.effect) {
      // Replaces the card's end with one 2,800 ms from now, whatever time was left, so that the
      // new sum can be read.
      this.arm(AFTER_MERGE_MS, () => this.henXong());
      onAir.card?.merge?.(older);
    }
    // In a burst of merged strikes a boom sounds only if more than 300 ms have passed since the
    // last merged one; the coins are added either way.
    if (strike.amThanh && this.clock.steady() - this.phaNhoLuc > MERGE_BOOM_GAP_MS) {
      this.phaNhoLuc = this.clock.steady();
      this.stage.sound(strike);
    }
    return true;
  }
}
