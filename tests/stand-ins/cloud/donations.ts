// Donations: each account's book and donor page, the webhook key, a voice, and the donor page's preview.
import { randomUUID } from 'node:crypto';
import { join } from 'node:path';
import type { Request, Response } from 'express';
import { SAMPLE_QUIZ } from '../../../app/common/donations/sample-quiz.ts';
import type { DonatePageConfig, DonationEvent, DonationType } from '../../../app/types/donations.ts';
import { toneWav } from '../../support/tone.ts';
import { type Accounts, STREAMER } from './accounts.ts';
import { type BookEntry, DonationBook } from './donation-book.ts';
import type { Service } from './service.ts';

/**
 * The state of one account. `secret` is null until a key is asked for, and `verifiedAt` is null
 * until a test notice has come for the present key.
 */
export interface DonationAccount {
  book: DonationBook;
  page: DonatePageConfig;
  secret: string | null;
  verifiedAt: string | null;
}

/**
 * The wheel's result below takes index 2, counted from 0, for both its number and its label, so it
 * lands on 'Nhảy một điệu'.
 */
const WHEEL = ['Một bài hát', 'Thả tim', 'Nhảy một điệu', 'Kể chuyện', 'Cười thật tươi', 'Bất ngờ'];

/** What each game brings besides name, amount and message. */
export const GAME_CONTENT: Record<DonationType, Partial<DonationEvent>> = {
  thanks: {},
  voice: {},
  quiz: { ...SAMPLE_QUIZ, options: { ...SAMPLE_QUIZ.options, correctIndex: 0 } },
  mystery: {
    options: { question: 'Idol sẽ làm gì tiếp theo?', answers: ['Hát', 'Nhảy', 'Kể chuyện', 'Ảo thuật'] },
    result: { index: 1, label: 'Idol sẽ nhảy!' },
  },
  duck: { result: { index: 2, label: 'Vịt Nắng về nhất!' } },
  dice: { options: { diceCount: 3 }, result: { dice: [6, 3, 5], label: 'Tổng 14 điểm' } },
  wheel: { options: { wheelItems: WHEEL }, result: { index: 2, label: WHEEL[2] } },
  claw: { result: { success: true, label: 'Gắp trúng gấu bông!' } },
};

/**
 * Serves donations to the signed-in account and lets tests or typed commands act as the donor and
 * the payment service. Routes find the account by the request's token, while `pay` and `verify`
 * take a username and use the sample streamer without one. Both ways end in `of`, so a donation
 * paid by command shows up in that streamer's book.
 */
export class Donations {
  private readonly byName = new Map<string, DonationAccount>();
  private readonly service: Service;

  constructor(service: Service, accounts: Accounts) {
    this.service = service;
    // `accounts.of` throws for an unknown token, so no record is made for a request that is not
    // signed in.
    const own = (req: Request) => this.of(accounts.of(req).username);
    this.addBookRoutes(req => own(req).book);
    this.addPageRoutes(own);
    service.keys.set('donate', {
      help: `[${Object.keys(GAME_CONTENT).join('|')}] [VND] [name] [message]: a paid donation for ${STREAMER}`,
      run: (type = 'thanks', amount = '50000', donorName = 'Minh Anh', ...words) => {
        // Without words this is false, which spreads to nothing and leaves the message to the
        // game's content or the book's default.
        const message = words.length > 0 && { message: words.join(' ') };
        return this.pay(type as DonationType, { amount: Number(amount), donorName, tts: true, ...message })
          .event;
      },
    });
    service.keys.set('webhook', { help: "the payment service's test notice", run: () => this.verify() });
  }

  of(username = STREAMER): DonationAccount {
    // A record is made at the first request and kept, so later calls change the same object. The
    // slug uses the last eight characters: 0900000001 becomes 'vzl-00000001'.
    const account = this.byName.get(username) ?? {
      book: new DonationBook(Date.now),
      page: { slug: `vzl-${username.slice(-8)}`, displayName: '', enabled: false },
      secret: null,
      verifiedAt: null,
    };
    this.byName.set(username, account);
    return account;
  }

