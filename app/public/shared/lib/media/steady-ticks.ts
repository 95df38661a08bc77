/** Volumes are stepped, not routed through an audio graph: a graph that the browser suspends is silent. */
const TICK_MS = 25;

const running = new Set<() => void>();
let stopClock = (): void => {};
let script = '';

const tick = (): void => {
  for (const run of running) run();
};

/** The timers of a page behind others run once a second; those of a worker stay on time. */
function startClock(): void {
  stopClock();
  if (document.hidden) {
    script ||= URL.createObjectURL(new Blob([`setInterval(postMessage, ${TICK_MS}, 0)`]));
    const worker = new Worker(script);
    worker.onmessage = tick;
    stopClock = () => worker.terminate();
  } else {
    const timer = setInterval(tick, TICK_MS);
    stopClock = () => clearInterval(timer);
  }
}

/** Runs again and again until the returned function is called. */
export function steadyTicks(run: () => void): () => void {
  running.add(run);
  if (running.size === 1) {
    startClock();
    document.addEventListener('visibilitychange', startClock);
  }
  return () => {
    running.delete(run);
    if (running.size > 0) return;
    stopClock();
    document.removeEventListener('visibilitychange', startClock);
  };
}
