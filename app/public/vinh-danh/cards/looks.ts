// What a state shows: which cards, with whom, in which frame and tone.
import { frameOf } from '../../../common/honour/cards.ts';
import type { FrameTone } from '../../../common/honour/shipped-frames.ts';
import { SAMPLE_SENDER } from '../../../common/room-entry/artwork.ts';
import type { FrameCatalogueEntry, HonourCardPerson, HonourState, ShownCard } from '../../../types/honour.ts';

const SAMPLE_COINS = 99_999;
const RANK_TONES: FrameTone[] = ['vang', 'bac', 'dong'];
const PODIUM_PLACES = 3;
const PIXELS_PER_PERCENT = 3.4;
/** Between the lowest row of the artwork and the text under it, in pixels of the frame's canvas. */
const TEXT_GAP = 8;

export interface StageMode {
  /** The one card that this page draws; null for all. */
  onlyCard: string | null;
  /** A preview: samples stand in for missing people. */
  withSamples: boolean;
}

export interface CardLook {
  id: string;
  card: ShownCard;
  person: Omit<HonourCardPerson, 'hang'>;
  frame: FrameCatalogueEntry | undefined;
  tone: FrameTone;
  sizePx: number;
  /** The share of the frame's height at which the text under it begins. */
  textTop: number;
  podiumRank: number | null;
}

export function modeOf(query: URLSearchParams): StageMode {
  return {
    onlyCard: query.get('the') || null,
    withSamples: query.get('mau') === '1' || query.get('chinh') === '1',
  };
}

function orSample({ nguoi, cheDo, tiktokId, hang }: ShownCard): CardLook['person'] {
  const ten = cheDo === 'tay' && tiktokId ? `@${tiktokId}` : `Top ${hang}`;
  const person = nguoi ?? { ten, id: '', avatar: null, xu: SAMPLE_COINS };
  return { ...person, avatar: person.avatar ?? SAMPLE_SENDER };
}

function mauCua(card: ShownCard, frame: FrameCatalogueEntry | undefined): FrameTone {
  const own = frame?.loai === 'top-frames' ? RANK_TONES[frame.hang - 1] : frame?.mau;
  return own ?? RANK_TONES[card.hang - 1] ?? 'vang';
}

const textTopOf = (frame: FrameCatalogueEntry | undefined): number =>
  frame && frame.loai !== 'top-frames' && frame.day ? Math.min(1, (frame.day + TEXT_GAP) / frame.cao) : 1;

export function looksOf(
  { config, khung, the }: HonourState,
  { onlyCard, withSamples }: StageMode,
): CardLook[] {
  if (!config.bat) return [];
  const cards = the.filter(card => (onlyCard === null ? card.bat : card.id === onlyCard));
  return cards.flatMap(card => {
    const person = withSamples ? orSample(card) : card.nguoi;
    if (!person) return [];
    const frame = frameOf(card.khung, khung);
    const isOnPodium = onlyCard === null && card.cheDo === 'tu-dong' && card.hang <= PODIUM_PLACES;
    return {
      id: card.id,
      card,
      person,
      frame,
      tone: mauCua(card, frame),
      sizePx: Math.round(PIXELS_PER_PERCENT * card.co),
      textTop: textTopOf(frame),
      podiumRank: isOnPodium ? card.hang : null,
    };
  });
}
