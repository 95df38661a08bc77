// Until the scripts of the page kit bring these along.
declare global {
  var thongBao: (chu: unknown, kieu?: 'thuong' | 'loi' | 'xong') => void;
  var hoiDialog: (chu: unknown, nutOk?: string, nguyHiem?: boolean) => Promise<boolean>;
  var vzlIcon: (ten: string, lop?: string) => string;
  var chotHoatAnhVao: ((root?: Element | Document) => void) | undefined;
  var appReady: (() => void) | undefined;
}

export {};
