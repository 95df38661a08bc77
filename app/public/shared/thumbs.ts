// Page global Thumbs: stills of library clips. Each is captured once and stored; later page loads read no byte
// of the video. Nothing here ever fails towards the caller.

import { clamp } from '../../common/numbers.ts';
import { wait } from '../../common/waiting.ts';
import { captureInTurn } from './lib/media/frame-capture.ts';
import { deleteFrame, frameKeys, hasFrame, readFrame, writeFrame } from './lib/media/frame-store.ts';
import { THUMB_PERCENT } from './lib/media/library-files.ts';
import { timeLimit } from './lib/time-limit.ts';

export interface FrameWish {
  filename: string | null | undefined;
  /** Where in the clip, in per cent of its length. */
  percent?: number | null | undefined;
}

const MAX_ENTRIES = 400;
/** Room beside one still of each clip: tiles of the deck may show their clips at other points. */
const LEAST_OTHERS = 50;
const WARM_GAP_MS = 500;
const LONGEST_IDLE_WAIT_MS = 3000;
const ASK_AGAIN_MS = 2000;
const LONGEST_ANSWER_MS = 5000;
/** The percentage that the library shows: its stills go last. */
const PROTECTED = `@${THUMB_PERCENT}`;

const urls = new Map<string, string>();
const failed = new Set<string>();
const inFlight = new Map<string, Promise<Blob | null>>();
let warming = false;

const numberOf = (percent: unknown): number => Number(percent) || 0;
const keyOf = (filename: string, percent: unknown): string => `${filename}@${Math.round(numberOf(percent))}`;
const fileOf = (key: string): string => key.slice(0, key.lastIndexOf('@'));

/** A page-local address of the still, or null when the clip gives none. */
async function get(filename: FrameWish['filename'], percent?: FrameWish['percent']): Promise<string | null> {
  if (!filename) return null;
  const key = keyOf(filename, percent);
  const known = urls.get(key);
  if (known) return known;
  const frame = await ensure(filename, percent);
  if (!frame) return null;
  const url = urls.get(key) ?? URL.createObjectURL(frame);
  urls.set(key, url);
  return url;
}

function ensure(filename: string, percent: unknown): Promise<Blob | null> {
  const key = keyOf(filename, percent);
  if (failed.has(key)) return Promise.resolve(null);
  let work = inFlight.get(key);
  if (!work) {
    work = readOrCapture(key, filename, percent).finally(() => inFlight.delete(key));
    inFlight.set(key, work);
  }
  return work;
}

async function readOrCapture(key: string, filename: string, percent: unknown): Promise<Blob | null> {
  const stored = await readFrame(key);
  if (stored) return stored;
  const frame = await capture(filename, clamp(numberOf(percent), 0, 100));
  if (frame) await writeFrame(key, frame);
  else failed.add(key);
  return frame;
}

/** An app that restarts says nothing about the clip: the still waits until it is back. */
async function capture(filename: string, percent: number): Promise<Blob | null> {
  const frame = await captureInTurn(filename, percent);
  if (frame || (await appAnswers())) return frame;
  do await wait(ASK_AGAIN_MS);
  while (!(await appAnswers()));
  return capture(filename, percent);
}

/** Any answer will do, a refusal too. */
const appAnswers = (): Promise<boolean> =>
  fetch('/', { method: 'HEAD', redirect: 'manual', signal: timeLimit(LONGEST_ANSWER_MS) }).then(
    () => true,
    () => false,
  );

/** Fills in the stills that are missing, one at a time and only while the page is idle. */
async function warm(wishes: readonly FrameWish[]): Promise<void> {
  if (warming) return;
  warming = true;
  try {
    for (const [key, make] of await missingOf(wishes)) {
      await idleMoment();
      // another window may have stored it meanwhile
      if (!(await hasFrame(key))) await make();
      await wait(WARM_GAP_MS);
    }
  } finally {
    warming = false;
  }
}

/** What makes each missing still, by its key. */
async function missingOf(wishes: readonly FrameWish[]): Promise<Map<string, () => Promise<unknown>>> {
  const stored = new Set(await frameKeys());
  const missing = new Map<string, () => Promise<unknown>>();
  for (const { filename, percent } of wishes) {
    if (!filename) continue;
    const key = keyOf(filename, percent);
    if (!stored.has(key)) missing.set(key, () => ensure(filename, percent));
  }
  return missing;
}

const idleMoment = (): Promise<unknown> =>
  new Promise(resolve =>
    'requestIdleCallback' in window
      ? requestIdleCallback(resolve, { timeout: LONGEST_IDLE_WAIT_MS })
      : setTimeout(resolve),
  );

/** Drops the stills of every other clip, then the least needed ones above the cap. */
async function keepOnly(filenames: readonly string[]): Promise<void> {
  const wanted = new Set(filenames);
  const keys = await frameKeys();
  for (const key of keys) if (!wanted.has(fileOf(key))) await drop(key);

  const kept = keys.filter(key => wanted.has(fileOf(key)));
  const isProtected = (key: string) => key.endsWith(PROTECTED);
  const leastNeededFirst = [...kept.filter(key => !isProtected(key)), ...kept.filter(isProtected)];
  const room = Math.max(MAX_ENTRIES, wanted.size + LEAST_OTHERS);
  for (const key of leastNeededFirst.slice(0, Math.max(0, kept.length - room))) await drop(key);
}

async function drop(key: string): Promise<void> {
  await deleteFrame(key);
  const url = urls.get(key);
  if (url) URL.revokeObjectURL(url);
  urls.delete(key);
  failed.delete(key);
}

export const thumbs = { get, warm, keepOnly };

globalThis.Thumbs = thumbs;
