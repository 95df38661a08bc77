// The room-entry section of the advanced-features page.
import type { RoomEntryPanel } from '../../likeboard-admin/frame/page.ts';
import type { Channel } from '../../shared/lib/channel.ts';
import { startBlocks } from '../../shared/lib/guarded.ts';
import { startRecentViewers } from '../boards/recent-viewers.ts';
import { startTestBox } from '../boards/test-box.ts';
import { startTopBoard } from '../boards/top-board.ts';
import { startPool } from '../clips/pool.ts';
import { LevelUpBench } from '../level-up/bench.ts';
import { startLevelUpOptions } from '../level-up/options.ts';
import { startTierTiles } from '../level-up/tiles.ts';
import { startRuleLists } from '../rules/lists.ts';
import { Groups } from './groups.ts';
import { startAddressCard, startOptions } from './options.ts';
import { linkPreview } from './preview-link.ts';
import { EntryStore } from './store.ts';

/**
 * One store is shared by the blocks that edit or show rules, and one bench by the tier tiles and
 * the preview. Both must therefore exist before the blocks are started.
 */
export function startRoomEntryPanel(channel: Channel): RoomEntryPanel {
  const store = new EntryStore();
  const groups = new Groups(store);
  const bench = new LevelUpBench(store);
  startBlocks({
    address: startAddressCard,
    options: () => startOptions(store),
    levelUpOptions: () => startLevelUpOptions(store),
    tiers: () => startTierTiles(store, bench),
    pool: () => startPool(store),
    rules: () => startRuleLists(store),
    topBoard: () => startTopBoard(store, channel),
    recentViewers: () => startRecentViewers(channel),
    testBox: () => startTestBox(store),
    preview: () => linkPreview(store, groups, bench),
  });

  channel.on('vao-phong', state => {
    // The store is given the state before the event goes out, because listeners such as the
    // preview link read the store and not the event.
    store.hear(state);
    dispatchEvent(new Event('vao-phong-ve'));
    globalThis.appReady?.();
  });

  // These globals are functions and not values, so that a caller gets the state or group of that
  // moment and not the one from start-up.
  Object.assign(globalThis, {
    VZLVaoPhongState: () => store.st,
    VZLVaoPhongNhom: (name: string) => groups.chonNhom(name),
    VZLVaoPhongNhomHienTai: () => groups.nhomHienTai,
  });
  // The value of bat is undefined as long as the store has no state, which a caller has to tell
  // apart from false.
  return { bat: () => store.st?.config.bat, luu: patch => store.luu(patch) };
}
