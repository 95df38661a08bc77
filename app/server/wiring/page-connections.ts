// The pages on the event channel: who sits in which room, what they report, and what a page is told when
// it connects. The channel asks for no login, since OBS pages cannot log in.
import { existsSync } from 'node:fs';
import { basename } from 'node:path';
import { trongApp } from '../../common/app-window.ts';
import { systemClock } from '../../common/clock.ts';
import { asFields, asList, type Fields } from '../../common/fields.ts';
import { guarded, runSteps } from '../../common/guarded.ts';
import { readId, readNumber } from '../../common/numbers.ts';
import { coalesce } from '../../common/timers.ts';
import type { OverlayListeners, SoundOnPage } from '../../types/playback.ts';
import { type EventChannel, hearPage, type PageSocket } from '../core/event-channel.ts';
import { pictureFormat } from '../core/picture-format.ts';
import { uploadPath } from '../core/upload.ts';
import { reloadIfMoved } from '../engine/overlay-addresses.ts';
import { PHONG_LOA_MAY, phongTieng, sourcesInRoom } from '../engine/rooms.ts';
import type { TriggerEngine } from '../engine/trigger-engine.ts';
import { ghiSoQua } from '../live/diagnostic-logs.ts';
import type { Modules } from '../modules.ts';
import { overlayChannels } from '../store/index.ts';
import type { PageSteps } from './page-state.ts';

export type PageServices = Pick<Modules, 'io' | 'triggerEngine' | 'tiktokConnection'>;

const LONGEST_PAGE_NAME = 32;
/** The whole state is large, and a stranger may ask for it without end. */
const STATE_EVERY_MS = 100;

/** Of a media element in a browser; in Chromium the words tell whether it has read anything of the file. */
const NETWORK_ERROR = 2;
const NOTHING_READ = 'MEDIA_ELEMENT_ERROR';

/** A report without a serial is about whatever plays now. */
const serialIn = (value: unknown): number | undefined => (value == null ? undefined : readNumber(value));

function soundOnPage(value: unknown): SoundOnPage[] {
  const { slotId, playId, paused, secondsLeft } = asFields(value);
  const [key, serial, left] = [readNumber(slotId), readId(playId), readNumber(secondsLeft)];
  if (!Number.isInteger(key) || !serial) return [];
  return [{ slotId: key, playId: serial, paused: paused === true, secondsLeft: left >= 0 ? left : null }];
}

const textIn = (value: unknown, length: number): string | undefined =>
  value == null ? undefined : String(value).slice(0, length);

/** Who holds this connection; enough to tell two OBS sources from a forgotten browser tab. */
function aiDo({ data, handshake }: PageSocket): string {
  const userAgent = handshake.headers['user-agent'] ?? '';
  if (data.inObs) return 'OBS';
  if (userAgent.includes('Edg/')) return 'Edge';
  if (trongApp(userAgent)) return 'Cửa sổ app';
  if (userAgent.includes('Chrome/')) return 'Chrome';
  if (userAgent.includes('Firefox/')) return 'Firefox';
  return 'Trình duyệt khác';
}

export class PageConnections {
  private readonly io: EventChannel;
  private readonly engine: TriggerEngine;
  private readonly reader: PageServices['tiktokConnection'];
  private readonly steps: PageSteps;
  /** The names of pages with sound that announced themselves. */
  private readonly trangAm = new Map<PageSocket, string>();

  constructor({ io, triggerEngine, tiktokConnection }: PageServices, steps: PageSteps) {
    this.io = io;
    this.engine = triggerEngine;
    this.reader = tiktokConnection;
    this.steps = steps;
    io.on('connection', socket => this.welcome(socket));
  }

