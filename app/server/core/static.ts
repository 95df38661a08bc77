// The one way to mount a folder of pages and the one way to send a page file. Built scripts and style
// sheets lie beside the sources of the pages, in a folder of their own, and are looked up first.
import { existsSync } from 'node:fs';
import { join, resolve } from 'node:path';
import express, { type RequestHandler, type Response, Router } from 'express';
import { APP_DIR } from './paths.ts';

const PUBLIC_DIR = join(APP_DIR, 'public');
const BUILT_DIR = resolve(APP_DIR, '../build/pages');

/** A folder of app/public with its built scripts; TypeScript sources are not for browsers. */
export function pageFolder(name: string): RequestHandler {
  const router = Router();
  router.use(express.static(join(BUILT_DIR, name)));
  router.use((req, _res, next) => next(req.path.endsWith('.ts') ? 'router' : undefined));
  router.use(express.static(join(PUBLIC_DIR, name)));
  return router;
}

/** The absolute path of a page's file, built or as written: "likeboard/index.html". */
export function pageFile(path: string): string {
  const built = join(BUILT_DIR, path);
  return existsSync(built) ? built : join(PUBLIC_DIR, path);
}

/** Sends one fixed file, also when a folder above it begins with a dot. */
export function sendFile(res: Response, path: string): void {
  res.sendFile(path, { dotfiles: 'allow' });
}

/** A page under its address for OBS, in one request and never by a redirect. */
export const pageAt =
  (path: string): RequestHandler =>
  (_req, res) =>
    sendFile(res, pageFile(path));
