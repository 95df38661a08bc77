// The honour cards as a page of their own for OBS: all of them, or with "?the=" one alone.
import { openChannel } from '../shared/lib/channel.ts';
import { startBlocks } from '../shared/lib/guarded.ts';
import { keepAliveInObs } from '../shared/lib/obs-page.ts';
import { modeOf } from './cards/looks.ts';
import { startHonourCards } from './cards/stage.ts';

startBlocks({
  honourCards: () => startHonourCards(openChannel()),
  waitingPage: () => modeOf(new URLSearchParams(location.search)).withSamples || keepAliveInObs(),
});
