// The partner programme: install tickets, customers, commissions and payouts.
import { randomUUID } from 'node:crypto';
import type { Request } from 'express';
import type {
  Commission,
  PartnerBooks,
  PartnerOverview,
  PartnerOwnerList,
  PartnerPayoutInfo,
} from '../../../app/types/partner.ts';
import { type Account, type Accounts, PARTNER } from './accounts.ts';
import { Refusal, type Service } from './service.ts';

/**
 * What the cloud knows of one partner, found by username. Commissions and payouts have the newest
 * first, customers the newest last.
 */
interface Book {
  ten: string;
  customers: { so: string; ganLuc: string }[];
  commissions: Commission[];
  payouts: NonNullable<PartnerBooks['chiTra']>;
  nhanTien: PartnerPayoutInfo | null;
}

const now = () => new Date().toISOString();
const sum = <Row>(rows: Row[], amountOf: (row: Row) => number) =>
  rows.reduce((all, row) => all + amountOf(row), 0);
const earned = (commissions: Commission[]) => sum(commissions, ({ soTien }) => soTien);
const spent = (commissions: Commission[]) => sum(commissions, ({ soTienDon }) => soTienDon);

/**
 * Gives a copy without anhQr, so the book itself keeps the picture. The overview and the owner's
 * list go through here; the two nhan-tien routes send the details whole.
 */
const withoutPicture = (details: PartnerPayoutInfo | null) => {
  if (!details) return null;
  const { anhQr: _picture, ...rest } = details;
  return rest;
};

/**
 * No date is looked at: doanhThuThang adds up every order in the book. choTra and daNhan split the
 * commissions by daTra, so together they make up all that was earned.
 */
const totalsOf = ({ customers, commissions }: Book) => ({
  soKhach: customers.length,
  doanhThuThang: spent(commissions),
  choTra: earned(commissions.filter(({ daTra }) => !daTra)),
  daNhan: earned(commissions.filter(({ daTra }) => daTra)),
});

/**
 * The 15th itself still counts as the next payout; from the 16th on it is next month's. On 20
 * December the month becomes 12, which `Date.UTC` carries over to 15 January of the next year. All
 * parts are read in UTC, so the local time zone cannot shift the day.
 */
function nextPayoutDate(): string {
  const today = new Date();
  const month = today.getUTCMonth() + (today.getUTCDate() > 15 ? 1 : 0);
  return new Date(Date.UTC(today.getUTCFullYear(), month, 15)).toISOString().slice(0, 10);
}

export class Partners {
  private readonly accounts: Accounts;
  private readonly books = new Map<string, Book>();
  /**
   * Holds the account object itself, which `attach` compares by identity to notice a partner using
   * their own ticket.
   */
  private readonly tickets = new Map<string, Account>();

  constructor({ api, open, keys }: Service, accounts: Accounts) {
    this.accounts = accounts;
    // Opens this book at the start, so that `known` finds it before there is any order.
    this.bookOf(PARTNER).ten = 'Minh Anh Studio';
    // Lies on `open` with its full path, because the caller shows a username and password here,
    // not a token.
    open.post('/api/app/partner/cai-nhanh', (req, res) =>
      res.json(this.issueTicket(accounts.check(req.body.username, req.body.password).username)),
    );
    api.post('/partner/gan', (req, res) => res.json(this.attach(accounts.of(req), req.body.ve)));
    api.get('/partner/tong-quan', (req, res) => res.json(this.overview(this.partnerOf(req))));
    api.get('/partner/nhan-tien', (req, res) =>
      res.json({ nhanTien: this.bookOf(this.partnerOf(req).username).nhanTien }),
    );
    api.post('/partner/nhan-tien', (req, res) =>
      res.json(this.savePayoutInfo(this.partnerOf(req), req.body)),
    );
    // Has to stand before the /chu routes, which do not check the role themselves. 'router' leaves
    // the whole `api` router, so anybody but the owner ends at the general 404 as if the path did
    // not exist.
    api.use('/chu', (req, _res, next) => next(accounts.of(req).role === 'owner' ? undefined : 'router'));
    api.get('/chu/partner', (_req, res) => res.json(this.ownerList()));
    api.post('/chu/partner/vai-tro', (req, res) => res.json(this.setRole(req.body)));
    api.post('/chu/partner/chi-tra', (req, res) =>
      res.json(this.payOut(req.body.partnerId, req.body.ghiChu)),
    );
    api.get('/chu/partner/nhan-tien', (req, res) =>
      res.json({ nhanTien: this.known(req.query.partnerId).nhanTien }),
    );
    keys.set('ticket', {
      help: 'print an install ticket, to be saved as data/partner-cai.json',
      run: () => JSON.stringify(this.issueTicket()),
    });
  }

