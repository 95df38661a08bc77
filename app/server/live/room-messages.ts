// The frame side of the reader: frames of the room's websocket in, reader events out.
import type { EventEmitter } from 'node:events';
import type { ReaderEvents } from '../../types/live.ts';

/** One websocket frame as the DevTools network event gives it: base64 for opcode 2, else text. */
export interface WebsocketFrame {
  opcode: number;
  payloadData: string;
}

export interface RoomMessagesOptions {
  /** The streamer being read, or null. */
  username: () => string | null;
  /** A decoder that cannot work at all; one unreadable message never counts. */
  onError: (error: unknown) => void;
}

export class RoomMessages {
  protected readonly events: EventEmitter<ReaderEvents>;
  protected readonly options: RoomMessagesOptions;

  constructor(events: EventEmitter<ReaderEvents>, options: RoomMessagesOptions) {
    this.events = events;
    this.options = options;
  }

  /** Never rejects; frames are handled strictly in the order of the calls. */
  async handleFrame(_frame: WebsocketFrame): Promise<void> {}

  /** The body of the LIVE page's own gift list: names, prices and which gifts streak. */
  learnGiftList(_body: unknown): void {}

  /** The texts of the LIVE page's data blocks, in which the room's owner stands. */
  docChuPhongTuTrang(_username: string, _dataBlocks: string[]): void {}

  /** Forgets what belongs to one session: running streaks, group counts, the page's gift names. */
  resetSession(): void {}
}
