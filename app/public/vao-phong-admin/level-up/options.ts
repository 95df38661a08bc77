/*
 * Ties the general level-up settings to the store: four switches, the club's name and a button
 * that gives up the banner's own place. Input is only saved, and what shows is drawn from the
 * store's config, so the page follows the stored state. The host's picture and name are shown here
 * but not edited.
 */
import { quaApp } from '../../../common/room-entry/artwork.ts';
import type { LevelUpOptions, RoomEntryConfig, RoomHost } from '../../../types/room-entry.ts';
import { toggle } from '../../likeboard-admin/frame/controls.ts';
import { byId, setText } from '../../shared/lib/dom.ts';
import { setImage } from '../../shared/lib/picture.ts';
import { savedField } from '../panel/options.ts';
import type { EntryStore } from '../panel/store.ts';

/**
 * Each pair joins an element's id to the field of `thangCap` it switches.
 */
const SWITCHES = [
  ['tc-bat', 'bat'],
  ['tc-uu-tien', 'uuTien'],
  ['tc-am', 'amThanh'],
  ['tc-chu-phong', 'hienChuPhong'],
] as const;

function hostLine(host: RoomHost | null): string {
  if (!host?.id) return 'Chưa có @ID ở trang Kết nối';
  return host.avatar ? `@${host.id}` : `@${host.id} — chưa có ảnh, kết nối LIVE một lần để lấy`;
}

function placeLine({ thangCap: { x, cach, co }, khungCo }: RoomEntryConfig): string {
  // Null in all three means the banner follows the name frame. With x set and co null, the size
  // comes from `khungCo`, so 0.8 reads 80%.
  return (x ?? cach ?? co) === null ? 'Theo khung tên' : `Riêng · cỡ ${Math.round((co ?? khungCo) * 100)}%`;
}

export function startLevelUpOptions(store: EntryStore): void {
  // Passes on only the fields that changed, not the whole group.
  const save = (thangCap: Partial<LevelUpOptions>) => store.luu({ thangCap });
  for (const [id, field] of SWITCHES) {
    const draw = toggle(id, on => save({ [field]: on }));
    store.onDraw(({ config }) => draw(config.thangCap[field]));
  }
  const drawClubName = savedField('tc-ten-doi', tenDoi => save({ tenDoi }));
  // All three must be cleared together, as a single one left would still count as a place of its
  // own.
  byId('tc-vi-tri-goc').onclick = () => save({ x: null, cach: null, co: null });
  store.onDraw(({ config, chuPhong }) => {
    byId('tc-tim-doi-the').classList.toggle('tat', !config.thangCap.bat);
    drawClubName(config.thangCap.tenDoi);
    // Without an avatar `quaApp` is not called, and the empty value goes to `setImage` as it is.
    setImage(byId('tc-chu-phong-anh'), chuPhong?.avatar && quaApp(chuPhong.avatar));
    setText(byId('tc-chu-phong-chu'), hostLine(chuPhong));
    setText(byId('tc-vi-tri-chu'), placeLine(config));
  });
}
