/*
 * Gathers the OBS functions for the rest of the server and creates the one `SceneSwitches` that
 * all importers share.
 */
import { systemClock } from '../../common/clock.ts';
import { SceneSwitches } from './scenes.ts';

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
export { laCanhMoiFx, type SwitchOptions } from './scenes.ts';
export { docCauHinh } from './settings.ts';

/**
 * Both are taken off their instance, so they must work without being called on it.
 */
export const { chuyenCanh, chuyenCanhFx } = new SceneSwitches(systemClock);
