// The one place that knows the room's wire format: frame bytes in, plain records out.
import { gunzipSync } from 'node:zlib';
import { legible } from '../../common/clean.ts';
import { nguoiTrongChu } from './nguoi-xem.ts';
import { bytes, flag, id, int32, int64, list, map, message, text } from './protobuf-record.ts';
import type {
  BarrageMessage,
  ChatMessage,
  GiftMessage,
  LikeMessage,
  MemberMessage,
  WebcastBadge,
  WebcastGift,
  WebcastHandlers,
  WebcastImage,
  WebcastText,
  WebcastUser,
} from './webcast-records.ts';

/** One entry of a frame, its own content not decoded yet. */
export interface RoomMessage {
  method?: string;
  /**
   * Still encoded; which decoder fits depends on `method`, and deliver chooses it.
   */
  payload?: Uint8Array;
  msgId?: string;
  /** Replayed to a fresh socket so that the page can catch up. */
  isHistory?: boolean;
}

/**
 * Here and below each entry pairs a protobuf field number with the way to read its value. The
 * numbers are the wire's, the keys are those of the record type; a wrong number reads another
 * field. The decoders are built while the module loads, so each must stand below those it uses.
 */
const pushFrame = message<{ payloadType?: string; payload?: Uint8Array }>({
  payloadType: [7, text],
  payload: [8, bytes],
});
const roomMessage = message<RoomMessage>({
  method: [1, text],
  payload: [2, bytes],
  msgId: [3, id],
  isHistory: [6, flag],
});
const fetchResult = message<{ messages?: RoomMessage[] }>({ messages: [1, list(roomMessage)] });

/** Chosen by a viewer. */
const name: typeof text = { ...text, read: reader => legible(reader.string()) || undefined };

const image = message<WebcastImage>({ urlList: [1, list(text)], uri: [2, text] });

/**
 * The two texts in a badge are numbered differently: key and pattern are 2 and 3 under `text`, but
 * 1 and 2 under `combine`. They cannot share one decoder.
 */
const badge = message<WebcastBadge>({
  displayType: [1, int32],
  sceneType: [3, int32],
  privilegeLogExtra: [12, message({ privilegeId: [2, text], level: [5, text] })],
  image: [20, message({ image: [2, image] })],
  text: [21, message({ key: [2, text], defaultPattern: [3, text] })],
  str: [22, message({ str: [2, text] })],
  combine: [
    23,
    message({
      icon: [2, image],
      text: [3, message({ key: [1, text], defaultPattern: [2, text] })],
      str: [4, text],
    }),
  ],
});

/** The fan-club log shall show whether TikTok sends the thresholds of the levels. */
const FOR_STUDY = { keepNumbers: true };

/**
 * Shared by all messages that carry a person. The nickname and the club names pass through `name`,
 * so one with nothing legible in it is absent, not empty; displayId is taken as sent.
 */
const user = message<WebcastUser>({
  id: [1, id],
  nickname: [3, name],
  avatarThumb: [9, image],
  avatarMedium: [10, image],
  avatarLarge: [11, image],
  badgeImageList: [21, list(image)],
  payGrade: [23, message({ level: [6, int32] })],
  fansClub: [
    24,
    message({
      data: [
        1,
        message(
          {
            clubName: [1, name],
            level: [2, int32],
            badge: [4, message({ icons: [1, map(image)] })],
          },
          FOR_STUDY,
        ),
      ],
    }),
  ],
  realTimeIcons: [29, list(image)],
  newRealTimeIcons: [30, list(image)],
  displayId: [38, text],
  mediaBadgeImageList: [57, list(image)],
  subscribeInfo: [
    63,
    message({
      badge: [3, message({ originImg: [3, image], previewImg: [4, image] })],
      isSubscribedToAnchor: [7, flag],
    }),
  ],
  badgeList: [64, list(badge)],
  fansClubInfo: [
    66,
    message(
      { fansLevel: [2, int32], fansScore: [3, int64], badge: [4, image], clubName: [6, name] },
      FOR_STUDY,
    ),
  ],
  idStr: [1028, text],
});

/**
 * Unlike the display text in `common`, this one keeps the pieces, because a barrage may name its
 * viewer only there.
 */
const roomText = message<WebcastText>({
  key: [1, text],
  defaultPattern: [2, text],
  pieces: [4, list(message({ stringValue: [11, text], userValue: [21, message({ user: [1, user] })] }))],
});
const common = message({
  displayText: [8, message<WebcastText>({ key: [1, text], defaultPattern: [2, text] })],
});

/**
 * The gift's id can come twice: as field 2 of the message and as field 5 of the nested gift.
 * Either may be absent.
 */
const gift = message<GiftMessage>({
  giftId: [2, id],
  repeatCount: [5, int32],
  user: [7, user],
  toUser: [8, user],
  repeatEnd: [9, int32],
  groupId: [11, id],
  gift: [
    15,
    message<WebcastGift>({
      image: [1, image],
      id: [5, id],
      combo: [10, flag],
      type: [11, int32],
      diamondCount: [12, int32],
      name: [16, text],
      icon: [21, image],
    }),
  ],
});
/**
 * The batch is an int32, the running total of the room an int64.
 */
