import type { Clock } from '../../common/clock.ts';
import type { LiveEvent, LiveEventMeta } from '../../types/live.ts';
import { extractGifts, findGiftArray, giftIdIn, noiChuoi, pickImage } from '../gifts/gift-catalog.ts';
import { TEN_VIET } from '../gifts/gift-names.ts';
import { gifts } from '../store/index.ts';
import { ghiSoQua } from './diagnostic-logs.ts';
import { GiftStreaks } from './gift-streaks.ts';
import { avatarUrl, docNguoiXem, userLabel } from './nguoi-xem.ts';
import type { ReaderEmit } from './reader-emit.ts';
import type { RoomOwners } from './room-owner.ts';
import type { ViewerBook } from './viewer-book.ts';
import type { GiftMessage, WebcastUser } from './webcast-records.ts';

/** By this gift a viewer joins the room's fan club. */
const HEART_ME = { id: '7934', name: /^heart\s*me$/i };

const countOf = (data: GiftMessage): number => Math.max(1, data.repeatCount ?? 1);

const streakKey = ({ user, giftId = '', groupId = '' }: GiftMessage): string =>
  [user?.id ?? userLabel(user), giftId, groupId].join('|');

const giftLine = (data: GiftMessage, noi: boolean | null) => ({
  qua: data.giftId ?? '',
  ten: data.gift?.name,
  xu: data.gift?.diamondCount,
  nguoi: data.user?.nickname,
  id: data.user?.displayId ?? data.user?.uniqueId,
  dem: data.repeatCount ?? 0,
  het: data.repeatEnd ? 1 : 0,
  nhom: data.groupId,
  noi,
  toi: data.toUser?.displayId ?? data.toUser?.uniqueId,
});

/** Turns gift messages into counted gifts and, while a streak runs, into its steps. */
export class GiftMessages {
  readonly streaks: GiftStreaks;
  private readonly giftNamesById = new Map<string, string>();
  private readonly giftNoiChuoiById = new Map<string, boolean>();
  /** Gifts whose messages have already filled the catalogue. */
  private readonly quaDaKiem = new Set<string>();
  private readonly viewers: ViewerBook;
  private readonly owners: RoomOwners;
  private readonly emit: ReaderEmit;

  constructor(viewers: ViewerBook, owners: RoomOwners, clock: Clock, emit: ReaderEmit) {
    this.viewers = viewers;
    this.owners = owners;
    this.emit = emit;
    this.streaks = new GiftStreaks(clock, gift => emit('event', gift));
  }

  /** The LIVE page's own gift list: names, prices, pictures, and which gifts streak. */
  learnGiftList(body: unknown): void {
    const catalogue = extractGifts(body);
    for (const { id, name } of catalogue) this.giftNamesById.set(id, name);
    for (const gift of findGiftArray(body)) {
      const id = giftIdIn(gift);
      const streaks = noiChuoi(gift);
      if (id !== undefined && streaks !== null) this.giftNoiChuoiById.set(String(id), streaks);
    }
    this.fillCatalogue(() => gifts.upsertMany(catalogue) > 0);
  }

  handle(data: GiftMessage): void {
    const { giftId = '', user, toUser, repeatEnd } = data;
    const streaks = this.isStreakable(data, giftId);
    if (repeatEnd && giftId) this.giftNoiChuoiById.set(giftId, true);
    this.khoQuaTuKhungTin(data, giftId);
    if (toUser) this.owners.ganChuPhong(toUser, 'qua');
    if (user) {
      this.noticeJoin(data, user); // needs the level that was known before this message
      this.viewers.theoDoiCapTimDoi(user);
    }
    if (streaks && !repeatEnd) this.step(data);
    else this.count(data, streaks);
  }

  reset(): void {
    this.streaks.reset();
    this.giftNamesById.clear();
    this.giftNoiChuoiById.clear();
    this.quaDaKiem.clear();
  }

