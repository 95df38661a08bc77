// Page global CatAmLuat: the waveform strip on which the rule editor cuts its sound.
import { SegmentCutter } from './rules/segment-cutter.ts';

let cutter: SegmentCutter | null = null;

/** The page's main script, which comes after this one, draws the strip. */
function onStrip(): SegmentCutter | null {
  const strip = document.getElementById('rule-am-song');
  if (strip) cutter ??= new SegmentCutter(strip);
  return cutter;
}

const api = {
  chon: (url: string): void => onStrip()?.chon(url),
  theoNghe: (audio: HTMLAudioElement | null): void => onStrip()?.theoNghe(audio),
  ve: (): void => onStrip()?.ve(),
};

declare global {
  var CatAmLuat: typeof api;
}

globalThis.CatAmLuat = api;
