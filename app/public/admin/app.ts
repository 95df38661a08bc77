// The main admin page. It owns no data: each card draws what the server last said, and asks for every change.
import { tachId } from '../../common/player-filter.ts';
import { onReconnect, openChannel } from '../shared/lib/channel.ts';
import { byId } from '../shared/lib/dom.ts';
import { gaVongChoVideo } from '../shared/lib/media/hover-preview.ts';
import { tenVideo } from '../shared/lib/media/library-files.ts';
import { channelUrl } from '../shared/lib/overlay-rows.ts';
import { docGiay, docGiayAm, giayRaChu, moTaGiay } from '../shared/lib/seconds.ts';
import * as activityLog from './cards/activity-log.ts';
import * as backup from './cards/backup.ts';
import * as connection from './cards/connection.ts';
import * as exportDialog from './cards/export-dialog.ts';
import * as gifts from './cards/gifts.ts';
import * as library from './cards/library.ts';
import * as libraryTabs from './cards/library-tabs.ts';
import * as obs from './cards/obs.ts';
import * as obsScene from './cards/obs-scene.ts';
import * as overlays from './cards/overlays.ts';
import { readTakeTurns } from './cards/take-turns.ts';
import * as tiktokBrowser from './cards/tiktok-browser.ts';
import * as uploads from './cards/uploads.ts';
import { apiCloud } from './cloud/api.ts';
import * as cloudBackups from './cloud/backups.ts';
import { loadCloud, startCloud } from './cloud/card.ts';
import { loadDaNho } from './cloud/sign-in.ts';
import * as cloudStatus from './cloud/status.ts';
import { gioMay } from './cloud/words.ts';
import * as blocks from './lib/blocks.ts';
import { caches, followOtherWindows, readAgain } from './lib/caches.ts';
import { tachDiaChiObs } from './lib/obs-link.ts';
import * as prompt from './lib/prompt-dialog.ts';
import * as ruleTexts from './lib/rule-texts.ts';
import * as rules from './rules/card.ts';
import { dungNgheAm } from './rules/listening.ts';
import * as store from './store/tab.ts';

// First of all, and every listener in the same turn: the server tells a new connection its state at once.
const channel = openChannel();

overlays.startOverlays(byId('the-overlay'), channel);
connection.startConnection(byId('the-tiktok'), channel);
activityLog.startActivityLog(byId('the-nhat-ky'), channel);
library.startLibrary(byId('the-thu-vien'));
store.startStore(byId('store-tools'), byId('store-content'), channel);
rules.startRules(byId('the-luat'), channel);
obs.startObs(byId('the-obs'), byId('rule-obs'), channel);
gifts.startGifts(byId('the-ban-thu'), channel);
backup.startBackup(byId('the-sao-luu'));
startCloud(byId('the-dam-may'));

/** What the cards share, in the order in which they need it. */
async function init(): Promise<void> {
  await readAgain('channels');
  await readAgain('videos');
  await readAgain('rules');
  globalThis.appReady?.();
  // Last, so that the cloud service never holds up the page.
  await loadCloud();
}

/** Without an answer the loading screen leaves by itself, and the next connection starts over. */
const start = () => void init().catch(error => console.error(error));

// The page's functions and lists under their names, for other scripts and for the console
Object.assign(
  globalThis,
  { init, tenVideo, channelUrl, gaVongChoVideo, tachDiaChiObs },
  { docGiay, moTaGiay, docGiayAm, giayRaChu, dungNgheAm, tachIdNguoiChoi: tachId },
  { apiCloud, gioMay, loadDaNho },
  blocks,
  prompt,
  ruleTexts,
  overlays,
  connection,
  tiktokBrowser,
  activityLog,
  library,
  libraryTabs,
  store,
  uploads,
  backup,
  exportDialog,
  cloudStatus,
  cloudBackups,
  rules,
  obs,
  obsScene,
  gifts,
);
Object.defineProperties(globalThis, {
  channelsCache: { get: () => caches.channels },
  videosCache: { get: () => caches.videos },
  giftsCache: { get: () => caches.gifts },
  rulesCache: { get: () => caches.rules },
});

onReconnect(channel, start);
followOtherWindows();
start();
void readTakeTurns();
