// The navigation rail of every setup page. It stands after the page's markup, wraps it into the content
// column beside the rail, and keeps its live blocks in step with every other window.
import type { CloudStatus } from '../../types/cloud.ts';
import type { ConnectionInfo } from '../../types/live.ts';
import type { ControlsInfo } from '../../types/playback.ts';
import { Announced } from './lib/announced.ts';
import { callApi } from './lib/api.ts';
import { hasChannelClient, onReconnect, openChannel } from './lib/channel.ts';
import { addStyles, el } from './lib/dom.ts';
import { readAccount } from './lib/live-room.ts';
import { keepOldEntriesOut } from './lib/own-fields.ts';
import { mountAppLogout } from './lib/sidebar/app-logout.ts';
import { versionBlock } from './lib/sidebar/app-version.ts';
import { brandBlock } from './lib/sidebar/brand.ts';
import { cloudBlocks } from './lib/sidebar/cloud-account.ts';
import { controlPanelButton } from './lib/sidebar/control-panel.ts';
import { effectsSwitch } from './lib/sidebar/effects-switch.ts';
import { navRows, toMucCon } from './lib/sidebar/navigation.ts';
import railStyles from './lib/sidebar/rail.css' with { type: 'text' };
import { studioButton } from './lib/sidebar/studio-button.ts';
import { accountStrip } from './lib/sidebar/tiktok-account.ts';
import { warmThumbsLater } from './lib/sidebar/warm-thumbs.ts';
import { wrapPage } from './lib/sidebar/wrap-page.ts';
import { pressOncePerDoubleClick } from './lib/single-press.ts';
import { openControlPanel } from './lib/switch-window.ts';

pressOncePerDoubleClick();
keepOldEntriesOut();
globalThis.openControlPanel = openControlPanel;

// The prefix match also finds a link that carries a version query, so a page that brings the theme
// itself does not load it twice.
if (!document.querySelector('link[href^="/shared/theme.css"]')) {
  document.head.append(el('link', { rel: 'stylesheet', href: '/shared/theme.css' }));
}
addStyles('vzl-thanh-ben', railStyles);

const { element: effectsButton, effects } = effectsSwitch();
const { element: accountButton, account, connection } = accountStrip();
const cloud = cloudBlocks();
/**
 * Stays empty until readControls learns that authEnabled is set.
 */
const logoutSlot = el('div', { id: 'nav-app-logout' });
const cloudAccount = new Announced<CloudStatus>(cloud.veTaiKhoanMay);
globalThis.veTaiKhoanMay = cloudAccount.hear;

/**
 * Built detached: nothing here shows until wrapPage puts the rail into the page, and the live
 * blocks are filled later by the requests and channel events below.
 */
const rail = el(
  'aside',
  { className: 'nav-rail' },
  brandBlock(),
  cloud.box,
  effectsButton,
  navRows(location.pathname),
  studioButton(),
  controlPanelButton(),
  logoutSlot,
  el(
    'div',
    { className: 'nav-chan' },
    cloud.partnerEntry,
    accountButton,
    el(
      'footer',
      {},
      el('div', {}, el('b', {}, 'Velmora'), el('small', {}, 'Công cụ cho buổi LIVE')),
      versionBlock(),
    ),
  ),
);

/**
 * Called once while the rail is still detached, then after each hash change and each 'vzl-muc-con'
 * event, since navRows was given only the path.
 */
function light(): void {
  toMucCon(rail);
}

/**
 * Runs at load and again after a reconnection. A refused request changes nothing, so the block
 * keeps what it last showed.
 */
async function readCloudAccount(): Promise<void> {
  const take = cloudAccount.ask();
  const { ok, data } = await callApi<CloudStatus>('/api/cloud/status');
  if (ok) take(data);
}

/** The server sends the reader's status and the effects switch to every new connection. */
async function followRoom(): Promise<void> {
  if (!hasChannelClient()) return;
  // One connection serves the page: if __navSocket is already set, the handlers below are added to
  // that channel instead of opening another.
  globalThis.__navSocket ??= openChannel();
  const channel = globalThis.__navSocket;
  channel.on('connection-status', connection.hear);
  channel.on('effects-state', ({ enabled }) => effects.hear(enabled));
  channel.on('account-state', account.hear);
  // The account and the cloud status are not among what a new connection is sent, so whatever
  // changed while the line was down has to be asked for again.
  onReconnect(channel, readControls);
  onReconnect(channel, readCloudAccount);
  // The handlers are in place before this request leaves, so a status announced while it is on its
  // way is heard too. ask() comes before the wait, as in the other readers; keep that order.
  const takeConnection = connection.ask();
  const { ok, data } = await callApi<ConnectionInfo>('/api/connection');
  if (ok) takeConnection(data);
}

/**
 * One answer feeds three parts of the rail: the effects switch, the account strip and the logout
 * slot.
 */
async function readControls(): Promise<void> {
  const take = { effects: effects.ask(), account: account.ask() };
  // Runs beside the request below and is not awaited, so neither holds up the other.
  void readAccount(account);
  const { ok, data } = await callApi<ControlsInfo>('/api/controls');
  if (!ok) return;
  take.effects(data.effectsEnabled);
  // An answer without an account leaves the strip as it is.
  if (data.account) take.account(data.account);
  // A reconnection comes through here again, so the same slot can be handed over more than once.
  if (data.authEnabled) mountAppLogout(logoutSlot);
}

// None of the requests is awaited: the rail goes into the page at once, however slowly the server
// answers.
void readCloudAccount();
light();
window.addEventListener('hashchange', light);
window.addEventListener('vzl-muc-con', light);
wrapPage(rail);
void followRoom();
void readControls();
warmThumbsLater();

if (!document.querySelector('script[src^="/shared/chen-obs.js"]')) {
  document.head.append(el('script', { src: '/shared/chen-obs.js?v=20261104', defer: true }));
}
