// Donations: what the cloud hands out, what the relay keeps, and what overlays and setup pages are told.
import type { Fields } from '../common/fields.ts';

export type DonationType = 'thanks' | 'voice' | 'mystery' | 'duck' | 'dice' | 'wheel' | 'quiz' | 'claw';
export type DonationOutcome = 'completed' | 'skipped' | 'expired';
export type ThemeId =
  'velmora' | 'trongsuot' | 'dangyeu' | 'noel' | 'hoangkim' | 'nganha' | 'anhdao' | 'tet' | 'chua';

/** A confirmed donation. The optional fields are as the cloud sent them, and are checked where they are read. */
export interface DonationEvent {
  id: string;
  type: DonationType;
  /** VND. */
  amount: number;
  donorName: string;
  message: string;
  paidAt: number | string;
  paidAmount?: unknown;
  expiresAt?: unknown;
  durationMs?: unknown;
  tts?: unknown;
  voice?: unknown;
  options?: unknown;
  result?: unknown;
  chucVu?: unknown;
}

export interface DonationHistoryEntry
  extends Pick<DonationEvent, 'id' | 'donorName' | 'amount' | 'type' | 'paidAt' | 'message'> {
  /** The question of a quiz or mystery; `dung` is the index of the right answer. */
  hoi?: { question: string; answers: string[]; dung: number | null };
  status: DonationOutcome;
  at: number;
}

/** A donation on air. Its times are the server's. */
export interface DonationItem
  extends Pick<DonationEvent, 'id' | 'donorName' | 'amount' | 'type' | 'message'> {
  /** What was really paid, when that was more than the amount. */
  paidAmount?: number | null;
  /** The payer's temple title. */
  chucVu: string | null;
  /** The merit tier of a test item. */
  muc?: number | null;
  tts: boolean;
  voice: string;
  options: Fields;
  /** A quiz or mystery has none before the reveal point. */
  result?: Fields;
  /** Moves forward by the length of each pause. */
  startedAt: number;
  durationMs: number;
  pausedAt?: number;
  paused: boolean;
}

/** Per cent of the frame: the horizontal centre, the top edge and the width. */
export interface TickerPlacement {
  enabled: boolean;
  x: number;
  y: number;
  width: number;
  scale: number;
}

/** The card's centre in per cent of the frame. */
export interface CardPlacement {
  x: number;
  y: number;
  scale: number;
}

/** Per cent of the recording's own level: the voice, and the temple's wood block and bells. */
export interface DonateVolumes {
  giong: number;
  chuong: number;
}

/** A merit tier applies from `tu` VND on. */
export interface MeritTier {
  tu: number;
  ten: string;
}

export interface MeritConfig {
  muc: MeritTier[];
  /** The titles of ranks 1 to 7. */
  danhHieu: string[];
}

export interface DonateTopRow {
  name: string;
  amount: number;
  chucVu?: string;
}

/** A row of the temple's season board; `kc` is its points. */
export interface TempleTopRow {
  name: string;
  kc: number;
  chucVu?: string;
  /** The points come from TikTok gifts. */
  tiktok?: boolean;
}

export type TickerRow = Partial<DonateTopRow & TempleTopRow> & { name: string };

export interface BankAccount {
  bankCode: string;
  accountNumber: string;
  accountName: string;
}

export interface DonorPageAppearance {
  theme: string;
  accent: string;
  headline: string;
  bio: string;
  /** A data URL, or empty. */
  avatar: string;
  tiktok: string;
}

/** The viewers' donor page as the cloud keeps it. */
export interface DonatePageConfig {
  slug?: string;
  displayName?: string;
  enabled?: boolean;
  bank?: Partial<BankAccount>;
  appearance?: Partial<DonorPageAppearance>;
  enabledGames?: string[];
  minimums?: Record<string, number>;
  ttsEnabled?: boolean;
  blockedWords?: string[];
  congDuc?: Fields;
  donateUrl?: string;
  url?: string;
}

/** What the cloud's preview of the donor page draws. */
export interface DonorPageDraft {
  displayName: string;
  appearance: DonorPageAppearance;
  enabledGames: string[];
  minimums: Record<string, number>;
  ttsEnabled: boolean;
  bank: BankAccount;
  congDuc?: Fields;
}

/** How far the payment set-up at the cloud has come. */
export interface DonateSetup {
  donateUrl?: string;
  webhookUrl?: string;
  hasWebhookSecret?: boolean;
  webhookVerifiedAt?: string | number | null;
  ready?: boolean;
  issues?: string[];
}

/** The answer of GET and POST /api/donate/config. */
export interface DonateConfigAnswer {
  /** The cloud account whose page this is. */
  account?: string | null;
  profile?: DonatePageConfig | null;
  config?: DonatePageConfig | null;
  setup?: DonateSetup | null;
}

export interface DonateLayout {
  ticker: TickerPlacement;
  card: CardPlacement;
  amLuong: DonateVolumes;
}

/** The answer of GET /api/donate. */
export interface DonateState extends DonateLayout {
  enabled: boolean;
  paused: boolean;
  loggedIn: boolean;
  account: string | null;
  connected: boolean;
  error: string;
  lastSyncAt: number | null;
  rendererReady: boolean;
  /** The overlay is open, but its scene is not shown: donations wait. */
  isOffAir: boolean;
  active: DonationItem | null;
  /** Newest first. */
  history: DonationHistoryEntry[];
  pendingAcks: number;
  profile: DonatePageConfig | null;
  setup: DonateSetup | null;
  top: DonateTopRow[];
}

/** The answer of POST /api/donate/thu. */
export interface DonateTestAnswer extends DonateState {
  thu: { type: DonationType; giay: number; daiBat: boolean };
}

/** All that one overlay page draws from. */
export interface DonatePlayback extends DonateLayout {
  /** Changes with every start of the server. */
  ban: string;
  /** What `startedAt` and `pausedAt` are measured on: the server's steady clock, and not a date. */
  serverNow: number;
  active: DonationItem | null;
  /** `active` is the test item. */
  thu: boolean;
  profile?: { congDuc: MeritConfig };
  bo: ThemeId;
  top: TickerRow[];
  paused: boolean;
  /** This page plays the real item. */
  allowed: boolean;
  /** This page speaks the test item and reports its end. */
  thuTieng: boolean;
  /** This page was the output when the real item started. */
  audioAllowed: boolean;
  playbackToken: string | null;
}

export interface DonationsToPage {
  'donate-playback': DonatePlayback;
  'donate-status': { enabled: boolean };
}

export interface DonationsToServer {
  /** `ban` is the server's start that the page came from, as far as it knows. */
  'donate-register': { preview: boolean; ban?: string | undefined };
  'donate-heartbeat': undefined;
  'donate-ended': { eventId: string; playbackToken: string | null };
  'donate-thu-xong': { id: string };
}

/** Unsaved changes that a setup page shows in its overlay frame; null returns to what is saved. */
export interface DonateFrameMessages {
  'vzl-card-draft': { card: CardPlacement | null };
  'vzl-ticker-draft': { ticker: TickerPlacement | null };
  'vzl-bo-draft': { bo: string | null };
  'vzl-congduc-draft': { congDuc: Fields | null };
  'vzl-mau-loai': { loai: string };
}
