// The advanced-features page: the settings of everything on the screen overlay, beside a live preview of it.
import { openChannel } from '../shared/lib/channel.ts';
import { startBlocks } from '../shared/lib/guarded.ts';
import { drawNamedIcons } from '../shared/lib/icon-markup.ts';
import { startRoomEntryPanel } from '../vao-phong-admin/panel/panel.ts';
import { startHonourPanel } from '../vinh-danh-admin/panel/panel.ts';
import { startBlockRows, startBoardTexts } from './frame/block-rows.ts';
import { LayoutStore } from './frame/layout-store.ts';
import type { AdminPage, AdminPanels } from './frame/page.ts';
import { startPageHead } from './frame/page-head.ts';
import { Preview } from './frame/preview.ts';
import { hearPreview } from './frame/preview-messages.ts';
import { Sections } from './frame/sections.ts';
import { startSidebarSwitches } from './frame/sidebar-switches.ts';
import { startJarContents } from './jar/contents.ts';
import { JarDesigner } from './jar/designer/designer.ts';
import { startJarGame } from './jar/game.ts';
import { startJarSettings } from './jar/settings.ts';
import { startLikeBoardPanel } from './like-board/panel.ts';
import { startListEditor } from './lists/list-editor.ts';
import { ListEdits } from './lists/list-edits.ts';
import type { ListParts } from './lists/list-parts.ts';
import { GiftPicker } from './picker/gift-picker.ts';
import { startTestGiftBar } from './picker/test-gift-bar.ts';
import { startWheelPanel } from './wheel/panel.ts';

drawNamedIcons();
const socket = openChannel();
/**
 * One store is shared by the preview, the sections, the list edits and `page`, so all of them work
 * from the same config. It must exist before they are built.
 */
const store = new LayoutStore(socket);
const preview = new Preview(store);
const sections = new Sections(store, preview);
/**
 * `parts` needs this function and the picker needs `parts`, so `picker` is named here before it
 * exists. The arrow looks it up only when called; a call before the picker is made would throw.
 */
const moKhoQua: AdminPage['moKhoQua'] = target => void picker.moKhoQua(target);
const parts: ListParts = { store, preview, sections, edits: new ListEdits(store), moKhoQua };
const picker = new GiftPicker(socket, parts);

/**
 * The part of the store and the preview that the jar's panels get, so they need not know either
 * class.
 */
const page: AdminPage = {
  socket,
  luu: patch => store.luu(patch),
  // A function, not a value, so each caller gets the state of that moment.
  layState: () => store.st,
  onDraw: draw => store.onDraw(draw),
  // `loai` becomes the name of the message, and the remaining fields its content.
  guiXem: ({ loai, ...fields }) => preview.overlay.post(loai, fields),
  moKhoQua,
};

// One line for each panel, which is given `page`.
const panels: AdminPanels = startBlocks({
  // Each entry is a function, so nothing is started while this object is being written;
  // `startBlocks` receives them all by name.
  pageHead: () => startPageHead(socket),
  likeBoard: () => startLikeBoardPanel(socket),
  boardTexts: () => startBoardTexts(store),
  giftLists: () => startListEditor(parts),
  wheel: () => startWheelPanel(socket),
  // Unlike its neighbours, this panel's result is used again below, by the sidebar switches and as
  // a global, so it must keep returning it.
  VaoPhongAdmin: () => startRoomEntryPanel(socket),
  jarSettings: () => startJarSettings(page),
  jarContents: () => startJarContents(page),
  jarGame: () => startJarGame(page),
  jarDesigner: () => new JarDesigner(page),
  testGiftBar: () => startTestGiftBar(socket),
  honourCards: () => startHonourPanel(socket),
});

startBlockRows(store);
// Has to follow `startBlocks`, which supplies the panel passed here.
startSidebarSwitches(store, panels.VaoPhongAdmin);
hearPreview(parts);
// Names declared in a module are not global, so these three are put on `globalThis` for code
// outside the module to reach.
Object.assign(globalThis, { socket, LopPhuAdmin: page, VaoPhongAdmin: panels.VaoPhongAdmin });
// The section comes from the address: "#abc" asks for "abc". This stays last so that the panels
// have been started before a section is opened.
sections.moMuc(location.hash.slice(1), false);
