import type { EventChannel } from '../core/event-channel.ts';
import { standingOf } from '../core/page-standing.ts';
import { trangTrongPhong } from './rooms.ts';

/** The pages of a room that were sent one clip or sound, and whose word about it counts. */
export class Players {
  private readonly io: EventChannel;
  private readonly channelId: number | null;
  /** True while the page plays. */
  private readonly pages: Map<string, boolean>;

  constructor(io: EventChannel, channelId: number | null, pages = trangTrongPhong(io, channelId)) {
    this.io = io;
    this.channelId = channelId;
    this.pages = new Map(pages.map(page => [page, true]));
  }

  /** Nobody is left who could play it. */
  get areGone(): boolean {
    return this.living().length === 0;
  }

  add(...pages: string[]): void {
    for (const page of pages) this.pages.set(page, true);
  }

  /** Who cannot play takes only itself off. */
  drop(page: string): void {
    this.pages.set(page, false);
  }

  highest(): string[] {
    return this.living().filter(page => this.heeds(page));
  }

  /** Of those who play, the highest are heard. Where none does, anybody is. */
  heeds(page: string): boolean {
    const living = this.living();
    if (living.length === 0) return true;
    return living.includes(page) && living.every(other => this.standing(other) <= this.standing(page));
  }

  /** A page is through with it; true when it is over for all. */
  finish(page: string): boolean {
    const isOver = this.heeds(page);
    this.drop(page);
    return isOver;
  }

  /** Whether a page that comes should have it: it stands higher than all who play, and was not sent it yet. */
  lacks(page: string): boolean {
    const living = this.living();
    return !this.pages.has(page) && living.every(other => this.standing(other) < this.standing(page));
  }

  private living(): string[] {
    return trangTrongPhong(this.io, this.channelId).filter(page => this.pages.get(page));
  }

  private standing(page: string): number {
    return standingOf(this.io.sockets.sockets.get(page)?.data ?? {});
  }
}
