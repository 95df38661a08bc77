// The screen overlay: one transparent page for OBS that carries every decorative block. With "?chinh" it is the
// preview on which the streamer arranges them.
import { openChannel } from '../shared/lib/channel.ts';
import { startBlocks } from '../shared/lib/guarded.ts';
import { keepAliveInObs } from '../shared/lib/obs-page.ts';
import { startHonourCards } from '../vinh-danh/cards/stage.ts';
import { WheelPlayer } from '../vong-quay/player/player.ts';
import { VZLDragonLeaderboard } from './dragon/index.ts';
import { startEditMode } from './edit/edit-mode.ts';
import { GiftBoards } from './gift-boards/boards.ts';
import type { OverlayPage } from './host/blocks.ts';
import { OverlayHost } from './host/host.ts';
import { jarGlobals } from './jar/globals.ts';
import { JarDisplay } from './jar/jar-block.ts';
import { LikeBoard } from './like-board/like-board.ts';

const page: OverlayPage = {
  socket: openChannel(),
  editing: new URLSearchParams(location.search).has('chinh'),
};
if (!page.editing) keepAliveInObs();

// In this order: like board, gift boards, jar, wheel, honour cards.
const blocks = startBlocks({
  BangTim: () => new LikeBoard(page),
  BangQua: () => new GiftBoards(page),
  HuQua: () => new JarDisplay(page),
  VongQuayObs: () => new WheelPlayer(page),
  honourCards: () => startHonourCards(page.socket),
});

const host = new OverlayHost(page, blocks);
if (page.editing) startEditMode(host, blocks);

Object.assign(
  globalThis,
  { socket: page.socket, CHE_DO_CHINH: page.editing, VZLDragonLeaderboard },
  blocks,
  blocks.HuQua && jarGlobals(blocks.HuQua),
);
page.socket.once('connect', () => page.socket.emit('xin-trang-thai'));