  /**
   * Opens an empty book at the first call, even when the caller only wants to read. Use `known`
   * where a missing book must be an error.
   */
  bookOf(username: string): Book {
    const book = this.books.get(username) ?? {
      ten: username,
      customers: [],
      commissions: [],
      payouts: [],
      nhanTien: null,
    };
    this.books.set(username, book);
    return book;
  }

  /**
   * The default serves the `ticket` command, which names nobody. The ticket stays valid until
   * `attach` uses it up.
   */
  issueTicket(username = PARTNER) {
    const partner = this.accounts.find(username);
    if (partner?.role !== 'partner') throw new Refusal(403, 'Tài khoản này không phải Partner.');
    const ve = randomUUID();
    this.tickets.set(ve, partner);
    return { ve, tenPartner: this.bookOf(username).ten, maPartner: partner.maPartner };
  }

  /** A customer of the partner pays: for a purchase, or with "nap-kc" for a top-up. */
  addOrder(khach: string, soTienDon: number, loai = 'mua'): void {
    // The order always goes to the book of PARTNER, and the customer is entered there at the first
    // order without any ticket.
    const { customers, commissions } = this.bookOf(PARTNER);
    if (!customers.some(({ so }) => so === khach)) customers.push({ so: khach, ganLuc: now() });
    // A first purchase of 1,500,000 becomes VZL100001 and earns 750,000; a top-up of 200,000 after
    // it becomes VZL900002 and earns 40,000. Both kinds share one count, and commissions are never
    // removed, so no code comes twice in a book.
    const [prefix, share] = loai === 'nap-kc' ? [900_000, 0.2] : [100_000, 0.5];
    const orderCode = `VZL${prefix + commissions.length + 1}`;
    commissions.unshift({
      luc: now(),
      orderCode,
      khach,
      soTienDon,
      soTien: soTienDon * share,
      daTra: false,
      loai,
    });
  }

  payOut(partnerId: string, ghiChu: string | null) {
    const { commissions, payouts } = this.known(partnerId);
    // The list is made before daTra changes, so the payout below adds up exactly the commissions
    // marked here. With nothing pending it is refused, and no payout of zero gets into the book.
    const pending = commissions.filter(({ daTra }) => !daTra);
    if (pending.length === 0) throw new Refusal(400, 'Không có hoa hồng nào đang chờ trả.');
    for (const commission of pending) commission.daTra = true;
    payouts.unshift({ luc: now(), soTien: earned(pending), ghiChu });
    return { note: `Đã ghi nhận ${pending.length} khoản hoa hồng.` };
  }

  /**
   * Never opens a book: a name that has none is answered with 404.
   */
  private known(partnerId: unknown): Book {
    const book = this.books.get(String(partnerId));
    if (!book) throw new Refusal(404, 'Không có partner này.');
    return book;
  }

  /**
   * A plain user gets a 404 rather than a 403; partners and the owner pass.
   */
  private partnerOf(req: Request): Account {
    const account = this.accounts.of(req);
    if (account.role === 'user') throw new Refusal(404, 'Không tìm thấy.');
    return account;
  }

