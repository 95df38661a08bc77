// The hidden window through which this machine's own speakers play.
import { openChannel } from '../shared/lib/channel.ts';

const socket = openChannel();
// On every connection: a speaker that lost the server must not stay silent unnoticed.
socket.on('connect', () => socket.emit('join-loa-may'));
globalThis.taoBoPhatTieng?.(socket);
