// The recordings of the wood block and the bells, which the donation overlay and the temple share.
import { remembered } from '../../../../common/again.ts';

export const CUE_NAMES = ['mo-nhe', 'mo', 'chuong-nho', 'chuong-dong', 'dai-hong-chung'] as const;
export type CueName = (typeof CUE_NAMES)[number];

/** A recording and its start, in seconds from the start of its list. */
export type Cue = readonly [name: CueName, atSeconds: number];

export const isKnock = (name: CueName): boolean => name.startsWith('mo');

export const cueFile = (name: CueName): string => `/donate-overlay/chua/am/${name}.mp3`;

const LOAD_LIMIT_MS = 60_000;

/** Fetches and decodes a sound, unless it is no longer wanted; an answer that is no success fails. */
export async function loadRecording(
  context: BaseAudioContext,
  url: string,
  wish = new AbortController(),
  cache: RequestCache = 'default',
): Promise<AudioBuffer> {
  const limit = setTimeout(() => wish.abort(), LOAD_LIMIT_MS);
  try {
    const answer = await fetch(url, { cache, signal: wish.signal });
    if (!answer.ok) throw new Error(`${url} answered ${answer.status}`);
    return await context.decodeAudioData(await answer.arrayBuffer());
  } finally {
    clearTimeout(limit);
  }
}

/** Each cue is decoded once. One that cannot be loaded gives null, and is tried again at its next use. */
export const loadCue = remembered((name: CueName, context: BaseAudioContext) =>
  loadRecording(context, cueFile(name)).catch(() => null),
);

export function gainInto(output: AudioNode, level: number): GainNode {
  const node = new GainNode(output.context, { gain: level });
  node.connect(output);
  return node;
}
