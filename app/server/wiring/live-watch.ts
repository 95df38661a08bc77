import { profileHasBeenUsed } from '../chrome/chrome-profile.ts';
import type { BrowserConnectionManager } from '../live/reader.ts';
import { savedUsername } from '../live/saved-username.ts';
import { docCongTac } from '../store/index.ts';

/** Starting Chrome must not stall the machine while the app's windows open. */
const WATCH_BOOT_DELAY_MS = 10_000;

/** Some time after the start, waits for the streamer's next live when the user has asked for that. */
export function startLiveWatch(reader: BrowserConnectionManager): void {
  setTimeout(() => {
    // A fresh install shows the login button instead of an error that repeats.
    if (!profileHasBeenUsed()) return;
    const username = savedUsername();
    if (!username || !docCongTac('auto_watch') || reader.getStatus().status !== 'idle') return;
    reader.startWatch(username, 'Mở app');
  }, WATCH_BOOT_DELAY_MS);
}
