// The page that OBS shows for one overlay channel: nothing but the clip on air.
import { openChannel, report } from '../shared/lib/channel.ts';
import { byId } from '../shared/lib/dom.ts';
import { keepAliveInObs } from '../shared/lib/obs-page.ts';
import { reloadPage } from '../shared/lib/page-shown.ts';
import { ClipPlayer } from './lib/clip-player.ts';

declare global {
  var CHANNEL_ID: number;
}

const channelId = CHANNEL_ID;
const xemTruoc = new URLSearchParams(location.search).get('xemTruoc') === '1';
const comboBar = byId('combo-dem');
const video = byId<HTMLVideoElement>('player');

if (!xemTruoc) keepAliveInObs();
video.muted = xemTruoc;

const socket = openChannel();
const player = new ClipPlayer(video, {
  onLength: ({ playId }, duration, secondsLeft) =>
    report(socket, 'playback-duration', { channelId, duration, playId, secondsLeft }),
  onFailure: ({ playId, videoUrl }, failure) =>
    report(socket, 'playback-loi', { channelId, playId, video: videoUrl, ...failure }),
  onEnd: ({ playId }) => report(socket, 'playback-ended', { channelId, playId }),
});
const sounds = globalThis.taoBoPhatTieng?.(socket);
const hideCombo = (): void => comboBar.classList.remove('hien');

// Runs after a reconnect too, and then names the clip that is still on the player. With no clip
// there, shown is null and both playId and videoUrl are undefined.
socket.on('connect', () => {
  const { playId, videoUrl } = player.shown ?? {};
  socket.emit('join-overlay', { channelId, xemTruoc, playId, videoUrl, dangKeu: sounds?.dangKeu() });
});
socket.on('overlay-moved', reloadPage);
socket.on('play', clip => player.play(clip));
socket.on('stop', () => {
  hideCombo();
  player.stop();
});
// Unlike "stop", this lets a clip that is still moving play to its end and takes off a paused one.
// A playId other than the current clip's changes nothing.
socket.on('playback-stopped', ({ playId }) => player.endTurn(playId));
socket.on('resume', () => player.resume());
socket.on('master-volume', ({ volume }) => {
  // A value that is no finite number leaves the last volume in force; a media element throws when
  // its volume is set to NaN.
  if (Number.isFinite(volume)) player.setMasterVolume(volume);
});
socket.on('combo-dem', ({ conMs }) => {
  // Written as a negation so that undefined and NaN hide the bar as well; conMs <= 0 would be
  // false for both.
  if (!(conMs > 0)) hideCombo();
});

// An ordinary browser tab is paused in the background; a source in OBS never is.
document.addEventListener('visibilitychange', () => {
  if (document.visibilityState === 'visible') player.resume();
});
