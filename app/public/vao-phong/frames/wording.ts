import { vietVua } from '../../../common/fit-text.ts';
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

/** Shrinks, then shortens a text by whole characters until it fits. */
export function fitText(
  text: string,
  size: number,
  room: number,
  widthOf: (text: string, size: number) => number,
): { text: string; size: number } {
  return vietVua(text, { width: room, largest: size, smallest: size * SMALLEST_SHARE }, widthOf);
}
