// Keeps the app's own Chrome out of sight and idle while it reads a room. Never used on the user's Chrome.
import { setTimeout as sleep } from 'node:timers/promises';
import type { CDPSession, Page } from 'playwright-core';
import type { ChromeLauncher } from '../chrome/chrome-launcher.ts';
import { isLoginPage } from './tiktok-addresses.ts';

const MINIMISE_TRIES = 4;
const MINIMISE_PAUSE_MS = 400;

/**
 * Runs in the LIVE page: the room's messages come whatever the video does, and nobody watches it. The
 * player starts itself again after a reconnect or a change of quality, hence the listener and the sweep.
 */
const MUZZLE_PLAYER = `(() => {
  if (window.__vzlPlayerMuzzled) return;
  window.__vzlPlayerMuzzled = true;
  const pause = video => { try { video.pause(); } catch {} };
  const pauseAll = () => document.querySelectorAll('video').forEach(pause);
  document.addEventListener('play', event => {
    if (event.target instanceof HTMLVideoElement) pause(event.target);
  }, true);
  setInterval(pauseAll, 5000);
  pauseAll();
})()`;

/** A window still being built ignores the command, so its state is read back. */
async function minimise(session: CDPSession): Promise<boolean> {
  const { windowId } = await session.send('Browser.getWindowForTarget');
  for (let attempt = 0; attempt < MINIMISE_TRIES; attempt++) {
    await session.send('Browser.setWindowBounds', { windowId, bounds: { windowState: 'minimized' } });
    const { bounds } = await session.send('Browser.getWindowBounds', { windowId });
    if (bounds.windowState === 'minimized') return true;
    await sleep(MINIMISE_PAUSE_MS);
  }
  return false;
}

/** Hides at the system's level first: minimising would pull a hidden window back into the task bar. */
export async function hideChrome(launcher: ChromeLauncher, session: CDPSession): Promise<void> {
  launcher.hidden = (await launcher.applyVisibility(true)) || (await minimise(session).catch(() => false));
}

/** For a page on which the user has to act: not every system can bring back a window that was put out of sight. */
export async function showWindow(page: Page): Promise<void> {
  const session = await page.context().newCDPSession(page);
  const { windowId } = await session.send('Browser.getWindowForTarget');
  // A minimised window takes no place.
  await session.send('Browser.setWindowBounds', { windowId, bounds: { windowState: 'normal' } });
  const bounds = { left: 60, top: 60, width: 1280, height: 800 };
  await session.send('Browser.setWindowBounds', { windowId, bounds });
}

/** Stops the player and closes the tab that the TikTok login left open. */
export async function trimBrowserLoad(page: Page): Promise<void> {
  await page.evaluate(MUZZLE_PLAYER).catch(() => {});
  const session = await page.context().newCDPSession(page);
  const { targetInfo: own } = await session.send('Target.getTargetInfo');
  const { targetInfos } = await session.send('Target.getTargets');
  for (const { targetId, type, url } of targetInfos) {
    const isLeftover = type === 'page' && targetId !== own.targetId && isLoginPage(url);
    if (isLeftover) await session.send('Target.closeTarget', { targetId }).catch(() => {});
  }
  await session.detach();
}
