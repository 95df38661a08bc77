// One tile for joining the fan club, and one for each of its six tiers.
import { tierBadge } from '../../../common/room-entry/artwork.ts';
import { BAC_TIM_DOI, levelBefore, tierRuleId } from '../../../common/room-entry/tiers.ts';
import type { RoomEntryRule } from '../../../types/room-entry.ts';
import { byId, el, setText } from '../../shared/lib/dom.ts';
import { iconButton, image, ruleSwitch } from '../panel/parts.ts';
import { region } from '../panel/region.ts';
import type { EntryStore } from '../panel/store.ts';
import type { LevelUpBench } from './bench.ts';

function displayLine({ hien }: RoomEntryRule, hasClip: boolean): string {
  // The video is named only for `ca-hai`, and a missing clip is pointed out because the tile would
  // otherwise promise a video that cannot play.
  if (hien !== 'ca-hai') return 'Khung';
  return hasClip ? 'Khung + Video' : 'Khung + Video · chưa chọn video';
}

function tierControls(
  store: EntryStore,
  bench: LevelUpBench,
  rule: RoomEntryRule,
  play: () => void,
): HTMLElement[] {
  // `moRong` holds the id of the one rule open for editing, so opening another tier closes this
  // one.
  const isOpen = store.moRong === rule.id;
  const edit = iconButton('edit', 'Sửa bậc này', isOpen ? 'Thu gọn' : 'Sửa bậc này', () => {
    // Only opening sets the test level, to the one just before this tier's first, so the preview
    // shows a rise into the tier being edited. Closing leaves the level alone.
    if (!isOpen) bench.setLevel(levelBefore(rule.tu ?? 0));
    store.open(isOpen ? null : rule.id);
    // Comes after `open`, so that it scrolls to the panel as the change of state has left it.
    byId('vp-len-cap').scrollIntoView({ behavior: 'smooth', block: 'nearest' });
  });
  edit.ariaExpanded = String(isOpen);
  return [
    iconButton('play', 'Phát thử', 'Phát thử', play),
    edit,
    ruleSwitch(rule.bat, bat => store.suaLuat(rule.id, { bat })),
  ];
}

function tierTile(
  store: EntryStore,
  bench: LevelUpBench,
  tier: number,
  name: string,
  levels: string,
): HTMLElement {
  // Links the tile to its rule in the config; it is also what `moRong` is compared with.
  const id = tierRuleId(tier);
  const [controls, display] = [el('div', { className: 'tc-bac-nut' }), el('small')];
  const head = el('header', {}, el('span', {}, levels.replace('–', ' – ')), controls);
  const tile = el(
    'div',
    { className: `tile tc-bac bac-${tier}`, data: { id } },
    head,
    image(tierBadge(tier), ''),
    el('b', {}, name),
    display,
  );
  const drawControls = region(controls);
  const play = () => {
    // The level must be set first, because `fire` reads it back from the field.
    bench.setLevel(levelBefore(tier));
    void bench.fire();
  };
  tile.onclick = ({ target }) => {
    // Clicks on the controls bubble up to the tile. Without this check the switch or the edit
    // button would also start a test and open the rule.
    if ((target as Element).closest('button, input')) return;
    play();
    store.open(id);
  };
  store.onDraw(({ config }) => {
    // Looked up again on each draw, so the text and the controls work with the current rule and
    // not one from an earlier config.
    const rule = config.quyTac.find(other => other.id === id);
    // A config without this rule leaves the tile as it was last drawn.
    if (!rule) return;
    tile.classList.toggle('tat', !rule.bat);
    tile.classList.toggle('dang-sua', store.moRong === id);
    display.classList.toggle('co-video', rule.hien === 'ca-hai');
    setText(display, displayLine(rule, store.clipOf(rule) !== undefined));
    // What the controls show depends on these two values: whether the tier is on and whether it is
    // open.
    drawControls([rule.bat, store.moRong === id], () => tierControls(store, bench, rule, play));
  });
  return tile;
}

export function startTierTiles(store: EntryStore, bench: LevelUpBench): void {
  // The position in the list is the tier number, from which the rule's id, the badge and the class
  // are made, so the order of `BAC_TIM_DOI` matters.
  byId('tc-luoi-bac').append(
    ...BAC_TIM_DOI.map(({ ten, nhan }, tier) => tierTile(store, bench, tier, ten, nhan)),
  );
}
