// The hidden window through which this machine's own speakers play; without the desktop app, a tab behind others.
import { openChannel } from '../shared/lib/channel.ts';
import { byId } from '../shared/lib/dom.ts';

const SILENCE = 'data:audio/wav;base64,UklGRiYAAABXQVZFZm10IBAAAAABAAEAQB8AAEAfAAABAAgAZGF0YQIAAACAgA==';

/** Chromium loads no sound in a hidden page that has never played any. Before the first click it may refuse. */
const playSilence = async (): Promise<void> => {
  const silence = Object.assign(new Audio(), { src: SILENCE });
  const needsClick = await silence.play().then(
    () => false,
    () => true,
  );
  byId('heard').hidden = needsClick;
  byId('silent').hidden = !needsClick;
  if (needsClick) document.addEventListener('click', playSilence, { once: true });
};
void playSilence();

const socket = openChannel();
const player = globalThis.taoBoPhatTieng?.(socket);
const enter = () => void socket.emit('join-loa-may', { dangKeu: player?.dangKeu() ?? [] });
// On every connection: a speaker that lost the server must not stay silent unnoticed, nor play on unnoticed.
socket.on('connect', enter);
socket.on('tell-sounds', enter);
