// The temple of merit: what the cloud keeps, what the app keeps, and what overlays and setup pages are told.
import type { Fields } from '../common/fields.ts';
import type { FromLive } from './live.ts';

/** Merit comes from TikTok gifts alone, or from donations too. */
export type TempleMode = 'qua' | 'qua-donate';

// The cloud's season

/** A project level applies from `kc` points of season merit on. */
export interface ProjectLevel {
  kc: number;
  ten: string;
}

/** A viewer known by a TikTok ID, or a donor of the donation page. */
export type GiverKind = 'tiktok' | 'thi-chu';

export interface MeritBoardRow {
  ten: string;
  kc: number;
  chucVu: string | null;
  loai: GiverKind;
  /** From 1. */
  hang: number;
  /** Stays the same when the person changes names. */
  khoa: string | null;
}

export interface TempleProject extends ProjectLevel {
  /** The level, 0 to 6; `kc` is the season's merit here. */
  chiSo: number;
  tiep: ProjectLevel | null;
  /** Towards the next level, 0 to 100. */
  phanTram: number;
}

export interface TempleWebState {
  /** The donation page wears the temple theme. */
  boChua: boolean;
  cheDo: TempleMode | null;
  /** The temple takes merit under its mode. */
  chay: boolean;
  tenChua: string;
  /** `den` is the season's end. */
  mua: { ma: string; ten: string; den: number | null };
  duAn: TempleProject;
  bxh: MeritBoardRow[];
  cauHinh: { duAn: ProjectLevel[]; danhHieu: string[]; tenChua: string | null };
}

export interface RankedTemple {
  hang: number;
  slug: string;
  ten: string;
  kc: number;
  /** The name of its project level. */
  cap: string | null;
  anh: string | null;
  /** The streamer's own temple. */
  cuaToi: boolean;
}

export interface TempleTop50View {
  mua: { ten: string | null } | null;
  ds: RankedTemple[];
}

/** A donor who has declared a TikTok ID and not yet proved it. */
export interface WaitingDonor {
  donorId: string;
  ten: string;
  tiktokCho: string;
  /** Merit from that ID's gifts, and its name in the live. */
  kcQua?: number | null;
  tenTiktok?: string | null;
  /** The ID that the donor is already linked with. */
  tiktokId?: string | null;
}

// The live session

/** A stage of the construction stands from `xu` coins of the session on. */
export interface ConstructionStage {
  xu: number;
  ten: string;
}

export interface TempleConstructionView {
  xu: number;
  /** The stage reached, 0 to 6. */
  chiSo: number;
  ten: string;
  tiep: ConstructionStage | null;
  /** The threshold of the stage reached. */
  tu: number;
  /** When the session started. */
  batDau: number | null;
}

/** What the streamer owes: `loi` is the promise, `ten` the stage, `nguoi` the viewer who completed it. */
export interface DuePromise {
  id: string;
  chiSo: number;
  ten: string;
  loi: string;
  nguoi: string;
}

export interface TemplePromiseView {
  /** The next promise ahead; `con` coins are still missing. */
  tiep: (ConstructionStage & { chiSo: number; con: number; loi: string }) | null;
  /** Oldest first. */
  cho: DuePromise[];
}

export interface TempleMasterPackage {
  dangChay: boolean;
  hua: TemplePromiseView;
}

export interface TapBoardRow {
  id: string;
  ten: string;
  avatar: string | null;
  tim: number;
  hang: number;
}

export interface TempleTapBoard {
  top: TapBoardRow[];
  tong: number;
  mucTieu: number;
  /** 0 to 1. */
  tienDo: number;
}

// The streamer's settings

/** Per cent of the frame: the horizontal centre and the top edge. `an` hides the box. */
export interface TempleBox {
  x: number;
  y: number;
  scale: number;
  an: boolean;
}

/** By the mode, the merit Top, the tap board, or the two in turn. */
export type BoardContent = 'tu-dong' | 'cong-duc' | 'tim' | 'xen';

export interface TempleFrameLayout {
  bang: TempleBox & { noiDung: BoardContent };
  tienDo: TempleBox;
  /** `tieng` is the sound of the strokes. */
  moGo: TempleBox & { tieng: boolean };
  ho: TempleBox;
  congTrinh: TempleBox;
  /** `rong` is the bar's width in per cent of the frame. */
  top50: TempleBox & { rong: number };
}

