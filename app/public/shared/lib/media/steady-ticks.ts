/** Volumes are stepped, not routed through an audio graph: a graph that the browser suspends is silent. */
const TICK_MS = 25;

const running = new Set<() => void>();
let clock: Worker | undefined;
let script = '';

/**
 * The timers of a page behind others run once a second. Those of a worker stay on time, so there one of them helps out,
 * for all that run.
 */
function keepTime(): void {
  if (document.hidden && running.size > 0) clock ??= startClock();
  else {
    clock?.terminate();
    clock = undefined;
  }
}

function startClock(): Worker {
  script ||= URL.createObjectURL(new Blob([`setInterval(postMessage, ${TICK_MS}, 0)`]));
  const worker = new Worker(script);
  worker.onmessage = () => {
    for (const run of running) run();
  };
  return worker;
}

/** Runs again and again until the returned function is called. */
export function steadyTicks(run: () => void): () => void {
  document.addEventListener('visibilitychange', keepTime); // however often, it is one listener
  const timer = setInterval(run, TICK_MS);
  running.add(run);
  keepTime();
  return () => {
    clearInterval(timer);
    running.delete(run);
    keepTime();
  };
}
