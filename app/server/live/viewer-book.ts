import type { PlayerMeta } from '../../types/live.ts';
import { BoundedMap } from '../core/bounded-map.ts';
import { docCap, docDanhHieu, docNguoiXem, handleOf, userKey, voiCapTimDoi } from './nguoi-xem.ts';
import type { ReaderEmit } from './reader-emit.ts';
import type { WebcastUser } from './webcast-records.ts';

const SO_NGUOI_TOI_DA = 20_000;

/**
 * What the show has taught about its viewers. Likes and follows often come without badges, so the levels and
 * titles seen earlier fill in; a fan-club level that rises is a level-up, also when no banner tells of it.
 */
export class ViewerBook {
  private readonly soCapTimDoi = new BoundedMap<string, number>(SO_NGUOI_TOI_DA);
  private readonly soSuperFan = new BoundedMap<string, true>(SO_NGUOI_TOI_DA);
  private readonly emit: ReaderEmit;

  constructor(emit: ReaderEmit) {
    this.emit = emit;
  }

  /** The highest fan-club level seen of this viewer, 0 when never seen as a member. */
  capTimDoi(user: WebcastUser): number {
    return this.soCapTimDoi.get(userKey(user)) ?? 0;
  }

  /** `capChac` is a level that the same message states for sure. */
  theoDoiCapTimDoi(user: WebcastUser, capChac = 0): void {
    const key = userKey(user);
    if (!key) return;
    const level = Math.max(docCap(user).capTimDoi, capChac);
    const known = this.soCapTimDoi.get(key);
    if (known !== undefined && level <= known) return;
    this.soCapTimDoi.renew(key, level);
    // From 0 straight to more than 1 an earlier message lacked the badge; only 0 to 1 is a join.
    if (known === undefined || (known === 0 && level !== 1)) return;
    const nx = voiCapTimDoi(docNguoiXem(user), level);
    this.emit('len-cap-tim-doi', { nx, capMoi: level, capCu: known });
  }

  ghiSuperFan(ma: string): void {
    if (ma) this.soSuperFan.set(ma, true);
  }

  /** What the player filter of the rules wants to know of a sender. */
  metaNguoiChoi(user: WebcastUser | undefined): PlayerMeta {
    if (!user) return {};
    const ma = userKey(user);
    const wearsTitle = docDanhHieu(user).superFan !== null;
    if (wearsTitle) this.ghiSuperFan(ma);
    return {
      uniqueId: handleOf(user) || null,
      capTimDoi: Math.max(docCap(user).capTimDoi, this.capTimDoi(user)),
      superFan: wearsTitle || this.soSuperFan.has(ma),
    };
  }
}
