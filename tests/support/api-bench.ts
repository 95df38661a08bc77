// A small server for tests of routes: routers mounted as the app mounts them, and a way to call them.
// Import "data-folder.ts" before it.
import { createServer } from 'node:http';
import { after } from 'node:test';
import express, { type Express, type Router } from 'express';
import { replyWithError } from '../../app/server/core/http.ts';
import { listen } from './ports.ts';
import { type Call, callerOf } from './requests.ts';

export interface ApiBench {
  url: string;
  app: Express;
  call: Call;
}

export async function openApi(routers: Record<string, Router>): Promise<ApiBench> {
  const app = express().use(express.json());
  for (const [path, router] of Object.entries(routers)) app.use(path, router);
  app.use(replyWithError);
  const server = createServer(app);
  const url = `http://127.0.0.1:${await listen(server)}`;
  after(() => server.close());
  return { url, app, call: callerOf(url) };
}
