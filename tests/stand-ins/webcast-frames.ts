// Writes binary frames as a LIVE room's socket sends them, for the stand-in room and for tests:
//   frame([giftStep(lan, rose, 1, group), like(minh, 15)], { gzip: true })
import { gzipSync } from 'node:zlib';
import { BinaryWriter, WireType } from '@bufbuild/protobuf/wire';

export interface Viewer {
  id: string;
  nickname?: string;
  /** The @ID without "@". */
  displayId?: string;
  /** One address or the several of the real room. */
  avatar?: string | string[];
  /** Addresses of the picture on a level badge. */
  badgeIcon?: string[];
  gifterLevel?: number;
  fanClubLevel?: number;
  superFan?: boolean;
  guardian?: boolean;
}

export interface Gift {
  id: number;
  name?: string;
  diamonds?: number;
  /** Every press of a running streak brings a message of its own. */
  streaks?: boolean;
  image?: string;
}

export const LAN: Viewer = { id: '7000000000000000001', nickname: 'Lan', displayId: 'lan.test' };

export const GIFTS = {
  rose: { id: 5655, name: 'Rose', diamonds: 1, streaks: true },
  heartMe: { id: 7934, name: 'Heart Me', diamonds: 1 },
  galaxy: { id: 11046, name: 'Galaxy', diamonds: 1000 },
} satisfies Record<string, Gift>;

interface MessageOptions {
  /** A number of its own unless given; "0" sends none. */
  msgId?: string | bigint;
  isHistory?: boolean;
}

export interface RoomMessage {
  method: string;
  payload: Uint8Array;
  msgId: bigint;
  isHistory: boolean;
}

type Value = number | bigint | boolean | string | Uint8Array | undefined;

/** A protobuf message from its fields by number; defaults are left out, as on the real wire. */
export function fields(values: Record<number, Value | Value[]>): Uint8Array {
  const writer = new BinaryWriter();
  for (const [number, entry] of Object.entries(values)) {
    for (const value of Array.isArray(entry) ? entry : [entry]) {
      if (!value) continue;
      if (typeof value === 'string') writer.tag(Number(number), WireType.LengthDelimited).string(value);
      else if (value instanceof Uint8Array) writer.tag(Number(number), WireType.LengthDelimited).bytes(value);
      else writer.tag(Number(number), WireType.Varint).int64(BigInt(value));
    }
  }
  return writer.finish();
}

const image = (address: string | string[] | undefined) => address && fields({ 1: address });

const levelBadge = (scene: number, level: number | undefined, icon: string[] | undefined) =>
  level &&
  fields({
    3: scene,
    12: fields({ 5: String(level) }),
    23: icon && fields({ 2: image(icon), 4: String(level) }),
  });

const titleBadge = (scene: number, uri: string, worn: boolean | undefined) =>
  worn && fields({ 1: 1, 3: scene, 12: fields({ 2: `7${scene}` }), 20: fields({ 2: fields({ 2: uri }) }) });

export function user(viewer: Viewer): Uint8Array {
  return fields({
    1: BigInt(viewer.id),
    3: viewer.nickname,
    9: image(viewer.avatar),
    38: viewer.displayId,
    64: [
      levelBadge(8, viewer.gifterLevel, viewer.badgeIcon),
      levelBadge(10, viewer.fanClubLevel, viewer.badgeIcon),
      titleBadge(4, 'webcast-va/sub_badge.png', viewer.superFan),
      titleBadge(6, 'webcast-va/guardian.png', viewer.guardian),
    ],
  });
}

const giftDetails = (gift: Gift) =>
  fields({
    1: image(gift.image),
    5: gift.id,
    11: gift.streaks ? 1 : 2,
    12: gift.diamonds,
    16: gift.name,
  });

let lastMessageId = 7_400_000_000_000_000_000n;

