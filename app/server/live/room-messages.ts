// The frame side of the reader: frames of the room's websocket in, reader events out.
import type { EventEmitter } from 'node:events';
import { type Clock, systemClock } from '../../common/clock.ts';
import type { LiveEventType, ReaderEvents } from '../../types/live.ts';
import { BoundedMap } from '../core/bounded-map.ts';
import { GiftMessages } from './gift-messages.ts';
import { avatarUrl, userKey, userLabel } from './nguoi-xem.ts';
import { carefulEmit, type ReaderEmit } from './reader-emit.ts';
import { RoomEntries } from './room-entries.ts';
import { RoomOwners } from './room-owner.ts';
import { ViewerBook } from './viewer-book.ts';
import { deliver, type RoomMessage, readFrame } from './webcast.ts';
import type { ChatMessage, LikeMessage, ViewerMessage, WebcastHandlers } from './webcast-records.ts';

const TRAN_NHO_MSG_ID = 5_000;
/** A room in which this many frames in a row make no sense speaks another language than ours. */
const KHUNG_HONG_LIEN_TIEP = 50;

/** One websocket frame as the DevTools network event gives it: base64 for opcode 2, else text. */
export interface WebsocketFrame {
  opcode: number;
  payloadData: string;
}

export interface RoomMessagesOptions {
  /** The streamer being read, or null. */
  username: () => string | null;
  /** The room cannot be read at all; one unreadable message or frame never counts. */
  onError: (error: Error) => void;
  /** After that error a message frame was read after all. */
  onRecovery?: () => void;
  clock?: Clock;
}

export class RoomMessages {
  private readonly events: EventEmitter<ReaderEvents>;
  private readonly emit: ReaderEmit;
  private readonly msgIdDaXem = new BoundedMap<string, true>(TRAN_NHO_MSG_ID);
  private readonly viewers: ViewerBook;
  private readonly owners: RoomOwners;
  private readonly gifts: GiftMessages;
  private readonly handlers: WebcastHandlers;
  private readonly onError: RoomMessagesOptions['onError'];
  private readonly onRecovery: RoomMessagesOptions['onRecovery'];
  private khungHong = 0;

  constructor(events: EventEmitter<ReaderEvents>, options: RoomMessagesOptions) {
    const { username, clock = systemClock } = options;
    this.events = events;
    this.emit = carefulEmit(events);
    this.onError = options.onError;
    this.onRecovery = options.onRecovery;
    this.viewers = new ViewerBook(this.emit);
    this.owners = new RoomOwners(username, this.emit);
    this.gifts = new GiftMessages(this.viewers, this.owners, clock, this.emit);
    const entries = new RoomEntries(this.viewers, clock, this.emit);
    this.handlers = {
      gift: message => this.gifts.handle(message),
      member: message => entries.member(message),
      barrage: message => entries.barrage(message),
      chat: message => this.chat(message),
      like: message => this.like(message),
      follow: message => this.viewerEvent('follow', message),
      share: message => this.viewerEvent('share', message),
      superFan: message => this.superFan(message),
    };
  }

  /** Handles the whole frame before it returns, so frames keep their order. Never throws. */
  handleFrame({ opcode, payloadData }: WebsocketFrame): void {
    this.gifts.streaks.frame();
    const frame = Buffer.from(payloadData, opcode === 2 ? 'base64' : 'utf8');
    for (const message of this.locTinMoi(this.messagesOf(frame))) {
      try {
        deliver(message, this.handlers);
      } catch (error) {
        console.error(`[${message.method}]`, error); // the next message may be somebody's gift
      }
    }
  }

  /** The body of the LIVE page's own gift list: names, prices and which gifts streak. */
  learnGiftList(body: unknown): void {
    this.gifts.learnGiftList(body);
  }

  /** The texts of the LIVE page's data blocks, in which the room's owner stands. */
  docChuPhongTuTrang(username: string, dataBlocks: string[]): void {
    this.owners.docChuPhongTuTrang(username, dataBlocks);
  }

  /** Counts the streaks that still wait for their end. */
  endStreaks(): void {
    this.gifts.streaks.closeAll();
  }

  /** Forgets what belongs to one session: running streaks, group counts, the page's gift names. */
  resetSession(): void {
    this.gifts.reset();
  }

  /** A new connection, whose frames have yet to show whether they can be read. */
  resume(): void {
    this.khungHong = 0;
  }

  private messagesOf(frame: Uint8Array): RoomMessage[] {
    try {
      const messages = readFrame(frame);
      if (!messages) return []; // heartbeats are the same in every language
      if (this.khungHong >= KHUNG_HONG_LIEN_TIEP) this.onRecovery?.();
      this.khungHong = 0;
      return messages;
    } catch {
      this.khungHong += 1;
      if (this.khungHong === KHUNG_HONG_LIEN_TIEP) this.onError(new Error('Không đọc được tin của TikTok'));
      return [];
    }
  }

  /** Sockets repeat messages, above all after a reconnect; each is taken once, and history never. */
  private locTinMoi(messages: RoomMessage[]): RoomMessage[] {
    return messages.filter(({ msgId, isHistory }) => {
      if (isHistory || (msgId && this.msgIdDaXem.has(msgId))) return false;
      if (msgId) this.msgIdDaXem.set(msgId, true);
      return true;
    });
  }

  private chat({ user, comment }: ChatMessage): void {
    if (user) this.viewers.theoDoiCapTimDoi(user);
    if (!comment || this.events.listenerCount('binh-luan') === 0) return;
    this.emit('binh-luan', {
      text: comment,
      uniqueId: user?.displayId ?? user?.uniqueId ?? null,
      userId: user?.id ?? null,
      ten: userLabel(user),
      avatar: avatarUrl(user),
    });
  }

  private like({ user, total, totalLikeCount, count = 0 }: LikeMessage): void {
    if (user) this.viewers.theoDoiCapTimDoi(user);
    this.emit('event', {
      type: 'like',
      value: total ?? totalLikeCount ?? 0,
      user: userLabel(user),
      meta: {
        userId: user?.id ?? null,
        likeCount: count,
        avatar: avatarUrl(user),
        ...this.viewers.metaNguoiChoi(user),
      },
    });
  }

  private viewerEvent(type: LiveEventType, { user }: ViewerMessage): void {
    if (user) this.viewers.theoDoiCapTimDoi(user);
    this.emit('event', {
      type,
      value: null,
      user: userLabel(user),
      meta: this.viewers.metaNguoiChoi(user),
    });
  }

  private superFan({ user }: ViewerMessage): void {
    if (user) this.viewers.ghiSuperFan(userKey(user));
    this.emit('event', {
      type: 'subscribe',
      value: null,
      user: userLabel(user),
      meta: { ...this.viewers.metaNguoiChoi(user), superFan: true },
    });
  }
}
