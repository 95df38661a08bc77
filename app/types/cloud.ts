import type { LibraryVideo } from './rows.ts';

export type CloudRole = 'user' | 'partner' | 'owner';

/** The maker's cloud account of this machine, as GET /api/cloud/status gives it. */
export interface CloudStatus {
  /** Without a slash at the end. */
  baseUrl: string;
  loggedIn: boolean;
  username: string | null;
  /** As the service gives it. */
  expiresAt: string | null;
  /** ISO time. */
  lastBackupAt: string | null;
  role: CloudRole | null;
  maPartner: string | null;
}

export interface RememberedLogin {
  username: string | null;
  /** A password is remembered for that name. */
  coMatKhau: boolean;
}

/** One row of the service's list of backups. */
export interface CloudBackupEntry {
  id: number;
  createdAt: string;
  summary?: { triggerRules?: number; deckSlots?: number; overlayChannels?: number };
  /** The machine that uploaded it. */
  deviceName?: string;
  note?: string | null;
}

export interface StoreProduct {
  /** "fx:7" for a product of the service itself, "web:<slug>" for one of the maker's web site. */
  id: string;
  nguon?: string;
  title: string;
  description?: string;
  /** The file name by which the library knows the clip. */
  originalName?: string;
  slug?: string;
  /** A pack: several clips in one zip file. */
  goi?: boolean;
  /** "video-user" is for room entry; "combo" looks like a pack. */
  loai?: string;
  /** The addresses of its square picture and of its watermarked preview. */
  anh?: string;
  videoXemTruoc?: string;
  /** Which part of the upright clip the picture shows. */
  viTriCat?: 'tren' | 'giua' | 'duoi';
  /** The seller's sticker, such as "HOT". */
  nhan?: string;
  /** Already on this machine. */
  daCo?: boolean;
}

export interface StoreListing {
  products: StoreProduct[];
  /** Whether the web site's products could be listed, and why not; `cu`: by an older service. */
  web?: { noi?: boolean; loi?: string; cu?: boolean };
}

/** `daCoSan`: nothing new was stored. `dungLai`: the pack's clips that the library held already. */
export type StoreDownload =
  | { goi?: undefined; video: LibraryVideo; daCoSan: boolean }
  | { goi: true; videos: LibraryVideo[]; dungLai: LibraryVideo[]; daCoSan: boolean };

export interface CloudMessages {
  /** `done` comes after a failure too. */
  'cua-hang-tai':
    | { id: string; bytes: number; total: number | null; done?: undefined }
    | { id: string; done: true };
}
