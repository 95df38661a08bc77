// Whom the room has seen since the app started, so that nobody is greeted or congratulated twice.
import { soNguyen } from '../../common/clean.ts';
import type { ViewerInfo } from '../../types/live.ts';
import { BoundedMap } from '../core/bounded-map.ts';
import { chuanId } from './rule.ts';

const NHO_LEN_CAP_MS = 6 * 3_600_000;

/** A viewer's badges may follow their entry by a few seconds, in a second message. */
const LATE_BADGES_MS = 20_000;

interface Greeting {
  at: number;
  ruleId: string;
  uuTien: number;
}

const greetingKey = ({ id, userId, ten }: ViewerInfo): string => chuanId(id) || userId || ten;

const khoaNguoi = ({ id, userId, ten }: ViewerInfo): string => userId || chuanId(id) || ten;

const levelKey = (viewer: ViewerInfo, level: number): string => `${khoaNguoi(viewer)}|${level}`;

export class ViewerMemory {
  private readonly daChao = new BoundedMap<string, Greeting>(5000);
  private readonly daLenCap = new BoundedMap<string, number>(3000);
  private readonly capDaThay = new BoundedMap<string, number>(5000);

  mayGreet(viewer: ViewerInfo, greeting: Greeting, pauseMs: number): boolean {
    const last = this.daChao.get(greetingKey(viewer));
    if (!last || greeting.at - last.at >= pauseMs) return true;
    const isBetter = greeting.ruleId !== last.ruleId && greeting.uuTien > last.uuTien;
    return isBetter && greeting.at - last.at < LATE_BADGES_MS;
  }

  noteGreeting(viewer: ViewerInfo, greeting: Greeting): void {
    this.daChao.set(greetingKey(viewer), greeting);
  }

  noteLevel(viewer: ViewerInfo, level: number): void {
    if (level > 0) this.capDaThay.set(khoaNguoi(viewer), level);
  }

  /** The level that a viewer rose from: as reported, else as last seen, else one less. */
  levelBefore(viewer: ViewerInfo, level: number, reported: number | undefined): number {
    if (level === 1) return 0;
    const seen = this.capDaThay.get(khoaNguoi(viewer)) ?? level;
    return soNguyen(reported, 1, level - 1, Math.min(seen, level - 1));
  }

  /** One level-up is reported by up to two kinds of message. */
  wasCongratulated(viewer: ViewerInfo, level: number, now: number): boolean {
    return now - (this.daLenCap.get(levelKey(viewer, level)) ?? -Infinity) < NHO_LEN_CAP_MS;
  }

  noteCongratulation(viewer: ViewerInfo, level: number, now: number): void {
    this.daLenCap.set(levelKey(viewer, level), now);
  }
}
