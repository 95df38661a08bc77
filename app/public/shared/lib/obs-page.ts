/**
 * OBS often starts before the app. From the second start on, the service worker then shows an invisible
 * page that waits for the app, in place of the browser's error page. Without it the page works the same.
 */
export function keepAliveInObs(): void {
  navigator.serviceWorker?.register('/sw-overlay.js', { scope: '/' }).catch(() => {});
}
