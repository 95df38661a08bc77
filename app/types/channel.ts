// The event channel: one table of messages for each direction. socket.io is given both tables at both ends.
import type { CloudMessages } from './cloud.ts';
import type { UpdateState } from './desktop.ts';
import type { DonationsToPage, DonationsToServer } from './donations.ts';
import type { HonourMessages } from './honour.ts';
import type { JarMessages } from './jar.ts';
import type { LayersMessages } from './layers.ts';
import type { LikeBoardMessages } from './likeboard.ts';
import type { GiftLogEntry, LiveEvent, LiveOver, ReaderStatus, TikTokAccountState } from './live.ts';
import type { ObsState } from './obs.ts';
import type {
  GiftTime,
  OverlayListeners,
  PlaybackActivity,
  PlaybackStopped,
  PlayMessage,
  PlaySoundMessage,
  SoundOnPage,
  SoundsPlaying,
} from './playback.ts';
import type { RoomEntryMessages, RoomEntryReports } from './room-entry.ts';
import type { TempleToPage, TempleToServer } from './temple.ts';
import type { WheelMessages } from './wheel.ts';

/** Payloads by event name; undefined stands for a message without one. A feature brings its own table. */
export interface ServerToPage
  extends CoreToPage,
    CloudMessages,
    LayersMessages,
    JarMessages,
    HonourMessages,
    LikeBoardMessages,
    RoomEntryMessages,
    WheelMessages,
    TempleToPage,
    DonationsToPage {}

/** What a page may send. The server reads every payload as unknown data. */
export interface PageToServer extends PageToCore, RoomEntryReports, TempleToServer, DonationsToServer {}

interface CoreToPage {
  // The live room
  'connection-status': ReaderStatus;
  'live-event': LiveEvent;
  /** Also told to every page that connects: its queue may be older than this LIVE. */
  'live-over': LiveOver;
  'gifts-updated': { count: number };
  'account-state': TikTokAccountState;
  'gift-log-entry': GiftLogEntry;
  'gift-log-remove': { id: number };
  'gift-log-clear': { reason: string | null };
  // Clips and sounds
  play: PlayMessage;
  'queue-size': number;
  stop: undefined;
  resume: undefined;
  'playback-activity': PlaybackActivity;
  'playback-stopped': PlaybackStopped;
  /** A clip on air whose file its overlay could not show; its sound may play on. */
  'playback-failed': { channelId: number; playId: number };
  'play-sound': PlaySoundMessage;
  'stop-sound': { playId: number; fadeMs: number };
  'pause-sound': { playId: number; fadeMs: number };
  'resume-sound': { playId: number; fadeMs: number };
  'stop-all-sounds': undefined;
  'sounds-playing': SoundsPlaying;
  /** Its page found nothing in the file that it can play. */
  'sound-failed': { slotId: number };
  'combo-dem': { conMs: number };
  'qua-dem': { ds: GiftTime[] };
  /** Spins of the wheel and turns of the jar that were on air while this page was not drawn. */
  'effects-seen': { ids: string[] };
  /** The page's address leads to another overlay than when it was loaded. */
  'overlay-moved': undefined;
  // Switches
  'effects-state': { enabled: boolean };
  'pause-state': { paused: boolean };
  'lan-luot-state': { lanLuot: boolean };
  /** To a speaker page, which enters its room again with what it plays. */
  'tell-sounds': undefined;
  'master-volume': { volume: number };
  // Set-up
  'deck-changed': undefined;
  'sounds-changed': undefined;
  'overlay-listeners': OverlayListeners;
  'am-nguon': Record<string, true>;
  'obs-state': ObsState;
  'cap-nhat': UpdateState;
}

interface PageToCore {
  /** Whether viewers see an overlay page, each time that may have changed. Until it speaks, it is taken for shown. */
  'page-shown': { isShown: boolean };
  /** The page has drawn the first frame of a wheel's spin or a jar's turn. */
  'effect-begun': { id: string };
  /** With the clip that the page still shows, and its sounds, when its connection was only interrupted. */
  'join-overlay': {
    channelId: number;
    xemTruoc?: boolean;
    playId?: number | undefined;
    videoUrl?: string | undefined;
    dangKeu?: SoundOnPage[] | undefined;
  };
  'join-loa-may': { dangKeu: SoundOnPage[] };
  /** Again in mid-clip, with what is left of it, when it has fallen behind. */
  'playback-duration': { channelId: number; duration: number; playId: number; secondsLeft?: number };
  'playback-ended': { channelId: number; playId: number };
  'playback-loi': {
    channelId: number;
    playId: number;
    video: string;
    ly: 'khong-nap' | 'khong-phat' | 'khong-hinh' | 'loi-video';
    ma?: number | null;
    chu?: string | null;
    ten?: string | null;
    readyState?: number;
    networkState?: number;
  };
  'sound-duration': { slotId: number; duration: number; playId: number };
  /** Also when the page could not play it. */
  'sound-ended': { slotId: number; playId: number; isFailure?: boolean };
  'sound-loi': { slotId: number };
  'am-dang-ky': { trang: string; xemTruoc: boolean };
  'xin-trang-thai': undefined;
}

/** The form in which socket.io takes a table. */
export type Handlers<Table> = {
  [Name in keyof Table]: Table[Name] extends undefined ? () => void : (payload: Table[Name]) => void;
};

export type ServerHandlers = Handlers<ServerToPage>;
export interface PageHandlers extends Handlers<PageToServer> {
  /** From a page that has slept: the answer tells it that its connection lives. */
  'still-there': (answer: () => void) => void;
}
