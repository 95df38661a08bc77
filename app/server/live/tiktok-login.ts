// The user's own login to TikTok, in a tab of the Chrome that reads the rooms.
import type { Browser, BrowserContext } from 'playwright-core';
import { messageOf } from '../../common/message-of.ts';
import { chromeLauncher } from '../chrome/chrome-launcher.ts';
import { inSureChrome, trongChrome } from '../chrome/in-chrome.ts';
import type { EventChannel } from '../core/event-channel.ts';
import { UserError } from '../core/http.ts';
import { isHeld } from '../core/port.ts';
import { docCongTac } from '../store/index.ts';
import { showWindow } from './quiet-chrome.ts';
import { announceAccount, coDangNhap, profileHasTikTokLogin, tiktokAccount } from './tiktok-account.ts';
import { LOGIN_PAGE } from './tiktok-addresses.ts';

const NOT_OPENED = 'Không mở được Chrome';

/**
 * Whether the profile had a login when the login page was opened, or has got one since. Whoever logs in anew, after a
 * refusal or with another account, needs the window in spite of the old login. Null while Chrome is too busy to tell.
 */
let hadLogin: boolean | null = true;

/** The ids of the tabs that were opened for the login; they stay the same wherever it leads. Null as above. */
let loginTabs: string[] | null = [];

async function look(
  context: BrowserContext,
  browser: Browser,
): Promise<{ loggedIn: boolean; isOpen: boolean }> {
  const session = await browser.newBrowserCDPSession();
  const { targetInfos } = await session.send('Target.getTargets');
  const tabs = targetInfos.filter(({ type }) => type === 'page').map(({ targetId }) => targetId);
  loginTabs ??= tabs;
  const isOpen = loginTabs.some(id => tabs.includes(id));
  const loggedIn = await coDangNhap(context); // after the tabs: a login closes its tab only when it is complete
  hadLogin ??= loggedIn;
  return { loggedIn, isOpen };
}

/** For a Chrome that already runs, and so opens no start page. */
async function openLoginTab(context: BrowserContext): Promise<void> {
  const tab = await context.newPage();
  const session = await context.newCDPSession(tab);
  const { targetInfo } = await session.send('Target.getTargetInfo');
  loginTabs?.push(targetInfo.targetId);
  // The tab stands now: a page that does not load says so there, and a hidden window may still be revealed.
  await tab.goto(LOGIN_PAGE, { waitUntil: 'commit' }).catch(() => {});
  if (chromeLauncher.owns) await showWindow(tab).catch(() => {});
}

export async function openLoginPage(): Promise<void> {
  const { started } = await chromeLauncher.ensure({ hidden: false, url: LOGIN_PAGE }).catch(error => {
    throw new UserError(500, messageOf(error) || NOT_OPENED);
  });
  if (started) {
    hadLogin = loginTabs = null;
    await trongChrome(look);
  } else {
    hadLogin = await profileHasTikTokLogin();
    await inSureChrome(openLoginTab).catch(() => {
      throw new UserError(500, NOT_OPENED);
    });
  }
  await chromeLauncher.reveal();
  tiktokAccount.invalidate();
}

/** Once the login is complete the user is done with that window. */
function afterLogin(io: EventChannel): void {
  tiktokAccount.invalidate();
  if (hadLogin) return;
  hadLogin = true;
  chromeLauncher.leaveToApp();
  void announceAccount(io);
  if (docCongTac('chrome_hidden') && chromeLauncher.owns && !chromeLauncher.hidden) {
    void chromeLauncher.applyVisibility(true);
  }
}

/** `loggedIn` is null when no Chrome can be asked; `isOpen`: the user may still be at it. */
export async function lookAtLogin(io: EventChannel): Promise<{ loggedIn: boolean | null; isOpen: boolean }> {
  const found = await trongChrome(look);
  if (found?.loggedIn) afterLogin(io);
  // Whoever does not answer may only be busy. Every page that opens looks here: the port is asked only during a login.
  const isThere =
    found?.isOpen ?? (chromeLauncher.owns || (!hadLogin && (await isHeld(chromeLauncher.port))));
  const isOpen = isThere && !chromeLauncher.hidden;
  if (!isOpen) chromeLauncher.leaveToApp();
  return { loggedIn: found?.loggedIn ?? null, isOpen };
}
