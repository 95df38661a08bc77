// The season merit of one temple, as the cloud keeps it: each key is booked once, and a donor who proves a
// TikTok ID stands on the board once.
import { createHash, randomUUID } from 'node:crypto';
import { DANH_HIEU } from '../../../app/common/temple/tables.ts';
import type { MeritQueueRow } from '../../../app/server/temple/local-state.ts';
import type { GiverKind, WaitingDonor } from '../../../app/types/temple.ts';
import { Refusal } from './service.ts';

export interface Giver {
  ten: string;
  kc: number;
}

interface Claim {
  donorId: string;
  ten: string;
  tiktokCho: string;
  ma: string;
  isProved: boolean;
}

export class MeritBook {
  readonly rows = new Map<string, MeritQueueRow>();
  private readonly claims: Claim[] = [];

  /** A call is booked whole or not at all. */
  book(rows: MeritQueueRow[]): { nhan: number } {
    // `isWellFormed` turns away names with half a surrogate pair; both ends of the range, 1 and
    // 1,000,000, are accepted.
    const isSound = ({ ten, xu }: MeritQueueRow) => ten.isWellFormed() && xu >= 1 && xu <= 1_000_000;
    if (rows.length > 200) throw new Refusal(413, 'Quá nhiều quà trong một lần.');
    if (!rows.every(isSound)) throw new Refusal(422, 'Quà không hợp lệ.');
    // Both checks stand before the first write, which is what keeps a refused call from leaving
    // some rows behind. Sending a booked call again gives nhan 0, and the rows stored first stay.
    const fresh = rows.filter(({ key }) => !this.rows.has(key));
    for (const row of fresh) this.rows.set(row.key, row);
    return { nhan: fresh.length };
  }

  /** A donor declares a TikTok ID and gets the code to comment. */
  claim(ten: string, tiktokCho: string): Claim {
    const donorId = randomUUID().replaceAll('-', '');
    // Claims are never removed, so the count gives each a code of its own: VZL1000, then VZL1001.
    const claim = { donorId, ten, tiktokCho, ma: `VZL${1000 + this.claims.length}`, isProved: false };
    this.claims.push(claim);
    return claim;
  }

  prove(isMeant: (claim: Claim) => boolean): number {
    // Claims proved earlier are passed over, so the result counts only those that this call
    // proves.
    const proved = this.claims.filter(claim => !claim.isProved && isMeant(claim));
    for (const claim of proved) claim.isProved = true;
    return proved.length;
  }

  waiting(): WaitingDonor[] {
    return this.claims
      .filter(({ isProved }) => !isProved)
      .map(({ donorId, ten, tiktokCho }) => {
        // Rows keep the order of booking, so the name shown is that of the latest new gift, or
        // null before the first one.
        const gifts = [...this.rows.values()].filter(({ tiktokId }) => tiktokId === tiktokCho);
        const kcQua = gifts.reduce((sum, { xu }) => sum + xu, 0);
        return { donorId, ten, tiktokCho, kcQua, tenTiktok: gifts.at(-1)?.ten ?? null };
      });
  }

  /** Everybody who gave, most merit first. */
  board(donors: Giver[]) {
    const people = new Map<string, Giver & { loai: GiverKind }>();
    // The kind is part of the key, so a donor and a TikTok giver with the same name stay two
    // people. The sum grows with each credit, and the last name given is the one shown.
    const credit = (loai: GiverKind, id: string, ten: string, kc: number) =>
      people.set(`${loai}:${id}`, { loai, ten, kc: kc + (people.get(`${loai}:${id}`)?.kc ?? 0) });
    for (const { ten, kc } of donors) credit('thi-chu', ten, ten, kc);
    for (const { tiktokId, ten, xu } of this.rows.values()) {
      // Gifts move to the donor only once the claim is proved: with 500 donated and two gifts of
      // 100, the donor then has one line of 700. Until then the gifts stand under the TikTok ID,
      // or under the name where a row has no ID.
      const donor = this.claims.find(claim => claim.isProved && claim.tiktokCho === tiktokId);
      if (donor) credit('thi-chu', donor.ten, donor.ten, xu);
      else credit('tiktok', tiktokId ?? ten, ten, xu);
    }
    // The sort is stable, so of two equal sums the one credited first ranks higher. khoa is hashed
    // from kind and id, not from the rank, so it stays the same when somebody moves on the board.
    return [...people]
      .sort(([, a], [, b]) => b.kc - a.kc)
      .map(([id, person], index) => ({
        ...person,
        hang: index + 1,
        chucVu: DANH_HIEU[index] ?? null,
        khoa: createHash('sha256').update(id).digest('hex').slice(0, 16),
      }));
  }
}
