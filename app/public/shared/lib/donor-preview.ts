// The cloud's own donor page in a phone-shaped frame, drawing a draft that is not saved yet.
import { MAKER_SITE_URL } from '../../../common/cloud/addresses.ts';
import { Generations, within } from '../../../common/waiting.ts';
import type { DonorPageDraft } from '../../../types/donations.ts';
import { type FrameLink, linkToFrame } from './frame-link.ts';
import { keepTrying } from './keep-trying.ts';

const READY_WITHIN_MS = 12_000;

interface FromPreview {
  'vzl-donate-preview-ready': object;
  'vzl-donate-preview-screen': { screen: unknown };
}

interface ToPreview {
  'vzl-donate-preview': { liveReady: true; screen: string; config: DonorPageDraft };
}

export interface DonorPreviewOptions {
  frame: HTMLIFrameElement;
  /** The page can take drafts from now on. */
  onReady(): void;
  /** It has not said so in time. */
  onOffline(): void;
  onScreen?(screen: string): void;
}

/** A draft holds the bank account, so it travels only over https or within this machine. */
export function previewOriginOf(link: string): string | null {
  try {
    const { origin, protocol, hostname } = new URL(link);
    const isLocal = protocol === 'http:' && ['localhost', '127.0.0.1'].includes(hostname);
    return protocol === 'https:' || isLocal ? origin : null;
  } catch {
    return null;
  }
}

export class DonorPreview {
  origin = MAKER_SITE_URL;
  isReady = false;
  private readonly loads = new Generations();
  private becomeReady = () => {};
  private readonly options: DonorPreviewOptions;
  private readonly link: FrameLink<FromPreview, ToPreview>;

  constructor(options: DonorPreviewOptions) {
    this.options = options;
    this.link = linkToFrame(options.frame, { tag: 'type', origin: () => this.origin });
    this.link.on('vzl-donate-preview-ready', () => {
      this.isReady = true;
      options.frame.classList.add('is-ready');
      this.becomeReady();
      options.onReady();
    });
    this.link.on(
      'vzl-donate-preview-screen',
      ({ screen }) => typeof screen === 'string' && options.onScreen?.(screen),
    );
  }

  get host(): string {
    return new URL(this.origin).host;
  }

  load(): void {
    const isNewest = this.loads.next();
    this.isReady = false;
    void keepTrying(
      async () => {
        const ready = new Promise<true>(resolve => {
          this.becomeReady = () => resolve(true);
        });
        this.putIn();
        if ((await within(READY_WITHIN_MS, ready)) || !isNewest()) return;
        this.options.onOffline();
        throw new Error('The donor page has not shown itself');
      },
      // a slow one may still come
      () => isNewest() && !this.isReady,
    );
  }

  private putIn(): void {
    // Put in anew: a frame that is just arriving at a former address can lose the next one.
    const { frame } = this.options;
    const { parentNode, nextSibling } = frame;
    frame.remove();
    frame.src = `${this.origin}/donate/xem-truoc`;
    frame.classList.remove('is-ready');
    parentNode?.insertBefore(frame, nextSibling);
  }

  /** Follows the account's donor link to its site. */
  setOrigin(link: string): void {
    const origin = previewOriginOf(link);
    if (!origin || (origin === this.origin && this.options.frame.src)) return;
    this.origin = origin;
    this.load();
  }

  show(screen: string, config: DonorPageDraft): void {
    if (this.isReady) this.link.post('vzl-donate-preview', { liveReady: true, screen, config });
  }
}
