// The deck page: a press on a tile plays its clip on air at once.
import { onReconnect } from '../shared/lib/channel.ts';
import { byId } from '../shared/lib/dom.ts';
import { startOverlays } from './page/overlays.ts';
import { startPlaybackLog } from './page/playback-log.ts';
import { startTileCards } from './page/tile-card.ts';

const withIcon = (id: string, icon: string, text: string): HTMLButtonElement => {
  const button = byId<HTMLButtonElement>(id);
  button.innerHTML = `${vzlIcon(icon, 'vzl-icon--xs')} ${text}`;
  return button;
};

const loadOverlays = startOverlays(byId('ds-overlay'), withIcon('them-overlay', 'plus', 'Thêm overlay'));
startTileCards(byId('deck-grid'));
startPlaybackLog(byId('nhat-ky'), byId('nhat-ky-trong'));

void globalThis.SoundBoard?.init({
  grid: byId('sound-grid'),
  stopAllBtn: withIcon('stop-all-btn', 'stop', 'Tắt hết'),
  nhacBtn: withIcon('nhac-btn', 'pause', 'Tạm dừng nhạc'),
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
