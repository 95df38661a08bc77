// The hidden window through which this machine's own speakers play.
import { openChannel } from '../shared/lib/channel.ts';

const socket = openChannel();
const player = globalThis.taoBoPhatTieng?.(socket);
const enter = () => void socket.emit('join-loa-may', { dangKeu: player?.dangKeu() ?? [] });
// On every connection: a speaker that lost the server must not stay silent unnoticed, nor play on unnoticed.
socket.on('connect', enter);
socket.on('tell-sounds', enter);
