// The port placeholder: a process of its own that the app leaves behind when it quits. A source in OBS that once met
// a closed port never recovers; here it gets a page that waits for the app. It loads only Node's own modules.
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';

const RETRY_PAUSE_MS = 200;
/** The app that started this process still holds the port for a moment. */
const PATIENCE_MS = 30_000;

const PORT = Number(process.env['PORT'] || 4000);
const HOST = (process.env['HOST'] || 'localhost').replace(/^localhost$/, '127.0.0.1');

/** It may be on air, so it shows nothing. */
const WAITING_PAGE = `<!doctype html>
<meta charset="utf-8">
<title>Đang chờ Velmora…</title>
<style>html { background: transparent }</style>
<script>
  setInterval(async () => {
    const holder = await fetch('/__vzl/song', { cache: 'no-store' }).then(reply => reply.json()).catch(() => null);
    if (holder && holder.app === 'velmora') location.reload();
  }, 1500);
</script>`;

function reply(res: ServerResponse, status: number, type: string, body: string): void {
  res.writeHead(status, { 'Content-Type': `${type}; charset=utf-8`, 'Cache-Control': 'no-store' }).end(body);
}

function answer({ method, url = '', headers }: IncomingMessage, res: ServerResponse): void {
  const route = `${method} ${url.split('?')[0]}`;
  if (route === 'GET /__vzl/song') {
    reply(res, 200, 'application/json', '{"app":"giu-cho"}');
  } else if (route === 'POST /__vzl/nhuong') {
    server.close();
    res.on('close', () => server.closeAllConnections());
    reply(res, 200, 'application/json', '{"ok":true}');
  } else if (method === 'GET' && headers.accept?.includes('text/html')) {
    reply(res, 200, 'text/html', WAITING_PAGE);
  } else {
    reply(res, 503, 'application/json', '{"error":"Velmora đang tắt."}');
  }
}

const server = createServer(answer);
server.on('error', (error: NodeJS.ErrnoException) => {
  const isWorthAnotherTry = error.code === 'EADDRINUSE' && performance.now() < PATIENCE_MS;
  if (isWorthAnotherTry) setTimeout(() => server.listen(PORT, HOST), RETRY_PAUSE_MS);
});
server.listen(PORT, HOST);