  private isStreakable(data: GiftMessage, giftId: string): boolean | null {
    if (this.streaks.isCountedByGroup(streakKey(data))) return false;
    return noiChuoi(data.gift) ?? noiChuoi(data.giftDetails) ?? this.giftNoiChuoiById.get(giftId) ?? null;
  }

  /** A press of a running streak: its effects start now, but it is counted when the streak ends. */
  private step(data: GiftMessage): void {
    const khoa = streakKey(data);
    const streak = this.streaks.streakOf(khoa, countOf(data));
    const step = this.giftEvent(data, { repeatCount: countOf(data), chuoi: khoa, ...streak });
    ghiSoQua({ ...giftLine(data, true), xuLy: 'giua-chuoi' });
    this.emit('combo-buoc', step);
    // The closing event keeps what the listeners added to the step.
    this.streaks.choTinChot(khoa, step, streak);
  }

  private count(data: GiftMessage, streaks: boolean | null): void {
    const khoa = streakKey(data);
    const counted = streaks
      ? { chuoi: khoa, ...this.streaks.nhanTinChot(khoa, countOf(data)) }
      : { repeatCount: this.demQuaRoi(data, khoa) };
    ghiSoQua({ ...giftLine(data, streaks), xuLy: 'dem', soMoi: counted.repeatCount });
    if (counted.repeatCount > 0) this.emit('event', this.giftEvent(data, counted));
  }

  /** Without a group a repeat and a new gift look alike, and losing a real gift is worse than counting one twice. */
  private demQuaRoi(data: GiftMessage, khoa: string): number {
    return data.groupId
      ? this.streaks.demQuaRoi(khoa, countOf(data), Boolean(data.repeatEnd))
      : countOf(data);
  }

  private giftEvent(data: GiftMessage, counted: LiveEventMeta): LiveEvent {
    const { giftId = '', gift, giftDetails, user } = data;
    const { capTimDoi = 0, superFan = false } = this.viewers.metaNguoiChoi(user);
    return {
      type: 'gift',
      value:
        TEN_VIET[giftId] ?? this.giftNamesById.get(giftId) ?? gift?.name ?? giftDetails?.giftName ?? giftId,
      user: userLabel(user),
      meta: {
        giftId,
        avatar: avatarUrl(user),
        userId: user?.id ?? null,
        uniqueId: user?.displayId ?? user?.uniqueId ?? null,
        capTimDoi,
        superFan,
        ...counted,
      },
    };
  }

  /** Event, regional and new gifts are missing from the page's list; their first message fills the catalogue. */
  private khoQuaTuKhungTin(data: GiftMessage, giftId: string): void {
    if (!giftId || this.quaDaKiem.has(giftId)) return;
    const record = data.gift ?? data.giftDetails;
    const image = pickImage(record);
    const name = this.giftNamesById.get(giftId) ?? record?.name ?? record?.giftName;
    if (!image || !name) return; // a later message may still carry them
    this.quaDaKiem.add(giftId);
    const price = record?.diamondCount ?? record?.diamond_count ?? null;
    this.fillCatalogue(() =>
      gifts.themNeuThieu({ id: giftId, name, diamond_count: price, image_url: image }),
    );
  }

  private fillCatalogue(isNews: () => boolean): void {
    try {
      if (isNews()) this.emit('gifts-updated', { count: gifts.count() });
    } catch (error) {
      console.error('[gift-catalog]', error); // the gifts themselves still count
    }
  }

  private noticeJoin({ giftId, gift }: GiftMessage, user: WebcastUser): void {
    if (giftId !== HEART_ME.id && !HEART_ME.name.test(gift?.name ?? '')) return;
    const nx = docNguoiXem(user);
    // The message may already carry the badge of level 1.
    if (nx.capTimDoi > 1 || this.viewers.capTimDoi(user) > 0) return;
    this.emit('len-cap-tim-doi', { nx: { ...nx, capTimDoi: 1 }, capMoi: 1, capCu: 0 });
  }
}
