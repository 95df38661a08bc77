// A browser and a small server of its own for tests of pages: the built scripts and sheets, an event channel,
// and whatever routes a test stands in for. Import "data-folder.ts" before it.
import { createServer } from 'node:http';
import { build } from 'esbuild';
import express, { type Express } from 'express';
import type { Browser, Page } from 'playwright-core';
import { Server } from 'socket.io';
import { APP_DIR } from '../../app/server/core/paths.ts';
import { pageFolder } from '../../app/server/core/static.ts';
import type { PageHandlers, ServerHandlers } from '../../app/types/channel.ts';
import { launchBrowser, launchObsBrowser } from './browser.ts';
import { listen } from './ports.ts';

const PAGES = `${APP_DIR}/public`;

export interface PageBench {
  app: Express;
  io: Server<PageHandlers, ServerHandlers>;
  url: string;
  browser: Browser;
  /** Opens a page of the server; markup (anything that begins with "<") is served as a page of its own. */
  open(pathOrMarkup: string, viewport?: { width: number; height: number }): Promise<Page>;
  /** Bundles a few lines that import modules of app/public ("./admin/…"); gives the script's address. */
  script(source: string): Promise<string>;
  /** Ends everything, and fails when a page met an error that nobody caught. */
  close(): Promise<void>;
}

/** The folders are those of app/public, each mounted under its own name. */
export const openBench = (...folders: string[]): Promise<PageBench> => openBenchIn(launchBrowser, folders);

/** The same in the browser that OBS has. */
export const openObsBench = (...folders: string[]): Promise<PageBench> =>
  openBenchIn(launchObsBrowser, folders);

async function openBenchIn(launch: typeof launchBrowser, folders: string[]): Promise<PageBench> {
  const app = express().use(express.json());
  for (const folder of folders) app.use(`/${folder}`, pageFolder(folder));
  const server = createServer(app);
  // A page whose clock is moved on by a test would take the time between two pings for a lost connection.
  const io = new Server<PageHandlers, ServerHandlers>(server, { pingTimeout: 1e9 });
  io.on('connection', page => page.on('still-there', answer => answer()));
  const url = `http://127.0.0.1:${await listen(server)}`;
  const errors: Error[] = [];
  const browser = await launch(errors);
  let pages = 0;

  return {
    app,
    io,
    url,
    browser,
    async open(pathOrMarkup, viewport = { width: 1400, height: 900 }) {
      let path = pathOrMarkup;
      if (path.startsWith('<')) {
        path = `/bench/${++pages}`;
        app.get(path, (_req, res) => void res.type('html').send(`<!doctype html>${pathOrMarkup}`));
      }
      const page = await browser.newPage({ viewport, locale: 'vi-VN' });
      await page.goto(url + path);
      return page;
    },
    async script(source) {
      const stdin = { contents: source, resolveDir: PAGES, loader: 'ts' } as const;
      const { outputFiles } = await build({
        stdin,
        bundle: true,
        write: false,
        format: 'iife',
        target: 'chrome103',
      });
      const path = `/bench/${++pages}.js`;
      app.get(path, (_req, res) => void res.type('js').send(outputFiles[0]?.text));
      return path;
    },
    async close() {
      await browser.close();
      await io.close();
      server.closeAllConnections();
      if (errors.length > 0) throw new AggregateError(errors, errors.map(String).join('\n'));
    },
  };
}
