// "Nghe thử" of the rule editor: the chosen segment in this window, with its fades.
import { byId } from '../../shared/lib/dom.ts';
import { thongBao } from '../../shared/lib/layers/toast.ts';
import { releaseMedia } from '../../shared/lib/media/release-media.ts';
import type {} from '../cat-am-luat.ts';

const TICK_MS = 25;

export interface ListenRequest {
  url: string;
  /** Seconds in the file; without an end it plays to the file's own, and then it has no fade-out. */
  start: number;
  end: number | null;
  /** 0 to 1. */
  volume: number;
  fadeInMs: number;
  fadeOutMs: number;
}

/** The running playback; there is never more than one. */
let amNghe: { audio: HTMLAudioElement; timer: ReturnType<typeof setInterval> } | null = null;

export const dangNgheAm = (): boolean => amNghe !== null;

/** How loud a sound is at a moment of its segment, as a share of its volume. */
export function mucFade(elapsedMs: number, remainingMs: number, fadeInMs: number, fadeOutMs: number): number {
  const rising = elapsedMs < fadeInMs ? elapsedMs / fadeInMs : 1;
  const falling = remainingMs < fadeOutMs ? Math.max(0, remainingMs / fadeOutMs) : 1;
  return Math.min(rising, falling);
}

export function ngheAm(request: ListenRequest): void {
  dungNgheAm();
  const audio = new Audio(request.url);
  audio.currentTime = request.start;
  audio.volume = request.fadeInMs > 0 ? 0 : request.volume;
  audio.onended = dungNgheAm;
  // The sound's own clock: a file that loads slowly must not lose its end.
  amNghe = { audio, timer: setInterval(() => follow(audio, request), TICK_MS) };
  byId('rule-am-nghe').textContent = 'Dừng';
  audio.play().then(
    () => CatAmLuat.theoNghe(amNghe?.audio ?? null),
    () => {
      // pressing "Dừng" before the first sound also refuses the play
      if (amNghe?.audio !== audio) return;
      dungNgheAm();
      thongBao('Không phát được file này', 'loi');
    },
  );
}

function follow(audio: HTMLAudioElement, { start, end, volume, fadeInMs, fadeOutMs }: ListenRequest): void {
  const elapsed = Math.max(0, audio.currentTime - start) * 1000;
  const remaining = end === null ? Number.POSITIVE_INFINITY : (end - start) * 1000 - elapsed;
  if (remaining <= 0) dungNgheAm();
  else audio.volume = volume * mucFade(elapsed, remaining, fadeInMs, fadeOutMs);
}

export function dungNgheAm(): void {
  if (!amNghe) return;
  const { audio, timer } = amNghe;
  amNghe = null;
  clearInterval(timer);
  audio.onended = null;
  releaseMedia(audio);
  CatAmLuat.theoNghe(null);
  byId('rule-am-nghe').textContent = 'Nghe thử';
}