  /** Listens first: whatever fails afterwards, the page is heard. */
  private welcome(socket: PageSocket): void {
    this.listenToOverlay(socket);
    this.listenToSpeaker(socket);
    hearPage(socket, 'am-dang-ky', payload => this.announceSound(socket, payload));
    // A page that listens only once all its blocks have started asks once more.
    const answer = () => this.guiTrangThaiTrang(socket);
    const { request } = coalesce(systemClock, STATE_EVERY_MS, 'xin-trang-thai', answer);
    hearPage(socket, 'xin-trang-thai', request);
    runSteps(this.steps.attach, socket);
    // Last of all who hear it: what the page still plays is known by then, and goes on.
    for (const greeting of ['join-overlay', 'donate-register', 'chua-register'] as const)
      hearPage(socket, greeting, () => this.dropFormerConnection(socket));
    guarded('connection-status', () => socket.emit('connection-status', this.reader.getStatus()));
    socket.emit('am-nguon', this.soundSources());
    this.guiTrangThaiTrang(socket);
    guarded('switches', () => this.sendSwitches(socket));
    guarded('overlay-listeners', () => {
      for (const channel of overlayChannels.list()) this.demCuaSo(channel.id);
    });
  }

  /** A page that lost its line is back long before the server misses the old connection, which would count as a copy. */
  private dropFormerConnection(page: PageSocket): void {
    const { key } = page.handshake.auth;
    for (const other of this.io.sockets.sockets.values()) {
      if (other === page) return; // a late word from a former connection must not end a newer one
      if (key && other.handshake.auth['key'] === key) other.disconnect(true);
    }
  }

  private guiTrangThaiTrang(socket: PageSocket): void {
    runSteps(this.steps.state, socket);
    socket.emit('am-nguon', this.soundSources());
  }

  private sendSwitches(socket: PageSocket): void {
    const { effectsEnabled, paused, masterVolume } = this.engine.getControls();
    socket.emit('effects-state', { enabled: effectsEnabled });
    socket.emit('pause-state', { paused });
    socket.emit('master-volume', { volume: masterVolume });
  }

  private listenToOverlay(socket: PageSocket): void {
    const joinedOverlays = new Set<number>();
    hearPage(socket, 'join-overlay', payload => this.joinOverlay(socket, payload, joinedOverlays));
    hearPage(socket, 'page-shown', () => {
      for (const channelId of joinedOverlays) this.engine.onSceneChanged(channelId);
    });
    // "disconnect" comes after the rooms were left, so that only those who remain are counted.
    hearPage(socket, 'disconnect', () => {
      if (this.trangAm.delete(socket)) this.io.emit('am-nguon', this.soundSources());
      for (const channelId of joinedOverlays) this.leaveOverlay(channelId);
    });
    hearPage(socket, 'playback-duration', ({ channelId, duration, playId, secondsLeft }) => {
      const id = readId(channelId);
      const [seconds, left] = [readNumber(duration), readNumber(secondsLeft)];
      const more = { page: socket.id, ...(left >= 0 && { secondsLeft: Math.min(left, seconds) }) };
      if (id) this.engine.setPlaybackDuration(id, seconds, serialIn(playId), more);
    });
    hearPage(socket, 'playback-ended', ({ channelId, playId }) => {
      const id = readId(channelId);
      if (id) this.engine.onPlaybackEnded(id, serialIn(playId), socket.id);
    });
    hearPage(socket, 'playback-loi', report => {
      const playsOn = report['ly'] === 'khong-hinh';
      const clip = { channelId: readId(report['channelId']), playId: readId(report['playId']) };
      const isHeeded = this.engine.onPlaybackFailed(clip.channelId, clip.playId, socket.id, playsOn);
      const tell = () => {
        writeFailedClip(report);
        if (isHeeded && isFaultOfFile(report)) this.io.emit('playback-failed', clip);
      };
      if (!playsOn) return tell();
      // a clip may also be made of sound alone
      const format = pictureFormat(basename(String(report['video'])));
      guarded('playback-loi', () => format.then(picture => picture && tell()));
    });
  }

