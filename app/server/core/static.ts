// The one way to mount a folder of pages and the one way to send a page file. A file is looked up in the active
// patch, then among the built scripts and sheets, then where it was written.
import { existsSync } from 'node:fs';
import { join } from 'node:path';
import express, { type RequestHandler, type Response, Router } from 'express';
import { APP_DIR, PROJECT_DIR } from './paths.ts';

const PUBLIC_DIR = join(APP_DIR, 'public');

/** The app as it ships has its built files in the public folder. */
const lookedUpFirst = PROJECT_DIR ? [join(PROJECT_DIR, 'build/pages')] : [];

/** For the desktop shell, before anything is mounted. */
export function servePatchedPages(folder: string): void {
  lookedUpFirst.unshift(folder);
}

/** A folder of app/public with its built scripts; TypeScript sources are not for browsers. */
export function pageFolder(name: string): RequestHandler {
  const router = Router();
  for (const root of lookedUpFirst) router.use(express.static(join(root, name)));
  router.use((req, _res, next) => next(req.path.endsWith('.ts') ? 'router' : undefined));
  router.use(express.static(join(PUBLIC_DIR, name)));
  return router;
}

/** The absolute path of a page's file, patched, built or as written: "likeboard/index.html". */
export const pageFile = (path: string): string =>
  lookedUpFirst.map(root => join(root, path)).find(file => existsSync(file)) ?? join(PUBLIC_DIR, path);

/** Sends one fixed file, also when a folder above it begins with a dot. */
export function sendFile(res: Response, path: string): void {
  res.sendFile(path, { dotfiles: 'allow' });
}

/** A page under its address for OBS, in one request and never by a redirect. */
export const pageAt =
  (path: string): RequestHandler =>
  (_req, res) =>
    sendFile(res, pageFile(path));

const LONGEST_PART_BYTES = 2_000_000;

/**
 * A clip or sound would hold its request open until it has played, and a browser opens six connections to the
 * app. So Chromium gets files in parts; it asks for the next one by itself, which others may not.
 */
export const inParts: RequestHandler = (req, _res, next) => {
  const { range = '', 'user-agent': browser = '' } = req.headers;
  const [, first, last] = /^bytes=(\d+)-(\d*)$/.exec(range) ?? [];
  if (first && browser.includes('Chrome/')) {
    const end = Number(first) + LONGEST_PART_BYTES - 1;
    req.headers.range = `bytes=${first}-${Math.min(end, Number(last || end))}`;
  }
  next();
};
