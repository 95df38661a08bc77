// The main admin page. It owns no data: each card draws what the server last said, and asks for every change.
import { onReconnect, openChannel } from '../shared/lib/channel.ts';
import { caches, readAgain } from './lib/caches.ts';
import * as placeholders from './lib/placeholders.ts';
import * as prompt from './lib/prompt-dialog.ts';
import * as ruleTexts from './lib/rule-texts.ts';

const channel = openChannel();

/** What the cards share, in the order in which they need it. */
async function init(): Promise<void> {
  await readAgain('channels');
  await readAgain('videos');
  await readAgain('rules');
  globalThis.appReady?.();
}

Object.assign(globalThis, { init }, placeholders, prompt, ruleTexts);
Object.defineProperties(globalThis, {
  channelsCache: { get: () => caches.channels },
  videosCache: { get: () => caches.videos },
  giftsCache: { get: () => caches.gifts },
  rulesCache: { get: () => caches.rules },
});

const start = () =>
  init().catch(error => {
    // the loading screen leaves by itself, and the next connection starts over
    console.error(error);
  });
onReconnect(channel, start);
void start();