export type TempleBoxKey = keyof TempleFrameLayout;

/** Per cent of the natural level: big effects, strokes of the wooden fish, the thank-you voice. */
export interface TempleVolumes {
  hieuUng: number;
  mo: number;
  giong: number;
}

export type SizedEffectKind = Exclude<TempleEffectKind, 'xong-hua' | 'den'>;

/** Per cent of the natural size. */
export type TempleEffectSizes = Record<SizedEffectKind, number>;

/** What marks a karma gift: being among the chosen, the price of one item, or either. */
export type KarmaForm = 'qua' | 'muc' | 'ca-hai';

export interface KarmaGift {
  id: string | null;
  ten: string;
}

export interface TempleKarmaSettings {
  bat: boolean;
  hinhThuc: KarmaForm;
  qua: KarmaGift[];
  /** Without `den` the range has no upper end. */
  khoang: { bat: boolean; tu: number; den: number | null };
}

/** The streamer's picture on the temple: that of the donation page or of TikTok, an upload, or none. */
export type PictureSource = 'tu-dong' | 'rieng' | 'tat';

/** The body of POST /api/chua/controls. */
export interface TempleControlsPatch {
  cheDo?: TempleMode;
  docTu?: number;
  nghiLe?: boolean;
  anhRieng?: string | null;
  anhNguon?: PictureSource;
  tenChua?: string;
  nghiep?: Partial<Omit<TempleKarmaSettings, 'khoang'>> & {
    khoang?: { tu: number; den: number | null };
    /** The list that a changed one was built on. */
    truoc?: { qua: KarmaGift[] };
  };
  /** By stage; null keeps what is stored. */
  loiHua?: (string | null)[];
  buoiMoi?: true;
  xinXam?: boolean;
  denHoa?: boolean;
  coHieuUng?: Partial<TempleEffectSizes>;
  amLuong?: Partial<TempleVolumes>;
  batTro?: boolean;
  khung?: { [Key in TempleBoxKey]?: Partial<TempleFrameLayout[Key]> };
}

// Effects

export type LanternSource = 'follow' | 'share' | 'cau-an';

/** The own fields of each kind of effect. `bac` is a tier from 0 to 3. */
export interface TempleEffectFields {
  /** Somebody entered the Top 7 or climbed in it. */
  'danh-hieu': { ten: string; hang: number; danhHieu: string; nguoi: GiverKind; kc: number };
  /** The temple reached a higher project level. */
  'nang-cap': { tenChua: string; chiSo: number; ten: string; kc: number };
  /** The ritual for `so` items of the gift `qua`; with `doc` the voice thanks the giver. */
  'nghi-le': {
    bac: number;
    ten: string;
    xu: number;
    qua: string;
    so: number;
    anh: string | null;
    avatar: string | null;
    doc: boolean;
  };
  /** A stage of the construction is done, perhaps with a promise that fell due. */
  'cong-trinh': { chiSo: number; ten: string; nguoi: string; xu: number; loiHua: string | null };
  /** A karma strike; `sap` when it knocked the stage `tu`, named `ten`, down to `ve`. */
  'tao-nghiep': {
    bac: number;
    ten: string;
    xu: number;
    conLai: number;
    chiSo: number;
    truoc: TempleConstructionView;
    sau: TempleConstructionView;
    avatar: string | null;
    sap: { tu: number; ve: number; ten: string } | null;
  };
  /** A promise was kept. */
  'xong-hua': { loi: string; nguoi: string };
  /** A fortune stick: its number, grade and text. */
  'xin-xam': { so: number; hangQue: string; cau: string; ten: string; avatar: string | null };
  /** A lantern, perhaps with a wish. */
  den: { ten: string; avatar: string | null; nguon: LanternSource; loi: string | null };
  /** A streak of `chuoi` likes. A live card is updated while `khoa` stays, and goes `ngatMs` after its last update. */
  'combo-mo': { ten: string; avatar: string | null; chuoi: number; tong: number } & (
    | { live: true; khoa: string; ngatMs: number }
    | { live?: undefined; boi: number }
  );
}

export type TempleEffectKind = keyof TempleEffectFields;

