import { LOI_CHAO_GOC } from '../../../common/room-entry/rules.ts';
import { formatNumber } from '../../shared/lib/vietnamese.ts';
import type { Greeting } from './choice.ts';

export function voiXu(greeting: string, xu: Greeting['xu']): string {
  if (!xu || !(xu.so > 0)) return greeting;
  const coins = `${formatNumber(xu.so)} xu ${xu.ky ?? ''}`.trimEnd();
  return !greeting || greeting === LOI_CHAO_GOC ? `Đã thả ${coins}` : `${greeting} · ${coins}`;
}

/** The line under the name of a name frame; fan-club points win over coins. */
export function chuDuoiTen({ loiChao, timDoi, xu }: Pick<Greeting, 'loiChao' | 'timDoi' | 'xu'>): string {
  return timDoi?.diem ? `${loiChao} · ${formatNumber(timDoi.diem)} điểm tim đội` : voiXu(loiChao, xu);
}

/** A name shrinks to this share of its size before it is shortened. */
export const SMALLEST_SHARE = 0.62;

const characters = new Intl.Segmenter('vi');

/** Shrinks, then shortens a text by whole characters until it fits. */
export function fitText(
  text: string,
  size: number,
  room: number,
  widthOf: (text: string, size: number) => number,
): { text: string; size: number } {
  const share = room / widthOf(text, size);
  if (share >= SMALLEST_SHARE) return { text, size: size * Math.min(1, share) };
  const smallest = size * SMALLEST_SHARE;
  const kept = Array.from(characters.segment(text), ({ segment }) => segment);
  const shortened = () => `${kept.join('').trimEnd()}…`;
  while (kept.length > 1 && widthOf(shortened(), smallest) > room) kept.pop();
  return { text: shortened(), size: smallest };
}
