// The thanks card: who gave how much, the scene, the message and the time bar.
import { asFields } from '../../../common/fields.ts';
import type { DonationItem } from '../../../types/donations.ts';
import { byId, setText } from '../../shared/lib/dom.ts';
import { initialOf } from '../../shared/lib/picture.ts';
import { restartAnimation } from '../../shared/lib/restart-animation.ts';
import { formatDong } from '../../shared/lib/vietnamese.ts';
import { type Look, lopBo } from '../play/look.ts';
import { soTienCua } from '../play/playback.ts';
import { textOr } from './games.ts';
import { veHat } from './particles.ts';
import { drawScene, type Scene, type SceneSetting } from './scenes.ts';
import { loiBo } from './theme-texts.ts';

type Modes = Omit<SceneSetting, 'laChua'>;

function write(texts: Record<string, string>): void {
  for (const [id, text] of Object.entries(texts)) setText(byId(id), text);
}

export class Card {
  private readonly shell = byId('effect-shell');
  private readonly effect = byId('effect');
  private readonly result = byId('result');
  private readonly timeBar = byId('time-progress');
  private readonly look: Look;
  private readonly modes: Modes;
  private item: DonationItem | null = null;
  private scene: Scene | null = null;

  constructor(look: Look, modes: Modes) {
    this.look = look;
    this.modes = modes;
    window.addEventListener('resize', () => this.fitEffect());
    // A font that arrives late, like an opened mystery, changes the card's height.
    new ResizeObserver(() => this.fitEffect()).observe(this.effect);
  }

  /** The same item again is not drawn anew, but may bring its result. */
  show(item: DonationItem | null, isNew: boolean, queueLabel: string): void {
    this.item = item;
    this.shell.hidden = !item;
    this.effect.hidden = !item;
    byId('idle').hidden = item !== null || !this.modes.preview;
    document.body.classList.toggle('playback-paused', item?.paused === true);
    this.shell.className = lopBo(this.look.boHienTai);
    veHat(byId('bo-hat'), this.look.boHienTai);
    // Without an item the card is merely hidden; the former scene stays in its box until the next
    // new item is drawn.
    if (!item) return;
    if (isNew) this.draw(item);
    const texts = loiBo(item, this.look);
    write({ ...texts, 'queue-label': queueLabel });
    byId('cd-so').dataset['text'] = texts['cd-so'];
    byId('donor-chuc-vu').hidden = !texts['donor-chuc-vu'];
    this.fitEffect();
  }

  advance(progress: number, isRevealDue: boolean): void {
    // The bar shrinks as time passes: at progress 0.25 it is drawn at 0.75 of its width.
    this.timeBar.style.transform = `scaleX(${1 - progress})`;
    this.scene?.move?.(progress, asFields(this.item?.result));
    // The class makes the reveal happen once per item. A result that comes after the due moment is
    // still shown, at the next call, because show has stored the item that carries it.
    if (isRevealDue && this.item?.result && !this.effect.classList.contains('revealed'))
      this.reveal(this.item);
  }

  private draw(item: DonationItem): void {
    // Clearing the classes removes "revealed" from the former item; otherwise the new one would
    // never be revealed.
    this.effect.className = '';
    restartAnimation(this.effect, 'arrives');
    const name = item.donorName?.trim();
    write({
      'donor-name': name || 'Người bạn dễ thương',
      'donor-avatar': initialOf(name || 'V'),
      'donor-amount': formatDong(soTienCua(item)),
      'donor-message': item.message ? `“${item.message}”` : '',
      result: '',
    });
    this.result.hidden = true;
    // The theme's flag is copied at this moment, so a later change of theme alters the scene's
    // caption only with the next new item.
    this.scene = drawScene(byId('scene'), item, { ...this.modes, laChua: this.look.laChua });
  }

  private reveal(item: DonationItem): void {
    const result = asFields(item.result);
    this.effect.classList.add('revealed');
    this.result.textContent = textOr(result['label'], '');
    // A result without a label leaves the line hidden, though the scene still plays its reveal.
    this.result.hidden = !this.result.textContent;
    this.scene?.reveal?.(result, asFields(item.options));
    this.fitEffect();
  }

  /**
   * The offset sizes ignore transforms, so the scale set here neither feeds back into the next
   * measurement nor wakes the resize observer.
   */
  private fitEffect(): void {
    if (!this.item) return;
    const { x, y, scale } = this.look.card;
    const room = (page: number, card: number) => page / Math.max(1, card * scale);
    const { offsetWidth, offsetHeight } = this.effect;
    // The card is only ever shrunk to fit. A card 600 pixels high at scale 2 in a window 1080 high
    // has room for 1015.2 / 1200 = 0.846, so it is drawn at about 1.69 if the width allows.
    const fit = Math.min(1, room(0.94 * innerHeight, offsetHeight), room(0.96 * innerWidth, offsetWidth));
    const transform = `translate(-50%, -50%) scale(${scale * fit})`;
    Object.assign(this.shell.style, { left: `${x}%`, top: `${y}%`, transform });
  }
}
