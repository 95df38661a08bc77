// Reading the cloud's donation events: which may play, for how long, and what pages and the history get of them.
import { legible } from '../../common/clean.ts';
import { meritName } from '../../common/donations/merit.ts';
import { asFields, isFields } from '../../common/fields.ts';
import { clamp } from '../../common/numbers.ts';
import type {
  DonationEvent,
  DonationHistoryEntry,
  DonationItem,
  DonationOutcome,
  DonationType,
} from '../../types/donations.ts';

/**
 * Default frame lengths in milliseconds, used by frameLength when an event brings none of its own.
 * The keys double as the list of accepted types: one added here also passes isValidEvent.
 */
const FRAME_MS: Record<DonationType, number> = {
  thanks: 12_000,
  voice: 12_000,
  mystery: 18_000,
  duck: 14_000,
  dice: 12_000,
  wheel: 12_000,
  quiz: 18_000,
  claw: 12_000,
};

export const TYPES = Object.keys(FRAME_MS) as DonationType[];
/**
 * Compared with a strict "greater than": a donation paid exactly 600,000 ms (ten minutes) ago is
 * not yet stale.
 */
const MAX_EVENT_AGE = 600_000;
export const STANDARD_VOICE = 'vi-standard';
const LARGEST_PAYMENT = 100_000_000_000;

/** Lengths count code points, as the cloud does: an emoji is one character. */
const isText = (value: unknown, longest: number) => typeof value === 'string' && [...value].length <= longest;
/**
 * Cleaning comes before counting, so the limit applies to the cleaned text. Spreading into code
 * points keeps an emoji from being split in half.
 */
export const cut = (text: string, longest: number): string => [...legible(text)].slice(0, longest).join('');

/** What donors have written is shown beside other texts. */
const shown = <Content>(content: Content): Content =>
  JSON.parse(JSON.stringify(content), (_key, value) => (typeof value === 'string' ? legible(value) : value));

/**
 * Both bounds count as inside; fractions, numeric strings and integers beyond the safe range fail.
 */
const isWhole = (value: unknown, min: number, max: number): value is number =>
  Number.isSafeInteger(value) && (value as number) >= min && (value as number) <= max;

/**
 * Takes a date string or a number of milliseconds. Anything else becomes NaN, which isValidEvent
 * refuses for paidAt, while in isStale a comparison with NaN is false: an event without expiresAt
 * goes stale by age alone.
 */
function timeOf(value: unknown): number {
  if (typeof value === 'string') return Date.parse(value);
  return typeof value === 'number' ? value : Number.NaN;
}

/**
 * Also guards the donation read back from the stored record. Options, result, durationMs and
 * expiresAt are not checked here, so their readers test them again.
 */
export function isValidEvent(value: unknown): value is DonationEvent {
  const { id, type, amount, donorName, message, paidAt } = asFields(value);
  return (
    isText(id, 180) &&
    TYPES.includes(type as DonationType) &&
    isWhole(amount, 10_000, 5_000_000) &&
    isText(donorName, 60) &&
    isText(message, 255) &&
    Number.isFinite(timeOf(paidAt))
  );
}

/** By the cloud's time, which stamped the donation; while that is unknown, nothing is stale. */
export const isStale = ({ paidAt, expiresAt }: DonationEvent, now: number | null): boolean =>
  now !== null && (now - timeOf(paidAt) > MAX_EVENT_AGE || timeOf(expiresAt) <= now);

/**
 * A missing, zero or NaN length falls back to the type's default, and the result is held within 1
 * to 60 seconds: 500 gives 1,000, 90,000 gives 60,000, and a quiz without a length gets 18,000.
 */
export const frameLength = ({ type, durationMs }: DonationEvent): number =>
  clamp((typeof durationMs === 'number' && durationMs) || FRAME_MS[type], 1000, 60_000);

const keepsSecret = ({ type }: DonationEvent) => type === 'quiz' || type === 'mystery';

function questionOf(event: DonationEvent): DonationHistoryEntry['hoi'] {
  const { question, answers, correctIndex } = asFields(event.options);
  if (!keepsSecret(event) || typeof question !== 'string') return undefined;
  const texts = Array.isArray(answers) ? answers.filter(answer => typeof answer === 'string') : [];
  // Index 0 is a real answer, hence the integer test and the ?? below instead of a truth test. The
  // result's index counts only when correctIndex is no integer.
  const right = [correctIndex, asFields(event.result)['index']].find(Number.isInteger);
  return {
    question: cut(question, 120),
    answers: texts.slice(0, 4).map(answer => cut(answer, 40)),
    dung: (right as number | undefined) ?? null,
  };
}

export function historyEntry(
  event: DonationEvent,
  status: DonationOutcome,
  at: number,
): DonationHistoryEntry {
  const { id, donorName, amount, type, paidAt, message } = event;
  const hoi = questionOf(event);
  return { id, donorName, amount, type, paidAt, message, ...(hoi && { hoi }), status, at };
}

type PublicContent = Omit<DonationItem, 'startedAt' | 'durationMs' | 'pausedAt' | 'paused'>;

/** What overlays may know. Any page can listen, so answers stay here until they are revealed. */
export function publicContent(event: DonationEvent, isRevealed: boolean): PublicContent {
  const { id, donorName, amount, type, message, paidAmount, voice, result } = event;
  // correctIndex is left out even after the reveal; from then on the result is what tells pages
  // the outcome.
  const { correctIndex: _secret, ...options } = asFields(event.options);
  const isClosed = keepsSecret(event) && !isRevealed;
  // A quiz shows its question and answers from the start, while a mystery's options stay back
  // until the reveal. paidAmount passes only when it exceeds amount: with 50,000 for both it is
  // null.
  return shown({
    id,
    donorName,
    amount,
    type,
    message,
    paidAmount: isWhole(paidAmount, amount + 1, LARGEST_PAYMENT) ? paidAmount : null,
    chucVu: meritName(event.chucVu) || null,
    tts: Boolean(event.tts),
    voice: (typeof voice === 'string' && voice) || STANDARD_VOICE,
    options: isClosed && type === 'mystery' ? {} : options,
    ...(!isClosed && isFields(result) && { result }),
  });
}
