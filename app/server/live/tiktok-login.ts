// The user's own login to TikTok, in a tab of the Chrome that reads the rooms.
import type { Browser, BrowserContext } from 'playwright-core';
import { messageOf } from '../../common/message-of.ts';
import { chromeLauncher } from '../chrome/chrome-launcher.ts';
import { trongChrome } from '../chrome/in-chrome.ts';
import type { EventChannel } from '../core/event-channel.ts';
import { UserError } from '../core/http.ts';
import { docCongTac } from '../store/index.ts';
import { showWindow } from './quiet-chrome.ts';
import { announceAccount, coDangNhap, profileHasTikTokLogin, tiktokAccount } from './tiktok-account.ts';
import { LOGIN_PAGE } from './tiktok-addresses.ts';

/** Whether the login page was opened for a profile without a login, and the user has yet to complete it. */
let awaitsLogin = false;

/** The ids of the tabs that were opened for the login; they stay the same wherever it leads. */
const loginTabs: string[] = [];

async function openTabs(browser: Browser): Promise<string[]> {
  const session = await browser.newBrowserCDPSession();
  const { targetInfos } = await session.send('Target.getTargets');
  return targetInfos.filter(({ type }) => type === 'page').map(({ targetId }) => targetId);
}

async function openLoginTab(context: BrowserContext): Promise<string[]> {
  const tab = await context.newPage();
  await tab.goto(LOGIN_PAGE, { waitUntil: 'commit' });
  if (chromeLauncher.owns) await showWindow(tab);
  const session = await context.newCDPSession(tab);
  const { targetInfo } = await session.send('Target.getTargetInfo');
  return [targetInfo.targetId];
}

export async function openLoginPage(): Promise<void> {
  const { started } = await chromeLauncher.ensure({ hidden: false, url: LOGIN_PAGE }).catch(error => {
    throw new UserError(500, messageOf(error) || 'Không mở được Chrome');
  });
  // Whoever logs in anew, after a refusal or with another account, needs the window in spite of the old login.
  awaitsLogin = !(await profileHasTikTokLogin());
  // A Chrome that already runs opens no start page, so the login page gets a tab of its own.
  const tabs = await trongChrome((context, browser) => (started ? openTabs(browser) : openLoginTab(context)));
  loginTabs.push(...(tabs ?? []));
  await chromeLauncher.reveal();
  tiktokAccount.invalidate();
}

/** Once the login is complete the user is done with that window. */
function afterLogin(io: EventChannel): void {
  tiktokAccount.invalidate();
  if (!awaitsLogin) return;
  awaitsLogin = false;
  chromeLauncher.leaveToApp();
  void announceAccount(io);
  if (docCongTac('chrome_hidden') && chromeLauncher.owns && !chromeLauncher.hidden) {
    void chromeLauncher.applyVisibility(true);
  }
}

/** `loggedIn` is null when no Chrome can be asked; `isOpen`: the user may still be at it. */
export async function lookAtLogin(io: EventChannel): Promise<{ loggedIn: boolean | null; isOpen: boolean }> {
  const found = await trongChrome(async (context, browser) => {
    const tabs = await openTabs(browser); // before the cookies: a login closes its tab only when it is complete
    return { isOpen: loginTabs.some(id => tabs.includes(id)), loggedIn: await coDangNhap(context) };
  });
  if (found?.loggedIn) afterLogin(io);
  // A Chrome of ours that runs and does not answer is busy.
  const isOpen = found ? found.isOpen && !chromeLauncher.hidden : chromeLauncher.owns;
  if (!isOpen) chromeLauncher.leaveToApp();
  return { loggedIn: found?.loggedIn ?? null, isOpen };
}
