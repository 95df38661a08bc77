// What a tile of the deck shows, worked out from its row.
import type { DeckSlot, ThumbnailCrop, TileColor } from '../../../types/rows.ts';
import { THUMB_PERCENT } from '../../shared/lib/media/library-files.ts';

export const TILE_COLORS: Record<TileColor, string> = {
  slate: '#2c2c33',
  emerald: '#0e7c5a',
  sky: '#1c7fd6',
  violet: '#6b4ce0',
  amber: '#c07818',
  rose: '#d63f74',
  teal: '#0f7a72',
  zinc: '#3a3d55',
};

/** The classes that fit a clip's frame into the square; "auto" shows it whole until it has been measured. */
export const CROP_CLASSES: Record<ThumbnailCrop, string> = {
  auto: 'object-contain',
  contain: 'object-contain',
  top: 'object-cover object-top',
  center: 'object-cover object-center',
  bottom: 'object-cover object-bottom',
};

export const cropClassFor = ({ thumbnail_crop }: Pick<DeckSlot, 'thumbnail_crop'>): string =>
  CROP_CLASSES[thumbnail_crop] ?? CROP_CLASSES.bottom;

export const colorFor = ({ color }: Pick<DeckSlot, 'color'>): string =>
  TILE_COLORS[color] ?? TILE_COLORS.slate;

export const displayModeFor = ({ display_mode }: Pick<DeckSlot, 'display_mode'>): DeckSlot['display_mode'] =>
  display_mode === 'text' ? 'text' : 'thumbnail';

export const percentFor = ({ thumbnail_percent }: Pick<DeckSlot, 'thumbnail_percent'>): number =>
  thumbnail_percent ?? THUMB_PERCENT;

type Named = Pick<DeckSlot, 'label' | 'video_display_name' | 'video_original_name'>;

/** The clip's own name, whatever the tile is called. */
export const clipNameFor = ({ video_display_name, video_original_name }: Omit<Named, 'label'>): string =>
  video_display_name || video_original_name || 'Trống';

export const labelFor = (slot: Named): string => slot.label || clipNameFor(slot);

/** Tiles with equal signatures look the same: a face is painted again only when this text changes. */
export const faceSignature = (slot: DeckSlot): string =>
  [
    displayModeFor(slot),
    slot.video_filename,
    slot.thumbnail_percent,
    slot.thumbnail_crop,
    labelFor(slot),
    slot.color,
  ]
    .map(part => part ?? '')
    .join('|');

export function sourceLabelFor(source: string): string {
  if (source === 'deck') return 'Tapdesk';
  return source === 'test' ? 'Test' : `TikTok ${source}`;
}
