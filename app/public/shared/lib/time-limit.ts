/**
 * For requests: `AbortSignal.timeout`, which a phone that stops at iOS 15 does not have. Its timers sleep with the phone;
 * here what is too old by then ends as it wakes.
 */
export function timeLimit(ms: number): AbortSignal {
  const limit = new AbortController();
  const { signal } = limit;
  const end = Date.now() + ms;
  const abort = () => limit.abort(new DOMException('No answer in time', 'TimeoutError'));
  setTimeout(abort, ms);
  document.addEventListener('visibilitychange', () => Date.now() > end && abort(), { signal });
  return signal;
}