  private listenToSpeaker(socket: PageSocket): void {
    let daVaoLoaMay = false;
    /** What this page could not play, and one that counts for more could. */
    const playedElsewhere = new Set<number>();
    hearPage(socket, 'join-loa-may', ({ dangKeu }) => {
      const isAnswer = daVaoLoaMay;
      // Another speaker page may be open, and play what this one does not know.
      if (!isAnswer) socket.to(PHONG_LOA_MAY).emit('tell-sounds');
      socket.join(PHONG_LOA_MAY);
      daVaoLoaMay = true;
      this.engine.loaMayVaoLai(socket, asList(dangKeu).flatMap(soundOnPage), isAnswer);
    });
    hearPage(socket, 'disconnect', () => {
      if (daVaoLoaMay) this.engine.speakerGone();
    });
    hearPage(socket, 'sound-duration', ({ slotId, duration, playId }) => {
      if (!slotId) return;
      this.engine.setSoundDuration(readNumber(slotId), readNumber(duration), serialIn(playId), socket.id);
    });
    hearPage(socket, 'sound-ended', ({ slotId, playId, isFailure }) => {
      const id = readNumber(slotId);
      if (!id) return;
      const end = { page: socket.id, isFailure: isFailure === true };
      if (this.engine.onSoundEnded(id, serialIn(playId), end)) playedElsewhere.delete(id);
      else playedElsewhere.add(id);
    });
    // a preview may know less than the browser in OBS
    hearPage(socket, 'sound-loi', ({ slotId }) => {
      const id = readNumber(slotId);
      if (!socket.data.xemTruoc && !playedElsewhere.has(id)) this.io.emit('sound-failed', { slotId: id });
    });
  }

  private joinOverlay(socket: PageSocket, payload: Fields, joinedOverlays: Set<number>): void {
    if (payload['xemTruoc'] === true) socket.data.xemTruoc = true;
    const channelId = readId(payload['channelId']);
    if (channelId) {
      socket.join(phongTieng(channelId));
      joinedOverlays.add(channelId);
      socket.data.channelId = channelId;
      reloadIfMoved(socket);
      this.demCuaSo(channelId);
      const playing = asList(payload['dangKeu']).flatMap(soundOnPage);
      this.engine.dongBoOverlay(socket, channelId, payload, playing);
    }
    socket.emit('master-volume', { volume: this.engine.getControls().masterVolume });
  }

  private leaveOverlay(channelId: number): void {
    this.engine.onOverlayGone(channelId);
    this.demCuaSo(channelId);
  }

  /** Two open pages of one channel play every effect twice, which is hard to see from OBS: say so. */
  private demCuaSo(channelId: number): void {
    const sources = sourcesInRoom(this.io, channelId).flatMap(id => this.io.sockets.sockets.get(id) ?? []);
    const danhSach: OverlayListeners['danhSach'] = sources.map(page => ({
      ten: aiDo(page),
      ip: (page.handshake.address ?? '').replace(/^::ffff:/, ''),
    }));
    this.io.emit('overlay-listeners', { channelId, count: danhSach.length, danhSach });
  }

  private announceSound(socket: PageSocket, { trang, xemTruoc }: Fields): void {
    if (typeof trang !== 'string' || !trang || trang.length > LONGEST_PAGE_NAME) return;
    this.trangAm.set(socket, trang);
    socket.data.xemTruoc = Boolean(xemTruoc);
    this.io.emit('am-nguon', this.soundSources());
  }

  /** Previews stay silent while a real source of the same page is open, or the sound would echo. */
  private soundSources(): Record<string, true> {
    const sources = [...this.trangAm].filter(([page]) => !page.data.xemTruoc);
    return Object.fromEntries(sources.map(([, trang]) => [trang, true as const]));
  }
}

/** What a hidden page did not load, a line broke off or a browser only refused to start may be a good clip. */
function isFaultOfFile({ ly, ma, chu, video }: Fields): boolean {
  if (ly === 'khong-hinh' || !existsSync(uploadPath(basename(String(video))))) return true;
  return ly === 'loi-video' && ma !== NETWORK_ERROR && !String(chu).startsWith(NOTHING_READ);
}

function writeFailedClip(report: Fields): void {
  const { ly, channelId, playId, video, ma, chu, ten, readyState, networkState } = report;
  const numberOrNone = (value: unknown) => (typeof value === 'number' ? value : undefined);
  ghiSoQua({
    phatLoi: textIn(ly, 40),
    kenhOverlay: readNumber(channelId) || undefined,
    playId: readNumber(playId) || undefined,
    video: textIn(video, 200),
    ma: numberOrNone(ma),
    chu: textIn(chu, 200),
    ten: textIn(ten, 60),
    readyState: numberOrNone(readyState),
    networkState: numberOrNone(networkState),
  });
}
