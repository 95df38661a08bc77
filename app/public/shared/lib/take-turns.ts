// A browser opens six connections to the app, for all of its windows together. What may take long goes a few at
// a time, so that the controls of a show always find one free.
import { atLast } from '../../../common/again.ts';
import { isPageEnding } from './page-end.ts';

const PLACES = { download: 2, cloud: 2, picture: 1, upload: 1, chrome: 1, together: 5 };
export type Lane = Exclude<keyof typeof PLACES, 'together'>;

/** What the server answers only once the cloud has answered it. */
const CLOUD_PATHS = [
  /^\/api\/cloud\/(?!status$|remembered$|partner-cai$|logout$)/,
  /^\/api\/hu-qua-ai\b/,
  /^\/api\/donate\/(config|cong-duc|webhook-secret|sync)\b/,
  /^\/api\/chua\/(sync|cho-xac-minh|xac-nhan)\b/,
  /^\/api\/cua-so\/studio$/,
];

/** What waits for the Chrome that reads the room, and for TikTok behind it. */
const CHROME_PATHS = [
  /^\/api\/controls\/account\b/,
  /^\/api\/connection\/chrome\/login$/,
  /^\/api\/donate\/tiktok-avatar\b/,
];

export function laneOf(path: string, body: unknown): Lane | null {
  if (body instanceof FormData) return 'upload';
  if (path === '/api/cloud/cua-hang/tai-ve') return 'download';
  const isAmong = (paths: RegExp[]) => paths.some(known => known.test(path));
  if (isAmong(CHROME_PATHS)) return 'chrome';
  return isAmong(CLOUD_PATHS) ? 'cloud' : null;
}

interface Locks {
  request(name: string, options: { signal: AbortSignal }, hold: () => unknown): Promise<unknown>;
}

const ends = new Map<string, Promise<unknown>>();

/** A page that another machine opened over plain http has no locks, and takes turns only with itself. */
const ownLocks: Locks = {
  request(name, { signal }, hold) {
    const end = Promise.resolve(ends.get(name)).then(() => signal.aborted || hold());
    ends.set(name, end);
    return end;
  },
};

/** Waits for the first free place, and gives the way to leave it. */
function takePlace(lane: keyof typeof PLACES, given: AbortSignal | null | undefined): Promise<() => void> {
  if (given?.aborted || isPageEnding()) return Promise.resolve(() => {});
  const locks: Locks = globalThis.navigator?.locks ?? ownLocks;
  const search = new AbortController();
  const { signal } = search;
  return new Promise(resolve => {
    const found = (leave: () => void) => {
      search.abort();
      resolve(leave);
    };
    // Of two that come free together, the second is left at once.
    const hold = () => signal.aborted || new Promise<void>(found);
    for (let place = 0; place < PLACES[lane]; place++)
      locks.request(`${lane}-${place}`, { signal }, hold).catch(() => {}); // no longer wanted
    const goAtOnce = () => found(() => {});
    given?.addEventListener('abort', goAtOnce, { signal }); // the work then ends by itself
    globalThis.addEventListener?.('pagehide', goAtOnce, { signal }); // a page that is left cannot wait
  });
}

export async function inTurn<Result>(
  lane: Lane | null,
  work: () => Promise<Result>,
  signal?: AbortSignal | null,
): Promise<Result> {
  if (!lane) return work();
  const leaveLane = await takePlace(lane, signal);
  // a picture's work takes its turn among the questions to the cloud
  const leave = lane === 'picture' ? () => {} : await takePlace('together', signal);
  try {
    return await work();
  } finally {
    leave();
    leaveLane();
  }
}

/** Shows a picture that the server has to fetch from the cloud, once its place in the page comes into view. */
export function showInTurn(image: HTMLImageElement, address: string): void {
  const load = () =>
    new Promise((onload, onerror) => Object.assign(image, { onload, onerror, src: address }));
  const watch = new IntersectionObserver(entries => {
    if (!entries.some(({ isIntersecting }) => isIntersecting)) return;
    watch.disconnect();
    void atLast(
      () => inTurn('picture', () => inTurn('cloud', load)),
      () => image.isConnected,
    );
  });
  watch.observe(image);
}
