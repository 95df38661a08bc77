// What engine, overlay and settings panel agree on about rules.
import type { RoomEntryRule } from '../../types/room-entry.ts';
import type { TopRank } from './geometry.ts';

export const LOI_CHAO_GOC = 'Vừa vào phòng';

export const DEFAULT_FRAME = '15_canh_hong';

/** The coins and fan-club points of every made-up viewer. */
export const SAMPLE_SCORE = 12_450;

/** Entries of the everyone rule have a priority below this one, all others have at least this. */
export const LOWEST_SPECIAL_PRIORITY = 2000;

export const TOP_RANKS = [1, 2, 3, 4] as const;

/** What a new rule plays until the streamer chooses otherwise. */
export const PLAIN_EFFECT = {
  hien: 'khung',
  khung: DEFAULT_FRAME,
  videoId: null,
  videoTu: 0,
  videoY: 100,
  videoAmLuong: 50,
  videoDai: 6,
  loiChao: '',
} as const;

export const CLIP_SECONDS = { least: 5, most: 10 } as const;

/** The limits of what is dragged on the preview: per cent of the picture, and the scale. */
export const LAYOUT_LIMITS = { x: [0, 100], lift: [0, 90], scale: [0.4, 2], band: [15, 100] } as const;

/** The rank that a Top rule is for; 0 for any other rule. */
export const topRankOf = ({ loai }: Pick<RoomEntryRule, 'loai'>): TopRank | 0 =>
  TOP_RANKS.find(rank => loai === `top-${rank}`) ?? 0;

/** A rule that the streamer adds and removes, as against the Top and tier rules. */
export const isOrdinary = ({ loai }: Pick<RoomEntryRule, 'loai'>): boolean =>
  ['user', 'cap', 'tim-doi', 'tat-ca'].includes(loai);

/** Whether the rule asks for a level. One that no longer does still keeps the levels that were typed. */
export const asksForLevel = ({ loai }: Pick<RoomEntryRule, 'loai'>): boolean =>
  loai === 'cap' || loai === 'tim-doi';

export const showsFrame = ({ hien }: RoomEntryRule): boolean => hien !== 'video';

export const showsClip = ({ hien }: RoomEntryRule): boolean => hien !== 'khung';
