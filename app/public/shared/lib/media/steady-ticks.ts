let clockAddress = '';

function startClock(periodMs: number): Worker {
  clockAddress ||= URL.createObjectURL(
    new Blob(['onmessage = ({ data }) => setInterval(postMessage, data, 0)']),
  );
  const clock = new Worker(clockAddress);
  clock.postMessage(periodMs);
  return clock;
}

/**
 * Runs again and again until the returned function is called. The timers of a page behind others run once a second;
 * those of a worker stay on time, so there one of them helps out.
 */
export function steadyTicks(periodMs: number, run: () => void): () => void {
  const timer = setInterval(run, periodMs);
  const handlers = new AbortController();
  const { signal } = handlers;
  let clock: Worker | undefined;
  const follow = () => {
    clock?.terminate();
    clock = document.hidden ? startClock(periodMs) : undefined;
    clock?.addEventListener('message', run, { signal });
  };
  document.addEventListener('visibilitychange', follow, { signal });
  follow();
  return () => {
    clearInterval(timer);
    handlers.abort();
    clock?.terminate();
  };
}
