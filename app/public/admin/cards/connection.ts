// The card of the TikTok connection: whom to read, how the reader stands, and the automatic watch.
import type { ConnectionInfo, ReaderStatus, ReaderStatusName } from '../../../types/live.ts';
import { Announced } from '../../shared/lib/announced.ts';
import { type ApiReply, callApi } from '../../shared/lib/api.ts';
import { type Channel, onLost, onReconnect } from '../../shared/lib/channel.ts';
import { byId } from '../../shared/lib/dom.ts';
import { vzlIcon } from '../../shared/lib/icon-markup.ts';
import { thongBao } from '../../shared/lib/layers/toast.ts';
import { enterRoom, leaveRoom, usernameIn } from '../../shared/lib/live-room.ts';
import { setField } from '../../shared/lib/touched.ts';
import { browserMarkup, renderBrowserSource, renderChrome, startBrowserBlock } from './tiktok-browser.ts';

/** Firefox takes a lone "Username" for a sign-in, and fills in the cloud account, unless its name speaks of a code. */
const markup = () => `
  <header class="card-head">
    <h2 class="flex items-center gap-2" data-video-huong-dan="bat-dau">${vzlIcon('live-connect')} Kết nối TikTok LIVE</h2>
    <div class="card-tools"><span id="tt-trang-thai" class="badge" role="status"></span></div>
  </header>
  <p class="hint mb-4">Kết nối tài khoản và bắt đầu nhận sự kiện trực tiếp.</p>
  <div class="hai-cot">
    <form id="tt-form" class="grid content-start gap-3">
      <label class="field"><span>Username TikTok</span>
        <input id="tt-username" name="room-code" class="input" placeholder="không cần @" autocomplete="off" spellcheck="false"></label>
      <div class="flex flex-wrap gap-2">
        <button id="tt-ket-noi" class="btn btn-primary">${vzlIcon('live-connect', 'vzl-icon--sm')} Kết nối</button>
        <button id="tt-ngat" type="button" class="btn" hidden>${vzlIcon('live-disconnect', 'vzl-icon--sm')} Ngắt kết nối</button>
      </div>
      <p id="tt-loi" class="text-sm" role="alert" hidden></p>
      <label class="check items-start text-sm"><input id="tt-tu-dong" type="checkbox" class="mt-[2px]">
        <span>Tự động kết nối — canh username ở trên và vào phòng ngay khi lên sóng. Dò lại mỗi phút.</span></label>
    </form>
    ${browserMarkup()}
  </div>`;

/**
 * "waiting" is left out on purpose of the buttons: while the automatic watch waits for a room,
 * Connect stays visible and the user can still enter by hand.
 */
const READING: ReaderStatusName[] = ['connecting', 'connected', 'reconnecting'];

/** The reader's last known state; "idle" until the first one came. */
let trangThaiKetNoi: ReaderStatusName = 'idle';

/**
 * Both sources of a status go through this one object: the pushed "connection-status" events and
 * the reply that readConnection asks for.
 */
const reader = new Announced<ReaderStatus>(renderStatus);

const userField = () => byId<HTMLInputElement>('tt-username');

/**
 * The markup comes first, since everything after it looks up its elements by id. The badge shows
 * the idle state until the first reply or event.
 */
export function startConnection(section: HTMLElement, channel: Channel): void {
  section.innerHTML = markup();
  byId('tt-form').onsubmit = event => {
    event.preventDefault();
    // Enter in the field submits the form even while the button is hidden, so without this check a
    // second connect could be sent during reading.
    if (!byId('tt-ket-noi').hidden) connect();
  };
  byId('tt-ngat').onclick = () => void leaveRoom().then(tellRefusal);
  byId('tt-tu-dong').onchange = () => void changeAutoWatch();
  // Passed as a function, so the block gets the state of the moment it asks and not the one at
  // start.
  startBrowserBlock(channel, () => READING.includes(trangThaiKetNoi) || trangThaiKetNoi === 'waiting');
  drawBadge(badgeOf(trangThaiKetNoi, null));
  channel.on('connection-status', reader.hear);
  // Statuses sent while the channel was down are missed, so the state is asked for again. A good
  // reply also replaces the badge that onLost drew.
  onReconnect(channel, readConnection);
  onLost(channel, () => drawBadge(['Mất kết nối tới app', 'badge-danger']));
  void readConnection();
}

