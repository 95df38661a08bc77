// The TikTok account of the reader's Chrome profile: which one it is, and its logout. Chrome itself is
// asked; its cookie files are enciphered, and are only ever deleted.
import { setTimeout as sleep } from 'node:timers/promises';
import type { BrowserContext } from 'playwright-core';
import { systemClock } from '../../common/clock.ts';
import { asFields } from '../../common/fields.ts';
import { firstOf } from '../../common/first-of.ts';
import type { TikTokAccountState } from '../../types/live.ts';
import { clearProfileCookies, profileHasBeenUsed } from '../chrome/chrome-profile.ts';
import { runsPrivateProfile, trongChrome } from '../chrome/in-chrome.ts';
import type { EventChannel } from '../core/event-channel.ts';
import { UserError } from '../core/http.ts';
import type { BrowserConnectionManager } from './reader.ts';
import { TIKTOK_ORIGIN } from './tiktok-addresses.ts';

/** TikTok sets these only once a login is complete, its second factor included. */
const AUTH_COOKIE_NAMES = ['sessionid', 'sessionid_ss', 'sid_tt', 'sid_guard'];

const CACHE_MS = 30_000;
const INFO_LIMIT_MS = 8000;
/** Before each attempt to delete the cookie files: the stopped Chrome lets go of them one by one. */
const WIPE_WAITS_MS = [150, 350, 700, 1200];

const NAME_KEYS = ['username', 'unique_id', 'screen_name', 'nickname'];

export async function coDangNhap(context: BrowserContext): Promise<boolean> {
  const cookies = await context.cookies(TIKTOK_ORIGIN);
  return cookies.some(({ name, value }) => AUTH_COOKIE_NAMES.includes(name) && value !== '');
}

/** Whether the running Chrome holds a TikTok login; null when none can be asked. */
export const profileHasTikTokLogin = (): Promise<boolean | null> => trongChrome(coDangNhap);

/** The name in TikTok's account-info answer, whose shape has changed more than once. */
export function accountName(answer: unknown): string | null {
  const data = asFields(asFields(answer)['data'] ?? answer);
  const connects = Array.isArray(data['connects']) ? data['connects'] : [];
  const name = firstOf(data, NAME_KEYS) ?? firstOf(asFields(connects[0]), ['screen_name']);
  return name === undefined ? null : String(name);
}

async function readUsername({ request }: BrowserContext): Promise<string | null> {
  try {
    const address = `${TIKTOK_ORIGIN}/passport/web/account/info/?aid=1459`;
    const answer = await request.get(address, { timeout: INFO_LIMIT_MS });
    return answer.ok() ? accountName(await answer.json()) : null;
  } catch {
    return null; // a login without a known name is still a login
  }
}

async function readFromChrome(context: BrowserContext): Promise<TikTokAccountState> {
  const loggedIn = await coDangNhap(context);
  return { running: true, loggedIn, username: loggedIn ? await readUsername(context) : null };
}

/** Never fails. */
async function lookIntoChrome(): Promise<TikTokAccountState> {
  const found = await trongChrome(readFromChrome);
  return found ?? { running: false, loggedIn: profileHasBeenUsed() ? null : false, username: null };
}

class TikTokAccount {
  /** What the last look found; null until there was one since the account last changed. */
  known: TikTokAccountState | null = null;
  private lastLook: { state: Promise<TikTokAccountState>; at: number } | null = null;

  /** Windows that open together share one look into Chrome. */
  read(force = false): Promise<TikTokAccountState> {
    if (force || !this.lastLook || systemClock.steady() - this.lastLook.at >= CACHE_MS) {
      const look = { state: lookIntoChrome(), at: systemClock.steady() };
      this.lastLook = look;
      void look.state.then(state => {
        if (this.lastLook === look) this.known = state;
      });
    }
    return this.lastLook.state;
  }

  /** The account has changed: also a look that is still under way is not remembered. */
  invalidate(): void {
    this.lastLook = this.known = null;
  }

  /** True: the running Chrome is free of TikTok logins; false: one is left; null: no Chrome of ours runs. */
  async clearLiveCookies(): Promise<boolean | null> {
    const isClear = await trongChrome(async (context, browser) => {
      if (!(await runsPrivateProfile(browser))) return null;
      await context.clearCookies({ domain: /(^|\.)tiktok\.com$/i });
      // TikTok may keep the login on another domain; this profile serves nothing but the app.
      if (await coDangNhap(context)) await context.clearCookies();
      return !(await coDangNhap(context));
    });
    this.invalidate();
    return isClear;
  }
}

export const tiktokAccount = new TikTokAccount();

/** Tells every open page which account Chrome holds now. */
export async function announceAccount(io: EventChannel): Promise<TikTokAccountState> {
  const account = await tiktokAccount.read(true);
  io.emit('account-state', account);
  return account;
}

async function wipeCookieFiles(): Promise<ReturnType<typeof clearProfileCookies>> {
  let result = { removed: 0, stillThere: true };
  for (const wait of WIPE_WAITS_MS) {
    await sleep(wait);
    result = clearProfileCookies();
    if (!result.stillThere) break;
  }
  return result;
}

/**
 * Logs the profile out of TikTok. All three steps are needed: an open TikTok page would bring the cookies
 * back, and the cookie files of a killed Chrome may still hold the login. The pages are told the new state
 * whatever comes of it.
 */
export async function logOutOfTikTok(reader: BrowserConnectionManager, io: EventChannel) {
  const liveCleared = await tiktokAccount.clearLiveCookies();
  await reader.disconnect().catch(error => console.error('[tiktok] disconnect:', error));
  const { removed, stillThere } = await wipeCookieFiles();
  tiktokAccount.invalidate();
  const account = await announceAccount(io);
  if (stillThere && liveCleared !== true) {
    throw new UserError(
      500,
      'Chưa đăng xuất được: Chrome vẫn đang giữ kho cookie. Đóng hết cửa sổ Chrome của app rồi thử lại.',
      { account },
    );
  }
  return { ok: true, liveCleared, cookiesRemoved: removed, account };
}
