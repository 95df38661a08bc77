// The gifts that features already react to. Picking one also suggests the cell's label: what the gift does.
import { chuoi } from '../../../common/clean.ts';
import { boDau } from '../../../common/fold-text.ts';
import { tierOfCoins } from '../../../common/jar/tiers.ts';
import { LONGEST_TEXT } from '../../../common/layers/limits.ts';
import { splitRange } from '../../../common/range.ts';
import type { JarGameConfig } from '../../../types/jar.ts';
import type { PickedGift } from '../../../types/layers-preview.ts';
import type { EnabledRule, GiftRow } from '../../../types/rows.ts';
import type { WheelRule } from '../../../types/wheel.ts';
import { foldedNames } from '../../shared/lib/gifts/gift-list.ts';
import { EVENT_LABELS, effectName } from '../../shared/lib/rule-names.ts';
import { formatNumber } from '../../shared/lib/vietnamese.ts';

/** A gift as a feature's settings remember it. */
interface NamedGift {
  /**
   * Optional because settings may lack an id or hold only a name. pickOfNamed fills the gaps from
   * the catalogue.
   */
  giftId?: string | null;
  ten?: string | null;
  anh?: string | null;
  kimCuong?: number | null;
}

export interface Suggestion {
  picture: string | null | undefined;
  /** Stands in for the picture. */
  emoji: string;
  name: string;
  detail: string;
  action: string;
  /**
   * Tells that the feature behind the row is switched off. It does not prevent picking the gift.
   */
  isOff?: boolean;
  /** Absent when the row names no single gift. */
  pick?: PickedGift | undefined;
  /**
   * Shown as the tooltip of the disabled row, so it only matters when `pick` is absent.
   */
  whyNoPick?: string;
}

export interface SuggestionGroup {
  heading: string;
  rows: Suggestion[];
}

export interface SuggestionSources {
  catalogue: readonly GiftRow[];
  game: JarGameConfig | undefined;
  wheel: readonly WheelRule[];
  rules: readonly EnabledRule[];
}

/**
 * `side` is the key under which the jar game's settings keep that side's gifts, and `label`
 * becomes the text of the picked cell.
 */
const PHE_TC = [
  { side: 'trom', emoji: '🦹', label: 'Trộm quà', action: 'Cử đạo chích ra trộm quà trong hủ' },
  { side: 'cuu', emoji: '😇', label: 'Giải cứu', action: 'Thiên thần trả lại quà bị trộm' },
] as const;

/**
 * Event types not listed here fall back to a star in ruleRow.
 */
const EVENT_EMOJI: Record<string, string> = {
  gift: '🎁',
  gift_range: '🎁',
  like: '❤️',
  follow: '➕',
  share: '🔁',
};

/**
 * Converts a catalogue row to the form that cells and wheel rules store: the id becomes a string,
 * and an empty picture address becomes null. No label is set here.
 */
export const pickOfRow = ({ id, name, image_url, diamond_count }: GiftRow): PickedGift => ({
  giftId: String(id),
  ten: name,
  anh: image_url || null,
  kimCuong: diamond_count ?? null,
});

/**
 * A label that comes out empty is not added at all, so the receiver's own default is left in force
 * instead of being overwritten.
 */
function labelled(pick: PickedGift, source: string | null): PickedGift {
  const nhan = chuoi(source, LONGEST_TEXT.cellLabel);
  return nhan ? { ...pick, nhan } : pick;
}

/**
 * The first row that answers to the name wins. An empty or missing name matches nothing.
 */
const rowNamed = (catalogue: readonly GiftRow[], name: string | null | undefined): GiftRow | undefined =>
  name ? catalogue.find(row => foldedNames(row).includes(boDau(name))) : undefined;

/** The id goes first: one name can stand for gifts of several prices. */
function pickOfNamed(catalogue: readonly GiftRow[], gift: NamedGift, label: string): PickedGift {
  const giftId = gift.giftId ? String(gift.giftId) : null;
  // A missing id stays null, which equals no string, so the search goes straight on to the name.
  // The same happens when the remembered id is no longer in the catalogue.
  const row = catalogue.find(({ id }) => String(id) === giftId) ?? rowNamed(catalogue, gift.ten);
  // The catalogue's values go before the remembered ones. If id 7 is gone but the name leads to
  // row 12, the pick carries "12"; if neither is found, it keeps "7" with the remembered name,
  // picture and price.
  return {
    giftId: row ? String(row.id) : giftId,
    ten: row?.name ?? (gift.ten || 'Quà'),
    anh: row?.image_url || gift.anh || null,
    kimCuong: row?.diamond_count ?? gift.kimCuong ?? null,
    nhan: label,
  };
}

