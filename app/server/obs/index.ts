export { chenNguon } from './insert.ts';
export {
  datIo,
  doc,
  docDanhSachCanh,
  guiYeuCau,
  khiNoiDuoc,
  khoiDong,
  luuCauHinh,
  ngat,
} from './link.ts';
export { chuyenCanh, chuyenCanhFx, laCanhMoiFx, type SwitchOptions } from './scenes.ts';
export { docCauHinh } from './settings.ts';