/** Any message by its method name; `content` holds its fields from number 2 on. */
export function message(
  method: string,
  content: Parameters<typeof fields>[0],
  { msgId, isHistory = false }: MessageOptions = {},
  displayKey?: string,
): RoomMessage {
  const id = msgId === undefined ? ++lastMessageId : BigInt(msgId);
  const common = fields({ 1: method, 2: id, 8: displayKey && fields({ 1: displayKey }) });
  return { method, payload: fields({ 1: common, ...content }), msgId: id, isHistory };
}

export interface GiftPress extends MessageOptions {
  count?: number;
  /** One value for each streak. */
  groupId?: string | number | bigint;
  end?: boolean;
  receiver?: Viewer;
}

/** One gift message: a press of a running streak, the streak's end, or a gift that does not streak. */
export function gift(from: Viewer, kind: Gift, press: GiftPress = {}): RoomMessage {
  return message(
    'WebcastGiftMessage',
    {
      2: kind.id,
      5: press.count ?? 1,
      7: user(from),
      8: press.receiver && user(press.receiver),
      9: press.end,
      11: BigInt(press.groupId ?? 0),
      15: giftDetails(kind),
    },
    press,
  );
}

/** All messages of one streak: the presses 1 to `count`, then the end. */
export function streak(
  from: Viewer,
  kind: Gift,
  count: number,
  groupId: string | number | bigint,
): RoomMessage[] {
  const presses = Array.from({ length: count }, (_, i) => gift(from, kind, { count: i + 1, groupId }));
  return [...presses, gift(from, kind, { count, groupId, end: true })];
}

export const like = (from: Viewer, count: number, total: number, options?: MessageOptions) =>
  message('WebcastLikeMessage', { 2: count, 3: total, 5: user(from) }, options);

export const chat = (from: Viewer, comment: string, options?: MessageOptions) =>
  message('WebcastChatMessage', { 2: user(from), 3: comment }, options);

export const follow = (from: Viewer, options?: MessageOptions) =>
  message('WebcastSocialMessage', { 2: user(from), 4: 1 }, options, 'pm_main_follow_message_viewer_2');

export const share = (from: Viewer, options?: MessageOptions) =>
  message('WebcastSocialMessage', { 2: user(from), 4: 3 }, options, 'pm_mt_guidance_share');

export const member = (from: Viewer, options: MessageOptions & { action?: number; key?: string } = {}) =>
  message(
    'WebcastMemberMessage',
    { 2: user(from), 10: options.action ?? 1 },
    options,
    options.key ?? 'live_room_enter_toast',
  );

export interface Banner extends MessageOptions {
  /** 9: high gifter level enters, 10: fan-club level up, 11: fan-club member enters, 100: general. */
  msgType: number;
  key?: string;
  fanClubLevel?: number;
  gifterLevel?: number;
}

export const barrage = (from: Viewer, banner: Banner) =>
  message(
    'WebcastBarrageMessage',
    {
      3: banner.msgType,
      5: banner.key && fields({ 1: banner.key }),
      50: user(from),
      100: banner.gifterLevel && fields({ 1: banner.gifterLevel }),
      101: banner.fanClubLevel && fields({ 1: banner.fanClubLevel }),
    },
    banner,
  );

export const newSuperFan = (from: Viewer, options?: MessageOptions) =>
  barrage(from, { ...options, msgType: 100, key: 'ttlive_superFan_commentNotif_someoneBecameSuperFan' });

/** One frame of the socket with these messages. */
export function frame(messages: RoomMessage[], { gzip = false } = {}): Uint8Array {
  const result = fields({
    1: messages.map(each => fields({ 1: each.method, 2: each.payload, 3: each.msgId, 6: each.isHistory })),
  });
  return fields({
    5: fields({ 1: 'compress_type', 2: gzip ? 'gzip' : 'none' }),
    6: 'pb',
    7: 'msg',
    8: gzip ? gzipSync(result) : result,
  });
}

export const heartbeat = () => fields({ 6: 'pb', 7: 'hb' });

/** The frame as the browser's DevTools report it. */
export const asDevToolsFrame = (bytes: Uint8Array) => ({
  opcode: 2,
  payloadData: Buffer.from(bytes).toString('base64'),
});
