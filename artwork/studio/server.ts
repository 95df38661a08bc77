// The page in which recipes run, and their door to the services. It lives for one run, on this computer only.
import { once } from 'node:events';
import type { AddressInfo } from 'node:net';
import { join } from 'node:path';
import { buffer } from 'node:stream/consumers';
import express, { type ErrorRequestHandler } from 'express';
import { ARTWORK, emojiSvg, PUBLIC, SERVICES } from './services.ts';

const FONT_SHEETS = [
  '@fontsource-variable/baloo-2/index.css',
  '@fontsource-variable/playfair-display/index.css',
  '@fontsource/be-vietnam-pro/700.css',
  '@fontsource/paytone-one/index.css',
];

const PAGE = `<!doctype html><meta charset="utf-8"><link rel="icon" href="data:,">
${FONT_SHEETS.map(sheet => `<link rel="stylesheet" href="/modules/${sheet}">`).join('')}<body>`;

const sendError: ErrorRequestHandler = (error, _request, response, _next) => {
  response.status(500).send(String(error));
};

export async function startStudioServer(): Promise<{ url: string; stop: () => void }> {
  // The services write files and run ffmpeg: a page of another site must not reach them.
  let url = '';
  const app = express();
  app.get('/', (_request, response) => response.send(PAGE));
  app.use('/modules', express.static(join(ARTWORK, 'node_modules')));
  app.use('/public', express.static(PUBLIC));
  app.use((request, response, next) => (request.get('origin') === url ? next() : response.sendStatus(404)));
  app.post('/emoji/:name', ({ params }, response) => response.send(emojiSvg(params.name)));
  for (const [name, service] of Object.entries(SERVICES)) {
    app.post(`/${name}`, async (request, response) => {
      response.send(await service(JSON.parse(String(request.query['options'])), await buffer(request)));
    });
  }
  app.use(sendError);
  const server = app.listen(0, '127.0.0.1');
  await once(server, 'listening');
  url = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
  return { url, stop: () => server.close() };
}