/** An effect as it is made, before it is sent. */
export type TempleEffectBody<Kind extends TempleEffectKind = TempleEffectKind> = {
  [Own in Kind]: { loai: Own; thu?: true } & TempleEffectFields[Own];
}[Kind];

/** `id` is the same on every page; `amThanh` is true on the one page that sounds. */
export type TempleEffect<Kind extends TempleEffectKind = TempleEffectKind> = TempleEffectBody<Kind> & {
  id: string;
  amThanh: boolean;
} & FromLive;

/** One stroke of the wooden fish, for `so` likes. */
export interface TempleStroke {
  ten: string;
  avatar: string | null;
  so: number;
  amThanh: boolean;
  thu?: true;
}

export type TempleTestKind = TempleEffectKind | 'loi-hua' | 'go-mo';

// What pages are told

/** What overlays and the setup page both get. */
export interface TempleSharedState {
  /** The streamer's switch. */
  batTro: boolean;
  /** Signed in, switched on, and the donation page's theme fits the mode. */
  dangChay: boolean;
  cheDo: TempleMode;
  trangThai: TempleWebState | null;
  khung: TempleFrameLayout;
  amLuong: TempleVolumes;
  coHieuUng: TempleEffectSizes;
  congTrinh: TempleConstructionView;
  /** The address of the streamer's picture. */
  anh: string | null;
}

/** All that one overlay page draws from. */
export interface TempleOverlayPackage extends TempleSharedState {
  /** A fan-club level-up is on air: big effects wait. */
  timDoi: boolean;
  tim: Pick<TapBoardRow, 'ten' | 'avatar' | 'tim'>[];
  bangTim: TempleTapBoard;
  loiHua: TemplePromiseView;
  top50: TempleTop50View | null;
}

/** Refused by the cloud, broke the cloud thrice, too old, queue full, held too long for the wrong theme. */
export type DropReason = 'hong' | 'doc' | 'cu' | 'day' | 'trang';

export interface MeritQueueReport {
  hangDoi: number;
  daGui: number;
  daBo: number;
  boLyDo: Record<DropReason, number>;
  giu409: boolean;
  loLon: number;
  guiLuc: number | null;
  loiGui: string;
}

export interface VerificationReport {
  cho: number;
  daGui: number;
  daXacMinh: number;
  /** Newest first. */
  ganDay: { id: string; luc: number }[];
  luc: number | null;
  loi: string;
}

/** The answer of GET /api/chua and of most writes. */
export interface TempleAdminState extends TempleSharedState, MeritQueueReport {
  loggedIn: boolean;
  /** The donation page's theme in effect. */
  boDonate: string;
  docTu: number;
  docTuDs: readonly number[];
  nghiLe: boolean;
  xinXam: boolean;
  denHoa: boolean;
  congTrinhMoc: readonly ConstructionStage[];
  anhNguon: PictureSource;
  coAnhRieng: boolean;
  nghiep: TempleKarmaSettings;
  /** The promise of each stage; the first is always empty. */
  loiHua: string[];
  hua: TemplePromiseView;
  xacMinh: VerificationReport;
  /** The last good poll of the cloud's state. */
  hoiLuc: number | null;
  loiHoi: string;
  /** An overlay that is no preview is open. */
  obs: boolean;
  duAnCoDinh: readonly ProjectLevel[];
  /** The number of ranked temples; null before the first answer. */
  top50: number | null;
  loiTop50: string;
}

/** The answer of POST /api/chua/thu. */
export interface TempleTestAnswer extends TempleAdminState {
  thu?: TempleEffectBody;
}

/** The answer of GET /api/chua/cho-xac-minh and of POST /api/chua/xac-nhan. */
export type WaitingDonorsAnswer = Fields & { ds: WaitingDonor[] };

export interface TempleToPage {
  'chua-trang-thai': TempleOverlayPackage;
  'chua-hieu-ung': TempleEffect;
  'chua-go-mo': TempleStroke;
  'chua-su-phu': TempleMasterPackage;
}

export interface TempleToServer {
  'chua-register': { preview: boolean };
  'chua-heartbeat': undefined;
}

/** An unsaved layout that a setup page shows in its overlay frame; null returns to what is saved. */
export interface TempleFrameMessages {
  'vzl-chua-khung-draft': { khung: TempleFrameLayout | null };
}
