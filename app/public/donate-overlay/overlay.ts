// The donation overlay in OBS, which is also the preview of the setup pages.
import { openChannel } from '../shared/lib/channel.ts';
import { byId } from '../shared/lib/dom.ts';
import { startBlocks } from '../shared/lib/guarded.ts';
import { keepAliveInObs } from '../shared/lib/obs-page.ts';
import { keepRegistered } from '../shared/lib/overlay-presence.ts';
import { Playback } from './play/playback.ts';
import { Show } from './play/show.ts';

const query = new URLSearchParams(location.search);
/**
 * Only the exact value 1 switches a flag on; `?muted=true` leaves the sound on.
 */
const isSet = (name: string) => query.get(name) === '1';
const preview = isSet('preview');
/**
 * The sample card needs preview as well, so `mau=1` alone puts no sample on a live overlay.
 */
const modes = { preview, muted: isSet('muted'), mau: preview && isSet('mau') };

const channel = openChannel();
const playback = new Playback({
  preview,
  // Playback adds the server's lead to this clock. Being monotonic, it keeps a change of the
  // computer's time from moving a card's progress between two packages.
  now: () => performance.now(),
  ended: report => channel.emit('donate-ended', report),
  testEnded: report => channel.emit('donate-thu-xong', report),
});
const show = new Show(playback, modes);

/**
 * The second argument of toggle sets each class outright, so running this again changes nothing.
 */
function dressPage(): void {
  document.body.classList.toggle('is-preview', preview);
  document.body.classList.toggle('mau', modes.mau);
  document.body.classList.toggle('chi-top', isSet('chiTop'));
  for (const id of ['preview-chrome', 'preview-bottom', 'idle']) byId(id).hidden = !preview;
}

function connect(): void {
  const status = byId('connection-state');
  keepRegistered(channel, {
    register() {
      // Read at each registration: undefined until the first package has come, and from then on
      // the server start that this page first saw, even after a reconnection.
      channel.emit('donate-register', { preview, ban: show.banDau });
      status.textContent = '● Xem trước đã kết nối';
    },
    heartbeat: () => channel.emit('donate-heartbeat'),
  });
  channel.on('donate-playback', state => show.receive(state));
  // Show stops the voice at once, but leaves a card up for the rest of its frame and ten seconds
  // more, in case the server returns.
  channel.on('disconnect', () => {
    status.textContent = 'Đang kết nối lại · Không nhận thêm lượt';
    show.connectionLost();
  });
}

startBlocks({
  dressPage,
  connect,
  show: () => show.start(),
  // A preview skips the keep-alive altogether, since `||` stops at true.
  waitingPage: () => preview || keepAliveInObs(),
});
