// The lucky wheel: the server draws every spin, and the pages replay it.
import type { FromLive } from './live.ts';

/** The classic wheel is drawn in code; the others are image skins. */
export type WheelStyle = '1' | WheelSkin;
export type WheelSkin = 'thien-than' | 'ac-quy';
export type PointerSide = 'tren' | 'duoi' | 'trai' | 'phai';

export interface WheelSlotSet {
  tieuDe: string;
  /** Empty texts between filled ones are kept and left out of a spin. A text that stands twice wins twice as often. */
  o: string[];
}

interface RuleBase {
  id: string;
  bat: boolean;
  /** The number of the set to spin, from 1. */
  cauHinh: number;
  /** One spin for each unit of the gift, in place of one for the event. */
  moiMon: boolean;
}

export interface WheelGiftRule extends RuleBase {
  loai: 'qua';
  giftId: string | null;
  ten: string;
  anh: string | null;
  /** Only shown, never matched. */
  kimCuong: number | null;
  tu: null;
  den: null;
}

/** Takes gifts by the diamonds of one unit; `den` null has no upper end. */
export interface WheelValueRule extends RuleBase {
  loai: 'gia';
  giftId: null;
  ten: '';
  anh: null;
  kimCuong: null;
  tu: number;
  den: number | null;
}

export type WheelRule = WheelGiftRule | WheelValueRule;

export interface WheelConfig {
  kieu: WheelStyle;
  kim: PointerSide;
  /** The number of the set that is open in the settings, spun by hand and shown while idle. */
  cauHinhDang: number;
  cauHinh: WheelSlotSet[];
  kichHoat: WheelRule[];
  hienKhi: 'khi-quay' | 'luon';
  giayKetQua: number;
  amThanh: boolean;
  /** The default rule has been offered once. */
  goiYKichHoat: boolean;
}

/** With `bo`, `tieuDe` and `o` are those of that one set. */
export type WheelPatch = Partial<WheelConfig & WheelSlotSet & { bo: number }>;

export interface WheelSpin extends FromLive {
  id: string;
  /** The set's number. */
  so: number;
  tieuDe: string;
  /** The set's filled slots. */
  o: string[];
  /** The winner's index in `o`. */
  trung: number;
  ketQua: string;
  nguoi: string | null;
  avatar: string | null;
  qua: string | null;
  nhanh: boolean;
  /** By hand, by a real gift, by a test gift. */
  nguon: 'tay' | 'qua' | 'thu';
  luc: number;
}

export type WheelHistoryEntry = Pick<WheelSpin, 'luc' | 'so' | 'nguoi' | 'qua' | 'ketQua' | 'nguon'>;

export interface WheelState {
  config: WheelConfig;
  /** Newest first. */
  lichSu: WheelHistoryEntry[];
  tamDung: boolean;
}

export interface WheelMessages {
  'vong-quay': WheelState;
  'vong-quay-quay': WheelSpin;
  'vong-quay-lich-su': WheelHistoryEntry[];
  'vong-quay-ket-thuc': undefined;
}