const like = message<LikeMessage>({ count: [2, int32], total: [3, int64], user: [5, user] });
const chat = message<ChatMessage>({ user: [2, user], comment: [3, text] });
const member = message<MemberMessage>({ common: [1, common], user: [2, user], action: [10, int32] });
/**
 * The action is field 4 here but field 10 in a member message.
 */
const social = message<{ common?: { displayText?: WebcastText }; user?: WebcastUser; action?: number }>({
  common: [1, common],
  user: [2, user],
  action: [4, int32],
});
/**
 * One shape for both level-up parameters of a barrage, fields 100 and 101.
 */
const grade = message<{ currentGrade?: number; user?: WebcastUser }>({
  currentGrade: [1, int32],
  user: [4, user],
});
const barrage = message<BarrageMessage>({
  common: [1, common],
  msgType: [3, int32],
  content: [5, roomText],
  commonBarrageContent: [24, roomText],
  user: [50, user],
  userGradeParam: [100, grade],
  fansLevelParam: [101, grade],
});

/**
 * Compression is told by the first two bytes of the payload itself. Plain protobuf cannot begin
 * with 0x1f: that would be field 3 with wire type 7, which does not exist. An empty payload counts
 * as plain.
 */
const isGzip = (data: Uint8Array) => data[0] === 0x1f && data[1] === 0x8b;

/** The room messages of one frame, in order; null for a heartbeat or an acknowledgement. */
export function readFrame(frame: Uint8Array): RoomMessage[] | null {
  // A "msg" frame that holds no messages gives an empty list, not null, so the caller can tell it
  // from a heartbeat. Damaged gzip data throws, and the caller has to catch it.
  const { payloadType, payload } = pushFrame.decode(frame);
  if (payloadType !== 'msg' || !payload) return null;
  return fetchResult.decode(isGzip(payload) ? gunzipSync(payload) : payload).messages ?? [];
}

/**
 * The text key outranks the action number: a key with "share" and action 1 is a share. The number
 * decides only when the key has neither word; anything else gives null and is dropped. The
 * comparison is case-sensitive.
 */
function socialKind(key: string, action: number | undefined): 'follow' | 'share' | null {
  if (key.includes('follow')) return 'follow';
  if (key.includes('share')) return 'share';
  if (action === 1) return 'follow';
  return action === 3 ? 'share' : null;
}

function isNewSuperFan({ content, commonBarrageContent }: BarrageMessage): boolean {
  // The space keeps a match from forming across the end of one key and the start of the other.
  const keys = `${content?.key ?? ''} ${commonBarrageContent?.key ?? ''}`.toLowerCase();
  // The second key contains the first, so the first test alone would accept it too. If either text
  // carries it, the barrage is not counted as a new Super Fan.
  return keys.includes('ttlive_superfan') && !keys.includes('ttlive_superfan_commentnotif_superfanjoined');
}

/**
 * Keyed by the method name on the wire. With a Map, a name such as "constructor" finds nothing, as
 * it would not in a plain object.
 */
const kinds = new Map<string, (payload: Uint8Array, to: WebcastHandlers) => void>([
  [
    'WebcastGiftMessage',
    (payload, to) => {
      const record = gift.decode(payload);
      if (record.giftId || record.user) to.gift(record); // empty ones occur
    },
  ],
  ['WebcastMemberMessage', (payload, to) => to.member(member.decode(payload))],
  [
    'WebcastBarrageMessage',
    (payload, to) => {
      const record = barrage.decode(payload);
      // The user field comes first, then the person named in the texts; if neither has one, the
      // handler gets an undefined user. The same barrage still goes on to the barrage handler, so
      // one message can cause two calls, superFan first.
      if (isNewSuperFan(record))
        to.superFan({ user: record.user ?? nguoiTrongChu(record.content, record.commonBarrageContent) });
      to.barrage(record);
    },
  ],
  ['WebcastChatMessage', (payload, to) => to.chat(chat.decode(payload))],
  ['WebcastLikeMessage', (payload, to) => to.like(like.decode(payload))],
  [
    'WebcastSocialMessage',
    (payload, to) => {
      const record = social.decode(payload);
      const kind = socialKind(record.common?.displayText?.key ?? '', record.action);
      // The kind is also the name of the handler method; calling it through `to` keeps its `this`.
      if (kind) to[kind](record);
    },
  ],
]);

/** Decodes one message and hands it to the handler of its kind; kinds that nobody needs stay undecoded. */
export function deliver({ method = '', payload }: RoomMessage, to: WebcastHandlers): void {
  // A message without a payload or with an unknown method is passed over silently. Errors from
  // decoding or from the handler reach the caller.
  if (payload) kinds.get(method)?.(payload, to);
}
