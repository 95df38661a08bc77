// The deck page: a press on a tile plays its clip on air at once.
import { onReconnect } from '../shared/lib/channel.ts';
import { byId } from '../shared/lib/dom.ts';
import { drawNamedIcons } from '../shared/lib/icon-markup.ts';
import { startOverlays } from './page/overlays.ts';
import { startPlaybackLog } from './page/playback-log.ts';
import { Deck } from './page/shared-deck.ts';
import { startTileCards } from './page/tile-card.ts';

drawNamedIcons();
const loadOverlays = startOverlays(byId('ds-overlay'), byId('them-overlay'));
startTileCards(byId('deck-grid'));
startPlaybackLog(byId('nhat-ky'), byId('nhat-ky-trong'));

void globalThis.SoundBoard?.init({
  grid: byId('sound-grid'),
  stopAllBtn: byId('stop-all-btn'),
  nhacBtn: byId<HTMLButtonElement>('nhac-btn'),
  nhacCoChu: true,
});

async function start(): Promise<void> {
  await Deck.loadVideos();
  await loadOverlays();
  await Deck.loadSlots();
  globalThis.appReady?.();
}

/** Without an answer the loading screen leaves by itself, and the next connection starts over. */
const tryStart = () => void start().catch(error => console.error(error));

onReconnect(Deck.socket, tryStart);
tryStart();
