/*
 * Draws one rule as a card and keeps that card's elements for as long as the rule is listed. Each
 * draw sums up what the head and the body would show, and a region rebuilds its part only when
 * that sum differs. Edits made in the card go to the store and come back as a new draw. The card
 * owns its trimmer, which is disposed of before the body is rebuilt and when the list drops the
 * card.
 */
import { frameThumbnail, tierBadge, topFolder } from '../../../common/room-entry/artwork.ts';
import { isOrdinary, showsClip, showsFrame, topRankOf } from '../../../common/room-entry/rules.ts';
import type { RoomEntryRule, RoomEntryState } from '../../../types/room-entry.ts';
import { el } from '../../shared/lib/dom.ts';
import { thongBao } from '../../shared/lib/layers/toast.ts';
import { Trimmer } from '../clips/trimmer.ts';
import { iconButton, image, ruleSwitch } from '../panel/parts.ts';
import { region } from '../panel/region.ts';
import type { EntryStore } from '../panel/store.ts';
import { ruleFields } from './fields.ts';
import { subtitleOf, titleOf } from './words.ts';

const DRAG_HINT = 'Kéo để đổi thứ tự';

/**
 * The kinds are tried in order: a 'len-cap' rule shows the badge of its level, with 0 for a
 * missing one, and a top rule shows the picture of its rank, so rank 2 ends in top-2.png. The rest
 * show their frame, or a play sign when they have none.
 */
function pictureOf(rule: RoomEntryRule): HTMLElement {
  const rank = topRankOf(rule);
  if (rule.loai === 'len-cap') return image(tierBadge(rule.tu ?? 0));
  if (rank) return image(`${topFolder('tu-linh')}/top-${rank}.png`);
  return showsFrame(rule) ? image(frameThumbnail(rule.khung)) : el('span', { className: 'vp-anh' }, '▶');
}

function dragHandle(rule: RoomEntryRule): HTMLElement {
  // Other rules get an empty span in the handle's place. It lacks the vp-keo class, so a drag
  // cannot start from it.
  if (!isOrdinary(rule)) return el('span', { className: 'vp-cho-keo' });
  return el(
    'span',
    { className: 'vp-cho-keo vp-keo', draggable: true, title: DRAG_HINT, ariaLabel: DRAG_HINT },
    '⋮⋮',
  );
}

/** One rule: a head that sums it up and, while it is open, its fields. */
export class RuleCard {
  readonly element: HTMLElement;
  private readonly head = el('header', { className: 'vp-luat-dau' });
  private readonly body = el('div', { className: 'vp-luat-than' });
  /**
   * Field initializers run from top to bottom, so head and body have to stand above the regions
   * that take them.
   */
  private readonly drawHead = region(this.head);
  private readonly drawBody = region(this.body);
  private readonly store: EntryStore;
  private readonly id: string;
  private trimmer: Trimmer | null = null;

  constructor(store: EntryStore, id: string) {
    this.store = store;
    this.id = id;
    this.element = el('article', { className: 'vp-luat', data: { id } }, this.head, this.body);
    this.head.onclick = ({ target }) => {
      // Clicks on the controls bubble up to the head. Without this test, pressing the switch or
      // the handle would also open the rule and play it.
      if ((target as Element).closest('button, input, .vp-keo')) return;
      store.open(id);
      void this.thuLuat();
    };
  }

  draw(rule: RoomEntryRule, position: number, { config }: RoomEntryState): void {
    const isOpen = this.store.moRong === rule.id;
    const clip = this.store.clipOf(rule);
    const [title, subtitle] = [titleOf(rule, position), subtitleOf(rule, config.kyTop, clip)];
    // These classes are set outside the regions, so they change even while a region holds back its
    // redraw under the user's hand.
    this.element.classList.toggle('tat', !rule.bat);
    this.element.classList.toggle('mo', isOpen);
    if (!isOrdinary(rule)) this.element.dataset['dacBiet'] = topRankOf(rule) ? 'top' : 'len-cap';

    // The first argument is what gets compared. Anything the builder draws must show up in it,
    // directly or through the two texts, or a change would leave the old head standing.
    this.drawHead([title, subtitle, rule.khung, rule.bat, isOpen], () => [
      dragHandle(rule),
      pictureOf(rule),
      el('div', { className: 'vp-luat-ten' }, el('b', {}, title), el('small', { title: subtitle }, subtitle)),
      ...this.controls(rule, isOpen),
    ]);
    // A closed card passes false, so edits to its rule rebuild nothing. An open one passes all
    // that its fields and trimmer are made from, and a change in, say, vungVideo builds a new
    // trimmer.
    this.drawBody(isOpen && [rule, clip, config.vungVideo, config.cheDoVideo], () => {
      // Comes before the test for a closed card, so that closing releases the trimmer too.
      this.dispose();
      if (!isOpen) return [];
      if (clip && showsClip(rule))
        this.trimmer = new Trimmer(clip.filename, rule, config, changes =>
          this.store.suaLuat(rule.id, changes),
        );
      return ruleFields(this.store, rule, this.trimmer);
    });
  }

  dispose(): void {
    this.trimmer?.dispose();
    this.trimmer = null;
  }

  private controls({ id, bat }: RoomEntryRule, isOpen: boolean): HTMLElement[] {
    const label = isOpen ? 'Thu gọn' : 'Sửa luật';
    const opener = iconButton(isOpen ? 'minus' : 'edit', label, label, () =>
      this.store.open(isOpen ? null : id),
    );
    opener.ariaExpanded = String(isOpen);
    return [
      iconButton('play', 'Diễn thử', 'Diễn thử trên lớp phủ', () => this.thuLuat()),
      ruleSwitch(bat, on => this.store.suaLuat(id, { bat: on })),
      opener,
    ];
  }

  /**
   * The test goes by id alone and rehearse waits for pending saves, so what plays is the stored
   * rule. Only a failure is reported here.
   */
  private async thuLuat(): Promise<void> {
    const { ok, error } = await this.store.rehearse('thu', { id: this.id }, 'Không thử được');
    if (!ok) thongBao(error, 'loi');
  }
}
