// The setup page of donations: the donor page, the payment service, the overlay, and what has played.
import { startBlocks } from '../shared/lib/guarded.ts';
import { openWhenDrawn } from '../shared/lib/setup-page/page.ts';
import { startCopyButtons } from './control/addresses.ts';
import { ConfigForm } from './control/config-form.ts';
import { startControls } from './control/controls.ts';
import { startHistory } from './control/history.ts';
import { startPoster } from './control/poster.ts';
import { relayState } from './control/relay-state.ts';
import { startStatus } from './control/status.ts';
import { StreamerView } from './control/streamer-view.ts';
import { Designer } from './design/designer.ts';
import { crc, parse } from './qr/vietqr.ts';

/**
 * One relay state and one designer serve the whole page. The blocks must receive these same
 * objects, or they would follow a state that is not being refreshed.
 */
const relay = relayState();
const designer = new Designer();
Object.assign(globalThis, { VZLDonateDesign: designer, VZLVietQR: { parse, crc } });

const { relay: firstState } = startBlocks({
  copyButtons: startCopyButtons,
  status: () => startStatus(relay),
  history: () => startHistory(relay),
  controls: () => startControls(relay),
  streamerView: () => new StreamerView(relay),
  form: () => new ConfigForm(relay, designer).start(),
  poster: startPoster,
  // Listed after the blocks that take the relay, so that their listeners can be in place before
  // its first state arrives.
  relay: () => relay.start(),
});
// What relay.start() gave back decides when the page opens, so the result is picked out by its key
// above.
openWhenDrawn(firstState);
