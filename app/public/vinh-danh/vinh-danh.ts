// The honour cards as a page of their own for OBS: all of them, or with "?the=" one alone.
import { openChannel } from '../shared/lib/channel.ts';
import { startBlocks } from '../shared/lib/guarded.ts';
import { startHonourCards } from './cards/stage.ts';

startBlocks({ honourCards: () => startHonourCards(openChannel()) });
