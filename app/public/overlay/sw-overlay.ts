// Stands in for the app while nothing listens on its port. It keeps no copies: a running app always serves
// the page itself.
import { laTrangObs, TRANG_CHO } from '../../common/obs-pages.ts';

interface NavigationEvent extends Event {
  readonly request: Request;
  respondWith(response: Promise<Response>): void;
}

/** The part of the worker's global scope that is used here; the page library of TypeScript has none of it. */
interface WorkerScope {
  skipWaiting(): Promise<void>;
  readonly clients: { claim(): Promise<void> };
  addEventListener(type: 'install' | 'activate', listener: (event: Waiting) => void): void;
  addEventListener(type: 'fetch', listener: (event: NavigationEvent) => void): void;
}

interface Waiting extends Event {
  waitUntil(work: Promise<unknown>): void;
}

const worker = self as unknown as WorkerScope;

const waitingPage = (): Response =>
  new Response(TRANG_CHO, {
    status: 503,
    headers: { 'content-type': 'text/html; charset=utf-8', 'cache-control': 'no-store' },
  });

worker.addEventListener('install', event => event.waitUntil(worker.skipWaiting()));
worker.addEventListener('activate', event => event.waitUntil(worker.clients.claim()));
worker.addEventListener('fetch', event => {
  const { request } = event;
  if (request.mode !== 'navigate' || !laTrangObs(new URL(request.url).pathname)) return;
  event.respondWith(fetch(request).catch(waitingPage));
});
