// What a busy LIVE room says: messages of every kind, from some thousands of viewers.
import {
  chat,
  follow,
  frame,
  GIFTS,
  gift,
  like,
  member,
  type RoomMessage,
  share,
  type Viewer,
} from '../../tests/stand-ins/webcast-frames.ts';

const VIEWERS = 3000;
/** Likes and comments come in small bundles. */
const MESSAGES_IN_FRAME = 10;

/** The real room signs every picture address and gives it from three hosts. */
const pictures = (path: string): string[] =>
  ['p16-sign-sg', 'p19-sign-sg', 'p9-sign-sg'].map(
    host =>
      `https://${host}.tiktokcdn.com/${path}?lk3s=a5d48078&nonce=48213&refresh_token=0f3e9c1b7d5a4e6288c1d0a7&x-expires=1798329600&x-signature=Zk3vQ1m8T0aXw2Lr7BpYd5NhCjE%3D&shp=a5d48078&shcp=fdd36af4`,
  );

export const viewer = (number: number): Viewer => ({
  id: String(7_000_000_000_000_000_000n + BigInt(number)),
  nickname: `Viewer ${number}`,
  displayId: `viewer${number}`,
  avatar: pictures(`tos-alisg-avt-0068/${number}~tplv-tiktokx-cropcenter:100:100.webp`),
  badgeIcon: pictures('webcast-va/grade_badge_icon_lite_lv10_v1.png~tplv-obj.image'),
  gifterLevel: number % 30,
  ...(number % 4 === 0 && { fanClubLevel: 1 + (number % 20) }),
});

let said = 0;
let gifts = 0;

/** In ninety messages: 40 entries, 24 likes, 23 comments, and as few follows and shares as in recorded rooms. */
export function talk(likesOfRoom = said): RoomMessage {
  said += 1;
  const from = viewer((said * 7919) % VIEWERS);
  const kind = (said * 37) % 90;
  if (kind < 24) return like(from, 15, likesOfRoom);
  if (kind < 47) return chat(from, `Chúc cả nhà buổi tối vui vẻ ${said}`);
  if (kind < 87) return member(from);
  return kind < 89 ? follow(from) : share(from);
}

/** Nearly all gifts are streaks of one rose: a press and the end. */
function nextGift(): RoomMessage {
  gifts += 1;
  const from = viewer(Math.floor(gifts / 2) % VIEWERS);
  if (gifts % 10 === 0) return gift(from, GIFTS.galaxy);
  return gift(from, GIFTS.rose, { groupId: Math.floor(gifts / 2) + 1, end: gifts % 2 === 1 });
}

/** A frame as the browser hands it over: base64 text. */
export const asText = (messages: RoomMessage[]): string =>
  Buffer.from(frame(messages, { gzip: true })).toString('base64');

export const busyFrames = (messages: number): string[] =>
  Array.from({ length: messages / MESSAGES_IN_FRAME }, () =>
    asText(Array.from({ length: MESSAGES_IN_FRAME }, (_, i) => (i === 0 ? nextGift() : talk()))),
  );