  /**
   * A ticket that does not exist is an error, but the other refusals are normal answers with ok
   * false and the reason in lyDo. A partner or the owner trying a ticket does not use it up, since
   * both return before it is deleted.
   */
  private attach(account: Account, ve: string) {
    const partner = this.tickets.get(ve);
    if (!partner) throw new Refusal(400, 'Vé cài không hợp lệ.');
    if (account === partner) return { ok: false, lyDo: 'chinh-partner' };
    if (account.role === 'owner') return { ok: false, lyDo: 'chu' };
    this.tickets.delete(ve);
    // Looks through every book, this partner's too, so a customer belongs to one partner at most.
    // The ticket is already spent at this point, even if the answer is no.
    const isTaken = [...this.books.values()].some(book =>
      book.customers.some(({ so }) => so === account.username),
    );
    if (isTaken) return { ok: false, lyDo: 'da-co-partner', note: 'Tài khoản đã thuộc một Partner khác.' };
    const { ten, customers } = this.bookOf(partner.username);
    customers.push({ so: account.username, ganLuc: now() });
    return { ok: true, partner: { ten, maPartner: partner.maPartner } };
  }

  private overview({ username, role, maPartner }: Account): PartnerOverview {
    const book = this.bookOf(username);
    // Orders are matched to a customer by username, so a customer without orders shows zero for
    // both sums.
    const khach = book.customers.map(customer => {
      const orders = book.commissions.filter(({ khach }) => khach === customer.so);
      return { ...customer, tongChi: spent(orders), hoaHong: earned(orders) };
    });
    return {
      vaiTro: role,
      ten: book.ten,
      maPartner,
      quyenLoi: { hoaHong: 50 },
      chiTra: { ngay: 15, keTiep: nextPayoutDate() },
      canNhanTien: role === 'partner',
      nhanTien: withoutPicture(book.nhanTien),
      tongQuan: { ...totalsOf(book), khach, hoaHong: book.commissions, chiTra: book.payouts },
    };
  }

  private savePayoutInfo({ username }: Account, details: PartnerPayoutInfo) {
    if (!/^\d{6,20}$/.test(details.soTaiKhoan)) throw new Refusal(400, 'Số tài khoản không hợp lệ.');
    const book = this.bookOf(username);
    // Fields that are not sent keep their former value, so changing the account number alone does
    // not lose a picture saved before.
    book.nhanTien = { ...book.nhanTien, ...details, capNhatLuc: now() };
    return { nhanTien: book.nhanTien, note: 'Đã lưu thông tin nhận hoa hồng.' };
  }

  private ownerList(): PartnerOwnerList {
    const partners = this.accounts.all
      .filter(({ role }) => role === 'partner')
      .map(({ username: so, email, isLocked: khoa, maPartner }) => {
        // Listing a partner also opens the book, so the id given here is known to the payout
        // routes afterwards.
        const book = this.bookOf(so);
        return {
          id: so,
          so,
          email,
          khoa,
          maPartner,
          ten: book.ten,
          nhanTien: withoutPicture(book.nhanTien),
          ...totalsOf(book),
        };
      });
    const total = (figure: 'soKhach' | 'doanhThuThang' | 'choTra') =>
      sum(partners, partner => partner[figure]);
    const tong = {
      soPartner: partners.length,
      soKhach: total('soKhach'),
      doanhThuThang: total('doanhThuThang'),
      choTra: total('choTra'),
    };
    return { tong, partners };
  }

  private setRole({ so, lam, ten }: { so: string; lam: boolean; ten: string | null }) {
    // The owner's role cannot be changed here, so the owner cannot be shut out of these routes.
    const account = this.accounts.find(so);
    if (!account || account.role === 'owner') throw new Refusal(400, 'Không có tài khoản nào như vậy.');
    account.role = lam ? 'partner' : 'user';
    // The code is given once and outlasts the role: 0912345678 gets P45678, and has the same one
    // after being removed and appointed again. The book with its customers stays as well.
    account.maPartner ??= `P${account.username.slice(-5)}`;
    if (ten) this.bookOf(account.username).ten = ten;
    return { note: lam ? `Đã đặt ${so} làm Partner.` : `Đã gỡ ${so}.` };
  }
}
