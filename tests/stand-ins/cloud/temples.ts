// The temple of merit: each account's season, the codes that link donors, the ranking of all temples, a voice.
import type { Request } from 'express';
import { DU_AN } from '../../../app/common/temple/tables.ts';
import { toneWav } from '../../support/tone.ts';
import { type Accounts, STREAMER } from './accounts.ts';
import type { Donations } from './donations.ts';
import { MeritBook } from './merit-book.ts';
import { Refusal, type Service } from './service.ts';

/**
 * An amount is divided by this and rounded down: a donation of 10,000 gives 32 points, and one
 * under 304 gives none.
 */
const VND_PER_POINT = 304;
/**
 * Date.UTC counts months from zero, so the 1 in `den` means February.
 */
const SEASON = { ma: 2026, ten: 'Bính Ngọ', den: Date.UTC(2027, 1, 6) };

/** Other streamers' temples, so that the ranking has somebody to overtake. */
const NEIGHBOURS = [
  'Chùa Núi Đá',
  'Am Mây Trắng',
  'Thiền viện Suối Ngọc',
  'Chùa Sen Vàng',
  'Chùa Gió Lành',
].map((tenChua, index) => ({ slug: `hang-xom-${index}`, tenChua, kc: 800_000 / 5 ** index }));

/**
 * Finds the last level whose threshold `kc` has reached, so DU_AN must rise and its first
 * threshold must not exceed `kc`. With levels at 100 and 300, a `kc` of 150 is 25 percent of the
 * way to the next. On the last level `tiep` is null and the share is 100.
 */
function projectOf(kc: number) {
  const chiSo = DU_AN.findLastIndex(level => level.kc <= kc);
  const [level, tiep = null] = [DU_AN[chiSo]!, DU_AN[chiSo + 1]];
  const phanTram = tiep ? (100 * (kc - level.kc)) / (tiep.kc - level.kc) : 100;
  return { kc, chiSo, ten: level.ten, tiep, phanTram };
}

export class Temples {
  /**
   * Filled by `of` at the first use of a name. Its keys are also the list of accounts that
   * `ranking` goes through.
   */
  private readonly books = new Map<string, MeritBook>();
  private readonly donations: Donations;

  constructor({ api, keys }: Service, accounts: Accounts, donations: Donations) {
    this.donations = donations;
    const nameOf = (req: Request) => accounts.of(req).username;
    const bookOf = (req: Request) => this.of(nameOf(req));
    api.post('/chua/qua', (req, res) => {
      if (!this.stateOf(nameOf(req)).chay) throw new Refusal(409, 'Trang donate chưa dùng bộ Chùa.');
      res.json(bookOf(req).book(req.body.qua));
    });
    api.post('/chua/xac-minh', (req, res) => {
      const codes: { tiktokId: string; ma: string }[] = req.body.ds;
      // The ID and the code must match within the same posted pair; an ID from one pair and a code
      // from another prove nothing.
      const xacMinh = bookOf(req).prove(claim =>
        codes.some(({ tiktokId, ma }) => tiktokId === claim.tiktokCho && ma === claim.ma),
      );
      res.json({ xacMinh });
    });
    api.get('/chua/cho-xac-minh', (req, res) => res.json({ ds: bookOf(req).waiting() }));
    api.post('/chua/xac-nhan', (req, res) => {
      // Confirming by hand needs no code: the donor's ID alone picks the claims, and 404 answers
      // when none was waiting.
      const linked = bookOf(req).prove(({ donorId }) => donorId === req.body.donorId);
      if (linked === 0) throw new Refusal(404, 'Thí chủ này không chờ xác minh.');
      res.json({ ok: true });
    });
    api.get('/chua/trang-thai', (req, res) => res.json(this.stateOf(nameOf(req))));
    api.get('/chua/bxh', (_req, res) => res.json({ mua: SEASON, chua: this.ranking() }));
    api.get('/chua/tieng-qua', (_req, res) => res.type('audio/mpeg').send(toneWav(2)));
    keys.set('claim', {
      help: `[name] [TikTok ID]: a donor of ${STREAMER} declares an ID, and gets the code to comment`,
      run: (name = 'Minh Anh', tiktokId = 'minh.anh') => this.of().claim(name, tiktokId),
    });
  }

  of(username = STREAMER): MeritBook {
    const book = this.books.get(username) ?? new MeritBook();
    this.books.set(username, book);
    return book;
  }

  stateOf(username = STREAMER) {
    const { page, book } = this.donations.of(username);
    const boChua = page.appearance?.theme === 'chua';
    // Each default steps in only where the saved settings lack that field. Without saved settings
    // the theme decides: 'chua' also counts donations, any other theme counts gifts alone.
    const { cheDo = boChua ? 'qua-donate' : 'qua', tenChua = `Chùa ${page.displayName}` } =
      page.congDuc ?? {};
    const donations = cheDo === 'qua-donate' ? book.entries.map(({ event }) => event) : [];
    const board = this.of(username).board(
      donations.map(({ donorName, amount }) => ({ ten: donorName, kc: Math.floor(amount / VND_PER_POINT) })),
    );
    // Summed over the whole board, before `bxh` is cut to 20, so donors below the twentieth place
    // still move the project forward.
    const duAn = projectOf(board.reduce((sum, { kc }) => sum + kc, 0));
    // False only when a saved mode other than 'qua' meets a page without the 'chua' theme;
    // `/chua/qua` then refuses gifts.
    const chay = cheDo === 'qua' || boChua;
    return {
      boChua,
      cheDo,
      chay,
      tenChua,
      mua: SEASON,
      duAn,
      bxh: board.slice(0, 20),
      cauHinh: page.congDuc,
    };
  }

  private ranking() {
    const own = [...this.books.keys()].flatMap(username => {
      const { slug, congDuc } = this.donations.of(username).page;
      const { tenChua, duAn } = this.stateOf(username);
      // Only an explicit false keeps a temple out; a missing setting lets it take part. Temples
      // without points are left out too.
      return congDuc?.['thamGiaBxh'] === false || duAn.kc === 0 ? [] : [{ slug, tenChua, kc: duAn.kc }];
    });
    // The neighbours stand at 800,000, 160,000, 32,000, 6,400 and 1,280, so 200,000 points take
    // second place among them. The sort is stable, so at a tie the own temple comes first.
    return [...own, ...NEIGHBOURS]
      .sort((a, b) => b.kc - a.kc)
      .slice(0, 50)
      .map(temple => ({ ...temple, capDuAn: projectOf(temple.kc), anh: false }));
  }
}
