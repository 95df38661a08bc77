import type { EventChannel } from '../core/event-channel.ts';
import { type PagePlace, standingOf } from '../core/page-standing.ts';
import { trangTrongPhong } from './rooms.ts';

/** Who has failed while hidden, and given up, is "unseen": it may play once it is shown. */
type Part = 'plays' | 'failed' | 'unseen' | 'over';

/** The pages of a room that were sent one clip or sound, and whose word about it counts. */
export class Players {
  private readonly io: EventChannel;
  private readonly channelId: number | null;
  private readonly pages: Map<string, Part>;

  constructor(io: EventChannel, channelId: number | null, pages = trangTrongPhong(io, channelId)) {
    this.io = io;
    this.channelId = channelId;
    this.pages = new Map(pages.map(page => [page, 'plays']));
  }

  /** Nobody is left who could play it. */
  get areGone(): boolean {
    return this.living().length === 0;
  }

  add(...pages: string[]): void {
    for (const page of pages) this.pages.set(page, 'plays');
  }

  /** Who cannot play takes only itself off. */
  drop(page: string): void {
    this.pages.set(page, 'failed');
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

  hasFailed(page: string): boolean {
    return this.pages.get(page) === 'failed';
  }

  /** A page is through with it; true when it is over for all. */
  finish(page: string): boolean {
    const isOver = this.heeds(page);
    const isUnseen = this.hasFailed(page) && this.place(page).isHidden;
    this.pages.set(page, isUnseen ? 'unseen' : 'over');
    return isOver;
  }

  /** Whether a page that comes should have it: it stands higher than all who play, and had no chance to play it yet. */
  lacks(page: string): boolean {
    const part = this.pages.get(page);
    const hadNoChance = !part || (part === 'unseen' && !this.place(page).isHidden);
    return hadNoChance && this.living().every(other => this.standing(other) < this.standing(page));
  }

  private living(): string[] {
    return trangTrongPhong(this.io, this.channelId).filter(page => this.pages.get(page) === 'plays');
  }

  private standing(page: string): number {
    return standingOf(this.place(page));
  }

  private place(page: string): PagePlace {
    return this.io.sockets.sockets.get(page)?.data ?? {};
  }
}