/**
 * ask() comes before the request, so that the reader knows of the question while the reply is
 * still on its way. A failed call leaves the card as it is.
 */
async function readConnection(): Promise<void> {
  const take = reader.ask();
  const { ok, data } = await callApi<ConnectionInfo>('/api/connection');
  if (!ok) return;
  take(data);
  // The name of the current connection wins; the saved one fills the field when there is none.
  followRoom(data.username || data.savedUsername);
  byId<HTMLInputElement>('tt-tu-dong').checked = data.chrome.autoWatch;
  renderChrome(data.chrome);
}

/** The room that was last entered, from whichever window; what the user types here stays until the next one. */
let room: string | null = null;

/**
 * A status that repeats the known room returns early, so it cannot overwrite what is being typed.
 * If room and field are both "an" and "binh" comes, the field follows directly; if the user has
 * typed "chi" meanwhile, setField handles the change. At the start room is null, so the first name
 * goes through setField too.
 */
function followRoom(username: string | null): void {
  if (!username || username === room) return;
  const field = userField();
  if (field.value === room) field.value = username;
  else setField(field, username);
  room = username;
}

/**
 * Draws a whole status, so it can be called repeatedly and in any state. The module's state is set
 * before the badge and buttons, which are worked out from it.
 */
export function renderStatus(status: ReaderStatus): void {
  followRoom(status.username);
  trangThaiKetNoi = status.status || 'idle';
  drawBadge(badgeOf(trangThaiKetNoi, status.username));
  const isReading = READING.includes(trangThaiKetNoi);
  // Exactly one of the two buttons shows. The form's submit handler reads this hidden flag, so it
  // also decides whether Enter connects.
  byId('tt-ket-noi').hidden = isReading;
  byId('tt-ngat').hidden = !isReading;

  const error = byId('tt-loi');
  error.hidden = !status.error;
  error.textContent = status.error;
  // While reconnecting the reader is still trying, so its error is shown as a warning; in every
  // other state it is shown as a failure.
  error.classList.toggle('text-warn', trangThaiKetNoi === 'reconnecting');
  error.classList.toggle('text-danger', trangThaiKetNoi !== 'reconnecting');
  if (status.browserSource) renderBrowserSource(status);
}

type Badge = [text: string, look: string];

function badgeOf(status: ReaderStatusName, username: string | null): Badge {
  switch (status) {
    case 'connecting':
      return ['Đang kết nối...', 'badge-warn'];
    case 'connected':
      return [`Đã kết nối: @${username}`, 'badge-ok'];
    case 'reconnecting':
      return ['Đang kết nối lại...', 'badge-warn'];
    case 'waiting':
      return [username ? `Đang chờ @${username} lên sóng` : 'Đang chờ lên sóng', 'badge-warn'];
    case 'disconnected':
      return ['Đã ngắt kết nối', ''];
    case 'error':
      return ['Lỗi kết nối', 'badge-danger'];
    default:
      return ['Chưa kết nối', ''];
  }
}

function drawBadge([text, look]: Badge): void {
  const badge = byId('tt-trang-thai');
  badge.className = `badge ${look}`;
  badge.innerHTML = '<i class="badge-dot"></i>';
  // Appended as a text node, so a username is never read as markup. It must follow the innerHTML
  // line, which empties the badge.
  badge.append(text);
}

function connect(): void {
  const username = usernameIn(userField(), 'Nhập username TikTok trước đã');
  if (username) void enterRoom(username).then(tellRefusal);
}

/**
 * Only a refusal is told. On success nothing is drawn here; the card changes when a new status
 * arrives.
 */
const tellRefusal = ({ ok, error }: ApiReply<unknown>) => ok || thongBao(error, 'loi');

/**
 * The browser has already flipped the box when this runs. The wanted value is read before the
 * request, so a refusal puts back the opposite of what was asked, whatever happened to the box in
 * between.
 */
async function changeAutoWatch(): Promise<void> {
  const box = byId<HTMLInputElement>('tt-tu-dong');
  const auto_watch = box.checked;
  const { ok } = await callApi('/api/connection/browser', { body: { auto_watch } });
  if (ok) return;
  box.checked = !auto_watch;
  thongBao('Chưa đổi được chế độ tự động kết nối', 'loi');
}
