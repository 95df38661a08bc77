// The layout in the settings store, and the steps that bring one from an older version up to date.
import { asFields, type Fields, isFields } from '../../common/fields.ts';
import { guarded } from '../../common/guarded.ts';
import { defaultJar } from '../../common/jar/defaults.ts';
import { TRO_CHOI_MAC_DINH } from '../../common/jar/game-gifts.ts';
import { khoiMacDinh } from '../../common/layers/blocks.ts';
import { cauHinhMacDinh, suggestedList } from '../../common/layers/defaults.ts';
import { parseJson } from '../../common/parse-json.ts';
import type { OverlayLayoutConfig } from '../../types/layers.ts';
import { giftIdOf } from '../gifts/gift-id.ts';
import type { SettingsStore } from '../store/settings.ts';
import { apDung } from './layout.ts';

const KHOA_CAU_HINH = 'lop_phu';
const GAME_MODE_CHECKED = 'lop_phu_tro_choi_che_do_cu';

/** The jar takes the compact look and its place; its title, skin and game stay the user's. */
function withCompactJar(stored: Fields): Fields {
  const { tieuDe, mau, chenh, skin, troChoi, ...compact } = defaultJar();
  const khoi = asFields(stored['khoi']);
  return {
    ...stored,
    hu: { ...asFields(stored['hu']), ...compact },
    khoi: { ...khoi, hu: { ...khoiMacDinh('hu'), hien: asFields(khoi['hu'])['hien'] !== false } },
  };
}

/** Only a sole list that was never given a cell is filled. */
function withSuggestedGifts(config: OverlayLayoutConfig): OverlayLayoutConfig {
  const [list, second] = config.danhSach;
  const { ten, cot, hang, o } = suggestedList();
  const isUnused = list && !second && list.o.every(cell => cell === null);
  return apDung(config, {
    goiYQua: true,
    ...(isUnused && { danhSach: [{ id: list.id, ten, cot, hang, o }] }),
  });
}

const namesOf = (gifts: readonly unknown[]): string =>
  gifts
    .map(asFields)
    .map(({ giftId, ten }) => giftIdOf(giftId, 60) ?? giftIdOf(ten, 60))
    .join(',');

/** A game from before the call gifts, or with lists of the user's own, was played by its lists. */
function wasPlayedByLists(game: unknown): boolean {
  if (!isFields(game)) return false;
  const isEdited = (side: 'trom' | 'cuu') =>
    Array.isArray(game[side]) && namesOf(game[side]) !== namesOf(TRO_CHOI_MAC_DINH[side]);
  return !game['kichTrom'] || !game['cheDo'] || isEdited('trom') || isEdited('cuu');
}

export const storeLayout = (settings: SettingsStore, config: OverlayLayoutConfig): void =>
  settings.set(KHOA_CAU_HINH, JSON.stringify(config));

/** Null when the store holds none. */
export function loadLayout(settings: SettingsStore): OverlayLayoutConfig | null {
  const stored = parseJson(settings.get(KHOA_CAU_HINH) ?? '');
  if (!isFields(stored)) return null;
  const { giaoDienGon, troChoi } = asFields(stored['hu']);
  const isCompact = giaoDienGon === 1;
  const asStored = apDung(cauHinhMacDinh(), isCompact ? stored : withCompactJar(stored), true);

  let config = asStored.goiYQua ? asStored : withSuggestedGifts(asStored);
  const isModeChecked = Boolean(settings.get(GAME_MODE_CHECKED));
  if (!isModeChecked && config.hu.troChoi.cheDo !== 'thu-cong' && wasPlayedByLists(troChoi)) {
    config = apDung(config, { hu: { troChoi: { cheDo: 'thu-cong' } } });
  }
  // A store that cannot be written stops no start: the same steps are taken again at the next one.
  guarded('lop-phu', () => {
    if (!isCompact || config !== asStored) storeLayout(settings, config);
    if (!isModeChecked) settings.set(GAME_MODE_CHECKED, '1');
  });
  return config;
}
