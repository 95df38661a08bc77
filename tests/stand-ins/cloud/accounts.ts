import { randomUUID } from 'node:crypto';
import type { Request } from 'express';
import type { CloudRole } from '../../../app/types/cloud.ts';
import { Refusal, type Service } from './service.ts';

export interface Account {
  username: string;
  password: string;
  email: string;
  role: CloudRole;
  maPartner: string | null;
  isLocked: boolean;
}

/** The accounts that exist from the start; all have the same password. */
export const STREAMER = '0900000001';
export const PARTNER = '0900000002';
export const OWNER = '0900000003';
export const PASSWORD = 'mat-khau-thu';

export class Accounts {
  readonly all: Account[] = [];
  /**
   * The key is the token. The value holds the account object itself, so locking an account takes
   * effect on the next request of a machine that is already signed in.
   */
  private readonly devices = new Map<string, { account: Account; deviceName: string }>();

  constructor({ open, api, keys }: Service) {
    this.add(STREAMER);
    this.add(PARTNER, { role: 'partner', maPartner: 'P48213' });
    this.add(OWNER, { role: 'owner' });
    open.post('/api/app/auth/device/login', (req, res) => res.json(this.login(req.body)));
    open.post('/api/app/auth/register', (req, res) => {
      const { phone, password, email } = req.body;
      // `add` does not look for duplicates, so the number has to be checked here first.
      if (this.find(phone)) throw new Refusal(409, 'Số điện thoại này đã có tài khoản.');
      res.status(201).json({ ok: true, username: this.add(phone, { password, email }).username });
    });
    // `of` throws a 401 for an unknown token before the lock is looked at, so what follows can
    // rely on a known account.
    api.use((req, _res, next) => {
      if (this.of(req).isLocked) throw new Refusal(403, 'Tài khoản đã bị khoá.');
      next();
    });
    api.post('/auth/logout', (req, res) => res.json({ ok: this.devices.delete(tokenOf(req)) }));
    keys.set('revoke', { help: 'sign every machine out', run: () => this.revokeAll() });
  }

  /**
   * `facts` is spread last and wins over the defaults, which give a plain user the common
   * password.
   */
  add(username: string, facts: Partial<Account> = {}): Account {
    const email = `${username}@mail.example`;
    const account: Account = {
      username,
      password: PASSWORD,
      email,
      role: 'user',
      maPartner: null,
      isLocked: false,
      ...facts,
    };
    this.all.push(account);
    return account;
  }

  find(phoneOrEmail: string): Account | undefined {
    return this.all.find(({ username, email }) => phoneOrEmail === username || phoneOrEmail === email);
  }

  /** The account that a password opens. */
  check(username: string, password: string): Account {
    // An unknown name and a wrong password get the same 401; that an account is locked is told
    // only to someone with the right password.
    const account = this.find(username);
    if (!account || account.password !== password) throw new Refusal(401, 'Sai số điện thoại hoặc mật khẩu.');
    if (account.isLocked) throw new Refusal(403, 'Tài khoản đã bị khoá.');
    return account;
  }

  deviceOf(req: Request): { account: Account; deviceName: string } {
    const device = this.devices.get(tokenOf(req));
    if (!device) throw new Refusal(401, 'Token không hợp lệ.');
    return device;
  }

  of(req: Request): Account {
    return this.deviceOf(req).account;
  }

  /**
   * The accounts stay; the next request with an old token gets a 401 and the machine has to log in
   * again.
   */
  revokeAll(): void {
    this.devices.clear();
  }

  private login(body: { username: string; password: string; deviceName: string }) {
    const account = this.check(body.username, body.password);
    // A new token for each login leaves the account's other machines signed in.
    const token = randomUUID();
    this.devices.set(token, { account, deviceName: body.deviceName });
    const { username, role, maPartner } = account;
    return { token, account: { username, role, maPartner, expiresAt: '2099-01-01T00:00:00.000Z' } };
  }
}

/**
 * A missing header gives an empty string, which is not a token from `randomUUID`, so `deviceOf`
 * refuses it.
 */
const tokenOf = (req: Request): string => req.get('authorization')?.replace('Bearer ', '') ?? '';
