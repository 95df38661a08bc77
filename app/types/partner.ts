// The partner centre's figures, as the cloud service computes them. Money is in đồng, times are ISO texts.

export interface PartnerPayoutInfo {
  chuTaiKhoan: string;
  nganHang: string;
  soTaiKhoan: string;
  /** The bank's QR picture as a data URL; only the routes of the payout details bring it. */
  anhQr?: string;
  capNhatLuc?: string;
}

export interface PayoutSchedule {
  /** The day of the month. */
  ngay?: number;
  /** YYYY-MM-DD */
  keTiep?: string;
}

export interface Commission {
  luc: string;
  orderCode: string;
  khach: string;
  /** What the customer paid, and what the partner earns of it. */
  soTienDon: number;
  soTien: number;
  daTra: boolean;
  /** "nap-kc" is a top-up; an older service gives no kind. */
  loai?: string;
}

export interface PartnerTotals {
  soKhach: number;
  doanhThuThang: number;
  choTra: number;
  daNhan: number;
}

export interface PartnerBooks extends PartnerTotals {
  khach?: { so: string; ganLuc: string; tongChi: number; hoaHong: number }[];
  hoaHong?: Commission[];
  chiTra?: { luc: string; soTien: number; ghiChu?: string | null }[];
}

export interface PartnerOverview {
  khongPhaiPartner?: boolean;
  vaiTro?: string;
  ten?: string;
  maPartner?: string | null;
  /** The commission in percent. */
  quyenLoi?: { hoaHong?: number };
  banSom?: { phienBan: string };
  /** The address of the install tool for Windows. */
  congCuCaiNhanh?: string;
  chiTra?: PayoutSchedule;
  /** The partner must keep payout details. */
  canNhanTien?: boolean;
  nhanTien?: PartnerPayoutInfo | null;
  tongQuan?: PartnerBooks;
}

export interface ListedPartner extends PartnerTotals {
  id: string | number;
  ten?: string;
  so?: string;
  email?: string;
  /** The account is locked. */
  khoa?: boolean;
  maPartner?: string | null;
  nhanTien?: PartnerPayoutInfo | null;
}

export interface PartnerOwnerList {
  khongPhaiChu?: boolean;
  tong?: Omit<PartnerTotals, 'daNhan'> & { soPartner: number };
  partners?: ListedPartner[];
}

/** What pages may know of the install ticket: never the ticket itself. */
export interface TicketInfo {
  tenPartner: string | null;
  maPartner: string | null;
  luc: number | null;
}

/** What came of sending the ticket. */
export interface TicketResult extends Partial<Omit<TicketInfo, 'luc'>> {
  /** When it was recorded; each result is shown once. */
  luc?: number;
  ok?: boolean;
  lyDo?: string;
  note?: string;
  partner?: { ten?: string; maPartner?: string };
}
