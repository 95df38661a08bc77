/**
 * Lets a child end with this process, in its own order. On Windows a kill would cut it off before it has saved
 * anything. There Ctrl+C reaches every program of the console by itself; the desktop app, which has no console,
 * hears that its channel closes.
 */
export function passSignals(child) {
  const pass = signal => {
    if (process.platform !== 'win32') child.kill(signal);
    else if (child.connected) child.disconnect();
  };
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.on(signal, pass);
}
