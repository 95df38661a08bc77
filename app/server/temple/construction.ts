// The live session's construction and the streamer's promises. Nothing of it reaches the cloud.
import { randomUUID } from 'node:crypto';
import { capCongTrinh } from '../../common/temple/construction.ts';
import { CONG_TRINH } from '../../common/temple/tables.ts';
import type { TemplePromiseView } from '../../types/temple.ts';
import { UserError } from '../core/http.ts';
import { goiNghiep } from './karma.ts';
import { emptySession, MOST_DUE_PROMISES, type TempleSession } from './local-state.ts';
import type { Temple } from './temple-parts.ts';
import { chu } from './text.ts';

const SESSION_PAUSE_MS = 3 * 3_600_000;
const PROGRESS_DELAY_MS = 1000;
const URGENT_DELAY_MS = 150;

export class Construction {
  /**
   * The one pending broadcast; at is its due time on the steady clock.
   */
  private planned: { at: number; cancel: () => void } | null = null;
  private readonly temple: Temple;

  constructor(temple: Temple) {
    this.temple = temple;
  }

  xayCongTrinh(coins: number, nguoi: string): void {
    const session = this.buoiNay();
    // Taken before the coins are added; comparing it with the stage afterwards shows whether this
    // gift raised the building. A gift that jumps several stages plays one effect, for the
    // highest.
    const stageBefore = capCongTrinh(session.xu);
    session.xu = Math.min(Number.MAX_SAFE_INTEGER, session.xu + coins);
    const chiSo = capCongTrinh(session.xu);
    const loiHua = this.reach(session, chiSo, nguoi);
    if (chiSo > stageBefore) {
      const { ten } = CONG_TRINH[chiSo]!;
      this.temple.overlays.phat({ loai: 'cong-trinh', chiSo, ten, nguoi, xu: session.xu, loiHua });
    }
    if (loiHua) this.temple.announcePromises();
    this.henCongTrinh(loiHua ? URGENT_DELAY_MS : PROGRESS_DELAY_MS);
  }

  taoNghiep(xu: number, ten: string, avatar: string | null): void {
    const session = this.buoiNay();
    const strike = goiNghiep({ xu, ten, avatar }, session.xu);
    // The coins fall but dinh stays. Climbing back plays the stage effect again, yet makes no
    // promise due a second time.
    session.xu = strike.conLai;
    this.henCongTrinh(URGENT_DELAY_MS);
    this.temple.overlays.phat(strike);
  }

  loiHuaView(): TemplePromiseView {
    const { buoi, loiHua } = this.temple.local;
    // After a fall the search still starts above the highest stage reached: with dinh 3 and coins
    // back at stage 1, the next promise is sought from stage 4. If none is found, the index -1
    // finds no stage and tiep is null.
    const floor = Math.max(buoi.dinh, capCongTrinh(buoi.xu));
    const chiSo = loiHua.findIndex((promise, stage) => stage > floor && promise);
    const stage = CONG_TRINH[chiSo];
    return {
      tiep: stage ? { chiSo, ...stage, con: stage.xu - buoi.xu, loi: loiHua[chiSo]! } : null,
      cho: buoi.cho.map(({ luc: _, ...promise }) => promise),
    };
  }

  /** "*" stands for every due promise. */
  xongHua(id: string): void {
    const { temple } = this;
    const { buoi } = temple.local;
    const done = buoi.cho.filter(promise => id === '*' || promise.id === id);
    const last = done.at(-1);
    // Only a single unknown id is an error; "*" with nothing due passes quietly. Of several
    // finished promises, the last alone gets an effect.
    if (!last && id !== '*') throw new UserError(404, 'Lời hứa này đã xong rồi.');
    buoi.cho = buoi.cho.filter(promise => !done.includes(promise));
    temple.henLuu();
    temple.broadcast();
    temple.announcePromises();
    if (last) temple.overlays.phat({ loai: 'xong-hua', loi: last.loi, nguoi: last.nguoi });
  }

  /** The session that a gift touches now. After a long pause the old one stays on screen until this moment. */
  private buoiNay(): TempleSession {
    const { local, clock } = this.temple;
    const [now, steady] = [clock.now(), clock.steady()];
    const { batDau, luc, lastGiftAt } = local.buoi;
    // The steady clock is preferred because changes of the wall clock do not move it; luc serves
    // when no steady time is recorded. A pause of exactly three hours still continues the session.
    const pause = lastGiftAt === undefined ? now - luc : steady - lastGiftAt;
    if (batDau === null || pause > SESSION_PAUSE_MS) local.buoi = emptySession(now);
    Object.assign(local.buoi, { luc: now, lastGiftAt: steady });
    this.temple.henLuu();
    return local.buoi;
  }

  /** Makes the promises of all new stages due, and gives the last of them. */
  private reach(session: TempleSession, stage: number, giver: string): string | null {
    let newest: string | null = null;
    // Walks through each stage passed, so a jump from 1 to 4 handles 2, 3 and 4. dinh advances
    // past stages without a promise too. When the list is full, the oldest due promise drops out.
    for (let chiSo = session.dinh + 1; chiSo <= stage; chiSo++) {
      const loi = this.temple.local.loiHua[chiSo];
      session.dinh = chiSo;
      if (!loi) continue;
      const { ten } = CONG_TRINH[chiSo]!;
      const due = { id: randomUUID().slice(0, 8), chiSo, ten, loi, nguoi: chu(giver, 30), luc: session.luc };
      session.cho = [...session.cho, due].slice(-MOST_DUE_PROMISES);
      newest = loi;
    }
    return newest;
  }

  /** A stream of gifts costs one package a second; an urgent change pulls it forward. */
  private henCongTrinh(delayMs: number): void {
    const { temple } = this;
    const at = temple.clock.steady() + delayMs;
    // With a broadcast due at 1000 ms, an ordinary gift at 500 would be due at 1500 and is covered
    // by it. An urgent change at 200 is due at 350, so it replaces the plan.
    if (this.planned && this.planned.at <= at) return;
    this.planned?.cancel();
    const cancel = temple.clock.after(delayMs, () => {
      // Cleared before broadcasting, so the next change can plan again.
      this.planned = null;
      temple.broadcast();
    });
    this.planned = { at, cancel };
  }
}
