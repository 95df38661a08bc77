import { levelHeart, TITLE_ICONS, tierBadge } from '../../../common/room-entry/artwork.ts';
import { bacTimDoi, type Tier } from '../../../common/room-entry/tiers.ts';
import { Generations } from '../../../common/waiting.ts';
import type { ViewerTitles } from '../../../types/room-entry.ts';
import { el } from '../../shared/lib/dom.ts';
import { restartAnimation } from '../../shared/lib/restart-animation.ts';
import { napAnh } from '../stage/loading.ts';
import { khuonBang } from './plate.ts';

/** The row stands this much lower, in per cent of the frame's width, or flames, wings and crown would hide the text. */
const HEADROOM: Partial<Record<Tier, number>> = { 4: 1.8, 5: 1.2, 6: 4.8 };

function sidePlate(prefix: string, icon: string, label: string): HTMLElement {
  const picture = el('img', { alt: '', src: icon });
  const plate = khuonBang(prefix, picture, el('b', {}, label));
  plate.classList.add('vp-bang-phu', prefix);
  plate.dataset['bac'] = '3';
  return plate;
}

async function heartOf(level: number): Promise<string> {
  const badge = tierBadge(bacTimDoi(level));
  return (await napAnh(badge)) ? badge : levelHeart(level);
}

/** The one row of title plates, which moves to whichever frame is on stage. */
export class BadgeRow {
  private readonly heart = el('img', { alt: '' });
  private readonly level = el('strong');
  private readonly guardian = sidePlate('dh-hv', TITLE_ICONS.guardian, 'HỘ VỆ');
  private readonly superFan = sidePlate('dh-sf', TITLE_ICONS.superFan, 'SuperFan');
  private readonly fanClub = khuonBang(
    'td',
    this.heart,
    el('b', {}, 'TIM ĐỘI'),
    el('span', { className: 'td-cap' }, el('small', {}, 'LV'), this.level),
  );
  private readonly plates = [this.guardian, this.superFan, this.fanClub];
  private readonly row = el('div', { className: 'vp-hang-td' }, ...this.plates);
  private readonly calls = new Generations();

  /** `top` is in per cent of the box's width; null leaves the row at its height. */
  async datHuyHieu(
    { timDoi, hoVe, superFan }: ViewerTitles,
    box: HTMLElement,
    top: number | null,
  ): Promise<void> {
    this.clear();
    const isCurrent = this.calls.next();
    if (this.row.parentElement !== box) box.append(this.row);
    if (top !== null) this.row.style.setProperty('--tren', String(top));
    const level = Math.floor(timDoi?.cap ?? 0);
    this.row.style.setProperty('--ha', String(HEADROOM[bacTimDoi(level)] ?? 0));
    if (level > 0) {
      const heart = await heartOf(level);
      if (!isCurrent()) return;
      this.heart.src = heart;
      this.level.textContent = String(level);
      this.fanClub.dataset['bac'] = String(bacTimDoi(level));
    }
    const wanted = [hoVe, superFan, level > 0];
    for (const [index, plate] of this.plates.entries()) if (wanted[index]) restartAnimation(plate, 'hien');
  }

  /** Lets the plates leave; false when none is shown. */
  raBang(): boolean {
    const shown = this.plates.filter(plate => plate.classList.contains('hien'));
    for (const plate of shown) plate.classList.add('ra');
    return shown.length > 0;
  }

  /** Clears the plates if they are in this box. */
  tatBang(box: HTMLElement): void {
    if (this.row.parentElement === box) this.clear();
  }

  private clear(): void {
    this.calls.next();
    for (const plate of this.plates) plate.classList.remove('hien', 'ra');
  }
}