  pay(type: DonationType, fields: Partial<DonationEvent> = {}, username = STREAMER): BookEntry {
    // Later spreads win: `fields` can replace the game's content, and the book's defaults fill
    // what is left.
    return this.of(username).book.pay({ type, ...GAME_CONTENT[type], ...fields });
  }

  verify(username = STREAMER): void {
    const account = this.of(username);
    // Thrown as a plain error, because this is called by a command or a test and not to answer a
    // request.
    if (!account.secret) throw new Error('The account has no webhook key yet');
    account.verifiedAt = new Date().toISOString();
  }

  private addBookRoutes(bookOf: (req: Request) => DonationBook): void {
    const { api } = this.service;
    // Both speech routes send the same tone and do not look the id up.
    const speak = (_req: Request, res: Response) => res.type('audio/mpeg').send(toneWav(2));
    // A missing limit becomes NaN, for which `slice` returns an empty list.
    api.get('/donate/events', (req, res) => res.json(bookOf(req).list(Number(req.query['limit']))));
    api.post('/donate/events/:id/claim', (req, res) => res.json(bookOf(req).claim(req.params.id)));
    api.post('/donate/events/:id/ack', (req, res) =>
      res.json(bookOf(req).ack(req.params.id, req.body.leaseToken, req.body.status)),
    );
    api.post('/donate/events/:id/heartbeat', (req, res) =>
      res.json(bookOf(req).heartbeat(req.params.id, req.body.leaseToken)),
    );
    api.get('/donate/top', (req, res) => res.json(bookOf(req).top()));
    api.get(['/donate/events/:id/tieng', '/donate/tieng-mau'], speak);
  }

  private addPageRoutes(own: (req: Request) => DonationAccount): void {
    const { api, open } = this.service;
    api.get('/donate/config', (req, res) => res.json(this.configOf(own(req))));
    api.post('/donate/config', (req, res) => {
      // The body is merged into the stored page: fields left out keep their value, but a nested
      // object such as `bank` is replaced whole.
      Object.assign(own(req).page, req.body);
      res.json(this.configOf(own(req)));
    });
    api.post('/donate/webhook-secret', (req, res) => {
      // A new key clears the verification, so the page is not ready again until `verify` has run.
      // `Object.assign` changes the stored account and returns it.
      const account = Object.assign(own(req), { secret: `key-${randomUUID()}`, verifiedAt: null });
      res.json({ secret: account.secret, webhookUrl: this.configOf(account).setup.webhookUrl });
    });
    // Registered on `open`, so the preview needs no token. By default `sendFile` ignores paths
    // with a folder that begins with a dot, and this absolute path depends on where the project
    // lies.
    open.get('/donate/xem-truoc', (_req, res) =>
      res.sendFile(join(import.meta.dirname, 'donor-page.html'), { dotfiles: 'allow' }),
    );
  }

  /**
   * Gives the page's settings with its addresses and what is still to be done. The key itself is
   * left out, and only whether there is one is told; the route that makes it is where it is handed
   * over.
   */
  private configOf({ page, secret, verifiedAt }: DonationAccount) {
    const { url } = this.service;
    const donateUrl = `${url}/u/${page.slug}`;
    // Each test gives a text or false, and the filter drops what is false. A new account has all
    // three issues and is not ready; it becomes ready once it has a bank account number, a
    // verified webhook and an enabled page.
    const issues = [
      !page.bank?.accountNumber && 'Chưa nhập tài khoản nhận tiền.',
      !verifiedAt && 'Chưa xác minh webhook.',
      !page.enabled && 'Trang donate chưa mở cho người xem.',
    ].filter(Boolean);
    return {
      profile: { slug: page.slug, displayName: page.displayName },
      config: { ...page, donateUrl },
      setup: {
        donateUrl,
        webhookUrl: `${url}/hooks/payments/${page.slug}`,
        hasWebhookSecret: secret !== null,
        webhookVerifiedAt: verifiedAt,
        ready: issues.length === 0,
        issues,
      },
    };
  }
}