function veTroChoiHu({ catalogue, game }: SuggestionSources): SuggestionGroup[] {
  if (!game) return [];
  // Gives one group for each side even while the game is off, which the heading then says. A side
  // without gifts is dropped later, in `suggestions`.
  return PHE_TC.map(({ side, emoji, label, action }) => ({
    heading: `${emoji} Trò chơi Hủ quà · ${label}${game.bat ? '' : ' · đang tắt'}`,
    rows: game[side].map(gift => ({
      picture: gift.anh,
      emoji: '🎁',
      name: gift.ten || 'Quà',
      detail: `${formatNumber(gift.kimCuong || 1)} xu · Bậc ${tierOfCoins(gift.kimCuong)}`,
      action,
      pick: pickOfNamed(catalogue, gift, label),
    })),
  }));
}

function wheelRow(catalogue: readonly GiftRow[], rule: WheelRule): Suggestion {
  const row = { emoji: '🎡', action: 'Quay vòng quay may mắn', isOff: !rule.bat };
  const spins = `quay bộ ${rule.cauHinh}`;
  // A rule by price names no single gift, so it gets no `pick` but a reason. With `tu` 100 and no
  // `den` the detail reads "Quà 100+ xu"; with `den` 500 it reads "Quà 100–500 xu".
  if (rule.loai === 'gia')
    return {
      ...row,
      picture: null,
      name: 'Quà theo khoảng giá',
      detail: `Quà ${rule.tu}${rule.den == null ? '+' : `–${rule.den}`} xu · ${spins}`,
      whyNoPick: 'Luật theo khoảng giá — chọn một món trong khoảng ở kho quà bên trái',
    };
  return {
    ...row,
    picture: rule.anh,
    name: rule.ten || 'Quà',
    detail: rule.kimCuong == null ? spins : `${formatNumber(rule.kimCuong)} xu · ${spins}`,
    pick: pickOfNamed(catalogue, rule, 'Quay thưởng'),
  };
}

/**
 * One group for the whole wheel, with rules that are switched off included and marked.
 */
const veVongQuay = ({ catalogue, wheel }: SuggestionSources): SuggestionGroup => ({
  heading: '🎡 Vòng quay may mắn',
  rows: wheel.map(rule => wheelRow(catalogue, rule)),
});

/**
 * Puts the rule's value in words by its type. A like rule with 100 reads "mốc 100"; a gift rule
 * shows the name as it was entered.
 */
function giaTriLuat({ event_type: type, event_value: value }: EnabledRule): string {
  if (!value) return type === 'gift' ? 'bất kỳ quà nào' : '';
  if (type === 'like') return `mốc ${value}`;
  // False for other types, and falsy when the value cannot be split; in both cases the raw value
  // is shown on the next line.
  const range = type === 'gift_range' && splitRange(value);
  if (!range) return value;
  // A missing or zero maximum means an open end, so only the lower bound is named.
  return range.max ? `${range.min} – ${range.max} kim cương` : `từ ${range.min} kim cương`;
}

function ruleRow(catalogue: readonly GiftRow[], rule: EnabledRule): Suggestion {
  // Only a gift rule can lead to a single gift, and only if its name is in the catalogue.
  // Otherwise the row has neither a picture nor a pick and appears disabled.
  const gift = rule.event_type === 'gift' ? rowNamed(catalogue, rule.event_value) : undefined;
  const kind = EVENT_LABELS[rule.event_type] ?? rule.event_type;
  return {
    picture: gift?.image_url,
    emoji: EVENT_EMOJI[rule.event_type] ?? '⭐',
    name: rule.name || kind,
    detail: [kind, giaTriLuat(rule)].filter(Boolean).join(' · '),
    action: effectName(rule) || '(chưa có video)',
    isOff: !rule.enabled,
    pick: gift && labelled(pickOfRow(gift), rule.name),
  };
}

/**
 * Rules that name a gift come first because they are the ones that can be picked, then price
 * ranges, then the rest. The sort is stable, so rules of equal rank keep their given order.
 */
const rankOf = ({ event_type: type }: EnabledRule): number =>
  type === 'gift' ? 0 : type === 'gift_range' ? 1 : 2;

/** The jar's game, the wheel, the automatic rules; a group without rows is left out. */
export function suggestions(sources: SuggestionSources): SuggestionGroup[] {
  const games = [...veTroChoiHu(sources), veVongQuay(sources)].filter(({ rows }) => rows.length > 0);
  // Copied before sorting, since the caller's list is shared with the catalogue side of the
  // dialog.
  const rules = [...sources.rules].sort((a, b) => rankOf(a) - rankOf(b));
  if (rules.length === 0) return games;
  // The heading only separates the rules from the groups above; with none above, it is left empty
  // and not drawn.
  const heading = games.length > 0 ? '⚡ Trò chơi Tự Động' : '';
  return [...games, { heading, rows: rules.map(rule => ruleRow(sources.catalogue, rule)) }];
}
