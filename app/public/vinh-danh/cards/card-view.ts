// One card on the stage. It outlives the states, and changes only what they change.
import { el } from '../../shared/lib/dom.ts';
import { setImage } from '../../shared/lib/picture.ts';
import { restartAnimation } from '../../shared/lib/restart-animation.ts';
import { formatNumber } from '../../shared/lib/vietnamese.ts';
import { buildFrame, holePlaceOf } from '../frames/build.ts';
import type { BuiltFrame } from '../frames/frame.ts';
import type { CardLook } from './looks.ts';

/** By then a change cue has played; left on, it would play again whenever the card is moved. */
const CUE_MS = 1000;

/**
 * Shorthand for a div with one class string; `vd-ngoc trai` yields two classes on one element.
 */
const part = (className: string, ...children: HTMLElement[]) => el('div', { className }, ...children);

/**
 * The constructor builds the tree once, and each draw() writes into those same elements. The frame
 * is the only part that gets replaced, and stop() ends whatever it still has running when the card
 * leaves the stage.
 */
export class HonourCardView {
  readonly element: HTMLElement;
  private readonly glow = part('vd-hao-quang');
  private readonly placeholder = part('vd-avt-trong');
  private readonly avatar = el('img', { className: 'vd-avt', alt: '', draggable: false, hidden: true });
  private readonly area = part('vd-khung', this.glow, this.placeholder, this.avatar);
  private readonly name = part('vd-ten-chu');
  private readonly label = part('vd-nhan');
  private readonly coins = part('vd-xu');
  private readonly underLine = part('vd-duoi', this.label, this.coins);
  private frame: BuiltFrame | undefined;
  /**
   * Undefined until the first draw, which differs even from the '' of a card with no frame. So the
   * first datKhung() gets past its comparison and places the avatar in either case.
   */
  private frameKey: string | undefined;
  private shown: { personKey: string; xu: number } | undefined;

  constructor() {
    const plate = part('vd-ten-o', part('vd-ngoc trai'), part('vd-ten', this.name), part('vd-ngoc phai'));
    this.element = part('vd-the', this.area, part('vd-chu', plate, this.underLine));
  }

  /**
   * The order matters: datKhung() may swap the frame, and a new one knows no name yet, so the name
   * is handed over after it.
   */
  draw(look: CardLook): void {
    const { card, person, frame, tone, podiumRank } = look;
    const { dataset, style, classList } = this.element;
    // A null would be stored in the dataset as the text "null", so a missing rank becomes ''.
    Object.assign(dataset, { boCuc: card.boCuc, loai: frame?.loai ?? '', mau: tone, hang: podiumRank ?? '' });
    style.setProperty('--s0', `${look.sizePx}px`);
    style.setProperty('--hut', String(look.textTop));
    classList.toggle('mau', !card.nguoi);
    this.datKhung(look);
    setImage(this.avatar, person.avatar);
    this.name.textContent = person.ten;
    // Called on every draw, changed or not; PlateFrame returns early when the name is the same.
    this.frame?.veTenV3?.(person.ten);
    this.drawUnderLine(look);
    this.cueChange(look);
  }

  stop(): void {
    this.frame?.stop?.();
  }

  private datKhung({ frame: entry, card }: CardLook): void {
    const isAnimated = card.kieuKhung !== 'tinh';
    // Only a v3 frame is built differently when still, so only its key holds the flag: `a|true`
    // turning into `a|false` rebuilds it, while other kinds keep their element.
    const key = entry?.loai === 'v3' ? `${entry.ma}|${isAnimated}` : (entry?.ma ?? '');
    if (key === this.frameKey) return;
    this.frameKey = key;
    // stop() acts on `this.frame`, so it has to run before the new frame takes that place.
    this.stop();
    this.frame?.element.remove();
    this.frame = entry && buildFrame(entry, isAnimated);
    if (this.frame) this.area.append(this.frame.element);
    for (const { style } of [this.glow, this.placeholder, this.avatar])
      Object.assign(style, holePlaceOf(entry));
  }

  private drawUnderLine({ card: { duoi, nhan }, person }: CardLook): void {
    // An empty label counts as none: 'ca-hai' with '' shows the coins alone and leaves the class
    // for both off.
    const hasLabel = (duoi === 'nhan' || duoi === 'ca-hai') && nhan !== '';
    const hasCoins = duoi === 'xu' || duoi === 'ca-hai';
    this.label.textContent = nhan;
    this.label.hidden = !hasLabel;
    // Rounded first, then kept from going below zero: 1234.6 gives 1235, and -3 gives 0.
    this.coins.textContent = formatNumber(Math.max(0, Math.round(person.xu)));
    this.coins.hidden = !hasCoins;
    this.underLine.hidden = !hasLabel && !hasCoins;
    this.underLine.classList.toggle('ca-hai', hasLabel && hasCoins);
  }

  private cueChange({ person: { id, ten, xu } }: CardLook): void {
    const before = this.shown;
    // Samples all have the id '', so the name is what tells one from another. A person who is
    // renamed therefore counts as a new one.
    this.shown = { personKey: `${id}|${ten}`, xu };
    if (!before) return;
    // A new person mostly brings another sum too; the `else` keeps that to a single cue.
    if (before.personKey !== this.shown.personKey) restartAnimation(this.element, 'doi-nguoi', CUE_MS);
    else if (before.xu !== xu) restartAnimation(this.element, 'doi-xu', CUE_MS);
  }
}
