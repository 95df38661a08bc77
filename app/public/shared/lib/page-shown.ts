// While its scene is off air, OBS draws no frame of a page. Frames alone decide what a page draws: a program may call it
// hidden although it shows it.
import { systemClock } from '../../../common/clock.ts';
import { every } from '../../../common/timers.ts';
import type { Channel } from './channel.ts';
import { forget, recall, remember } from './page-memory.ts';

const LOOK_MS = 1000;
/** On a busy machine a frame may be that late. */
const LATEST_FRAME_MS = 2000;
/** When the page was left to load itself anew while it was not active: OBS does not say so again. */
const LEFT_INACTIVE = 'left-inactive';
const LONGEST_LOAD_MS = 5000;

declare global {
  interface WindowEventMap {
    obsSourceActiveChanged: CustomEvent<{ active: boolean }>;
    obsSourceVisibleChanged: CustomEvent<{ visible: boolean }>;
    obsVirtualcamStarted: Event;
    obsVirtualcamStopped: Event;
  }
  interface Window {
    obsstudio?: { getStatus?(answer: (status: { virtualcam?: boolean } | null) => void): void };
  }
}

class Frames {
  isShown = false;
  /** OBS also draws what no viewer sees, in the preview of its studio mode and in the multiview: there it says false. */
  private isActive = Date.now() - Number(recall(LEFT_INACTIVE, 'sessionStorage')) > LONGEST_LOAD_MS;
  /** The virtual camera may show a scene of its own, whose sources OBS does not call active. */
  private isCameraOn = false;
  private readonly listeners: (() => void)[] = [];
  private askedAt: number | undefined;

  constructor() {
    forget(LEFT_INACTIVE, 'sessionStorage');
    document.addEventListener('visibilitychange', () => {
      if (document.hidden) this.note(false);
      this.look();
    });
    every(systemClock, LOOK_MS, 'page-shown', () => this.look());
    this.look();
    this.hearObs();
  }

  /** Whether viewers see what is drawn. */
  readonly areOnAir = (): boolean => this.isShown && (this.isActive || this.isCameraOn);

  onChange(listener: () => void): void {
    this.listeners.push(listener);
  }

  rememberActive(): void {
    window.addEventListener('pagehide', () => {
      if (!this.isActive) remember(LEFT_INACTIVE, String(Date.now()), 'sessionStorage');
    });
  }

  private hearObs(): void {
    const noteActive = (isActive: boolean) => {
      this.isActive = isActive;
      this.tellAll();
    };
    const noteCamera = (isOn: boolean) => {
      this.isCameraOn = isOn;
      this.tellAll();
    };
    window.addEventListener('obsSourceActiveChanged', ({ detail }) => noteActive(detail.active));
    // If viewers see what comes to be drawn, OBS calls it active right after this.
    window.addEventListener('obsSourceVisibleChanged', ({ detail }) => detail.visible && noteActive(false));
    window.addEventListener('obsVirtualcamStarted', () => noteCamera(true));
    window.addEventListener('obsVirtualcamStopped', () => noteCamera(false));
    window.obsstudio?.getStatus?.(status => noteCamera(status?.virtualcam === true));
  }

  private look(): void {
    const now = systemClock.steady();
    if (this.askedAt !== undefined) {
      if (now - this.askedAt > LATEST_FRAME_MS) this.note(false);
      return;
    }
    this.askedAt = now;
    // one more frame may be on its way as a page is hidden
    requestAnimationFrame(() =>
      requestAnimationFrame(() => {
        this.askedAt = undefined;
        this.note(true);
      }),
    );
  }

  private note(isShown: boolean): void {
    if (isShown === this.isShown) return;
    this.isShown = isShown;
    this.tellAll();
  }

  private tellAll(): void {
    for (const listener of this.listeners) listener();
  }
}

let frames: Frames | undefined;

/** A page that tells nobody, such as a preview, counts as shown. */
export const isPageShown = (): boolean => frames?.isShown ?? true;

/**
 * A page that loads itself anew remembers what OBS has said. One that OBS loads does not: it may be coming on air, and
 * the word "active" be lost as it loads.
 */
export function reloadPage(): void {
  frames?.rememberActive();
  location.reload();
}

export function tellWhetherShown(channel: Channel): void {
  frames ??= new Frames();
  const { areOnAir } = frames;
  const tell = () => void channel.emit('page-shown', { isShown: areOnAir() });
  frames.onChange(() => channel.connected && tell());
  channel.on('connect', () => areOnAir() || tell());
}
