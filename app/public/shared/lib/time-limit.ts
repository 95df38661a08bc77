/** For requests: `AbortSignal.timeout`, which a phone that stops at iOS 15 does not have. */
export function timeLimit(ms: number): AbortSignal {
  const limit = new AbortController();
  setTimeout(() => limit.abort(new DOMException('No answer in time', 'TimeoutError')), ms);
  return limit.signal;
}
