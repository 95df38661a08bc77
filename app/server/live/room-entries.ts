import type { Clock } from '../../common/clock.ts';
import type { ViewerInfo } from '../../types/live.ts';
import { BoundedMap } from '../core/bounded-map.ts';
import {
  BARRAGE_VAO_CAP_CAO,
  BARRAGE_VAO_TIM_DOI,
  bannerUser,
  docLenCapTimDoi,
  docVaoPhongDacBiet,
} from './banners.ts';
import { ghiTimDoiTho, ghiTinLa, soiHuyHieuLa, soiTin } from './diagnostic-logs.ts';
import { docNguoiXem } from './nguoi-xem.ts';
import type { ReaderEmit } from './reader-emit.ts';
import type { ViewerBook } from './viewer-book.ts';
import type { BarrageMessage, MemberMessage } from './webcast-records.ts';

const NHO_VAO_PHONG_MS = 20_000;
const SO_LUOT_NHO = 2_000;
const EVERYDAY_NOTICE = 3;
/** Every other kind of banner is logged to be studied. */
const KNOWN_BANNERS = [EVERYDAY_NOTICE, BARRAGE_VAO_CAP_CAO, BARRAGE_VAO_TIM_DOI];

interface PassedEntry {
  luc: number;
  capTimDoi: number;
  capTang: number;
  /** Bits: 1 guardian, 2 Super Fan. */
  danhHieu: number;
}

/** Turns plain entries and entrance banners into one `member` event for each entry. */
export class RoomEntries {
  private readonly daVaoGanDay = new BoundedMap<string, PassedEntry>(SO_LUOT_NHO);
  private readonly viewers: ViewerBook;
  private readonly clock: Clock;
  private readonly emit: ReaderEmit;

  constructor(viewers: ViewerBook, clock: Clock, emit: ReaderEmit) {
    this.viewers = viewers;
    this.clock = clock;
    this.emit = emit;
  }

  member(message: MemberMessage): void {
    soiTin('member', message);
    const { action = 1, common, user } = message;
    const key = common?.displayText?.key || 'live_room_enter_toast';
    const isEntry = action === 0 || action === 1;
    if (!isEntry || key !== 'live_room_enter_toast') ghiTinLa('member', message);
    if (!isEntry || !user) return;
    this.viewers.theoDoiCapTimDoi(user);
    soiHuyHieuLa(user);
    const nx = docNguoiXem(user);
    if (nx.superFan) this.viewers.ghiSuperFan(nx.userId ?? '');
    ghiTimDoiTho(user, nx);
    this.phatVaoPhong(nx);
  }

  barrage(message: BarrageMessage): void {
    soiTin('barrage', message);
    const levelUp = docLenCapTimDoi(message);
    if (levelUp) {
      ghiTinLa('barrage', message, { lenCap: levelUp.capMoi });
      this.emit('len-cap-tim-doi', levelUp);
      return;
    }
    const nx = docVaoPhongDacBiet(message);
    if (!KNOWN_BANNERS.includes(message.msgType ?? 0)) ghiTinLa('barrage', message, { nhan: nx !== null });
    if (!nx) return;
    if (nx.superFan) this.viewers.ghiSuperFan(nx.userId ?? '');
    const user = bannerUser(message);
    if (user) this.viewers.theoDoiCapTimDoi(user, message.msgType === BARRAGE_VAO_TIM_DOI ? nx.capTimDoi : 0);
    ghiTimDoiTho(user, { ...nx, capTimDoi: Math.max(1, nx.capTimDoi) });
    this.phatVaoPhong(nx);
  }

  /**
   * One entry can come as a member message and as a banner, and TikTok repeats entries. Within 20 s it passes
   * again only with a higher level or a new title, so that the right welcome can still play.
   */
  phatVaoPhong(nx: ViewerInfo): void {
    const key = nx.userId ?? (nx.id || nx.ten);
    const luc = this.clock.steady();
    const titles = (nx.hoVe ? 1 : 0) | (nx.superFan ? 2 : 0);
    const last = this.daVaoGanDay.get(key);
    const danhHieu = titles | (last?.danhHieu ?? 0);
    const bringsMore =
      !last || nx.capTimDoi > last.capTimDoi || nx.capTang > last.capTang || danhHieu !== last.danhHieu;
    if (!bringsMore && luc - last.luc < NHO_VAO_PHONG_MS) return;
    this.daVaoGanDay.set(key, { luc, capTimDoi: nx.capTimDoi, capTang: nx.capTang, danhHieu });
    this.emit('member', nx);
  }
}
