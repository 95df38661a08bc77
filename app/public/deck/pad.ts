// The control panel: everything that is pressed in mid-show, beside or over OBS. It keeps nothing but how the
// user likes to see it; every switch lives on the server, so any number of panels shows the same.
import type { ConnectionInfo, ReaderStatus, TikTokAccountState } from '../../types/live.ts';
import type { ControlsInfo } from '../../types/playback.ts';
import { Announced } from '../shared/lib/announced.ts';
import { callApi } from '../shared/lib/api.ts';
import { onLost, onReconnect } from '../shared/lib/channel.ts';
import { byId, el } from '../shared/lib/dom.ts';
import { drawNamedIcons } from '../shared/lib/icon-markup.ts';
import { readAccount } from '../shared/lib/live-room.ts';
import { keepOldEntriesOut } from '../shared/lib/own-fields.ts';
import { pressOncePerDoubleClick } from '../shared/lib/single-press.ts';
import { openSetupPages } from '../shared/lib/switch-window.ts';
import { ConnectBox } from './pad/connect-box.ts';
import { ConnectionTooltip } from './pad/connection-tooltip.ts';
import { LogView } from './pad/log-view.ts';
import { dragOwnWindow } from './pad/own-window.ts';
import { masterVolume, pauseButtons } from './pad/switches.ts';
import { startTempleBlock } from './pad/temple.ts';
import { TestGiftRow } from './pad/test-gift-row.ts';
import { dungBoChinhCo } from './pad/tile-size.ts';
import { Deck } from './page/shared-deck.ts';
import { startTileGrid } from './tiles/tile-grid.ts';
import { VideoTile } from './tiles/video-tile.ts';

const CHE_DO_APP = new URLSearchParams(location.search).get('cheDo') === 'app';
const { socket } = Deck;

drawNamedIcons();
pressOncePerDoubleClick();
keepOldEntriesOut();
document.body.classList.toggle('che-do-app', CHE_DO_APP);
if (CHE_DO_APP) {
  const wayBack = byId<HTMLButtonElement>('pad-thiet-lap');
  wayBack.hidden = false;
  wayBack.onclick = () => {
    wayBack.disabled = true;
    void openSetupPages();
  };
  // The browser's way back shows this page as it was left.
  window.addEventListener('pageshow', () => {
    wayBack.disabled = false;
  });
}
dragOwnWindow(byId('pad-bar'), byId('pad-resize'));

const box = new ConnectBox();
const tooltip = new ConnectionTooltip(byId('ket-noi'), CHE_DO_APP);
const status = new Announced<ReaderStatus>(news => {
  tooltip.hear(news);
  box.hear(news);
});
socket.on('connection-status', status.hear);
onLost(socket, () => box.loseApp());

/**
 * Reads the connection once at page load; afterwards the socket's announcements keep it current. A
 * failed read is silent and leaves the box and tooltip as they stand.
 */
async function readConnection(): Promise<void> {
  // Taken before the request leaves, so the answer is tied to the moment of asking and not to that
  // of its arrival.
  const take = status.ask();
  const { ok, data } = await callApi<ConnectionInfo>('/api/connection');
  if (!ok) return;
  take(data);
  // An empty current name falls back to the saved one. The box accepts it only while its field is
  // empty, so a name already typed or painted there stays.
  box.suggest(data.username || data.savedUsername);
}

const volume = masterVolume();
const pause = pauseButtons();
/**
 * The effects section is shown only while effects are switched on at the server.
 */
const effects = new Announced<boolean>(enabled => {
  byId('fx-section').hidden = !enabled;
});
const account = new Announced<TikTokAccountState>(tooltip.ghiNhoTaiKhoan);
socket.on('master-volume', news => volume.hear(news.volume));
socket.on('pause-state', news => pause.hear(news.paused));
socket.on('effects-state', news => effects.hear(news.enabled));
socket.on('account-state', account.hear);

async function readControls(): Promise<void> {
  // All four are asked before either request goes out; one reply then fills volume, pause and
  // effects together.
  const take = { volume: volume.ask(), pause: pause.ask(), effects: effects.ask(), account: account.ask() };
  void readAccount(account);
  const { ok, data } = await callApi<ControlsInfo>('/api/controls');
  if (!ok) return;
  take.volume(data.masterVolume);
  take.pause(data.paused);
  take.effects(data.effectsEnabled);
  // The reply may come without an account; the separate `readAccount` above is then the only one
  // to supply it.
  if (data.account) take.account(data.account);
}

const videoGrid = byId('pad-grid');
startTileGrid(
  videoGrid,
  ({ id }) => new VideoTile(id, el('button', { type: 'button', className: 'deck-tile' })),
);
// Follows the whole list, since only that can turn empty; an edit of a single tile is told as
// `slot` and leaves the count alone.
Deck.on('slots', () => {
  byId('pad-trong').hidden = Deck.state.slots.length > 0;
});

startTempleBlock(socket);
new TestGiftRow();
const log = new LogView();

const soundGrid = byId('sound-grid');
dungBoChinhCo(videoGrid, byId('video-dau'), 'Kích thước ô video', 'deckPad.tileSize');
dungBoChinhCo(soundGrid, byId('am-dau'), 'Kích thước ô âm thanh', 'deckPad.soundTileSize');
// The sound board is a script of its own, and without it the rest of the panel still starts.
void globalThis.SoundBoard?.init({
  grid: soundGrid,
  empty: byId('sound-trong'),
  stopAllBtn: byId('stop-all-btn'),
  nhacBtn: byId<HTMLButtonElement>('nhac-btn'),
  nhacCoChu: true,
});

/**
 * Turns true only at the end of a complete start. Until then a reconnect runs the whole start
 * again; afterwards it reads just the controls.
 */
let hasStarted = false;

/**
 * Loads in order: the tiles come last of the three lists, because their arrival is announced and
 * listeners then find clips and overlays in place. A failure in any awaited step skips all that
 * follows, including `appReady`. The controls aren't awaited, so a slow answer there holds nothing
 * up.
 */
async function start(): Promise<void> {
  await Deck.loadVideos();
  await Deck.loadChannels();
  await Deck.loadSlots();
  void readControls();
  await log.read();
  globalThis.appReady?.();
  hasStarted = true;
}

/**
 * A failure is only logged; the next reconnect is what tries again.
 */
const tryStart = () => void start().catch(error => console.error(error));

// Kept out of `start`, so the connect box gets its status even when the deck's lists can't be
// loaded.
void readConnection();
// The TikTok account is the one thing here that a new connection is not told, unless the app was away at the start.
onReconnect(socket, () => (hasStarted ? readControls() : tryStart()));
tryStart();
