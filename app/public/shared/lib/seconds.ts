// Seconds as people type and read them. Fields take a decimal comma and a decimal point alike.
import { clampGiayObs, readNumber } from '../../../common/numbers.ts';

/** How long a scene is held: one decimal, at most 600; 0 stands for the link's own default. */
export const docGiay = (text: unknown): number => clampGiayObs(readDecimal(text));

/** "2,5" for 2.5. */
export const secondsText = (seconds: number): string => String(seconds).replace('.', ',');

/** A scene's hold in short: "2,5s"; without one the default of ten seconds. */
export const moTaGiay = (seconds: number): string => (seconds > 0 ? `${secondsText(seconds)}s` : '10s');

/** A point in a sound file; null for an empty or senseless text. */
export function docGiayAm(text: unknown): number | null {
  const seconds = readDecimal(text);
  return Number.isFinite(seconds) && seconds >= 0 ? seconds : null;
}

/** Milliseconds as seconds with at most two decimals and a decimal point; null is an empty field. */
export function giayRaChu(milliseconds: number | null | undefined): string {
  return milliseconds == null ? '' : String(Math.round(milliseconds / 10) / 100);
}

/** A point in a sound file as a clock: "1:05.25" with two decimals. */
export function clockText(milliseconds: number, decimals: number): string {
  const units = 10 ** decimals;
  // rounded first, so that 59.996 s reads 1:00.00 and not 0:60.00
  const whole = Math.max(0, Math.round((milliseconds / 1000) * units));
  const minutes = Math.floor(whole / units / 60);
  const seconds = (whole / units - minutes * 60).toFixed(decimals);
  return `${minutes}:${seconds.padStart(3 + decimals, '0')}`;
}

/** "2,5", "2.5", or as a clock shows it: "1:05.25". */
function readDecimal(text: unknown): number {
  const typed = String(text ?? '').replace(',', '.');
  const clock = /^\s*(\d+):([0-5]\d(?:\.\d+)?)\s*$/.exec(typed);
  return clock ? Number(clock[1]) * 60 + Number(clock[2]) : readNumber(typed);
}
