// A small server for tests of routes: routers mounted as the app mounts them, and a way to call them.
// Import "data-folder.ts" before it.
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { after } from 'node:test';
import express, { type Express, type Router } from 'express';
import { replyWithError } from '../../app/server/core/http.ts';

// biome-ignore lint/suspicious/noExplicitAny: tests compare replies as they come
type Reply = { status: number; data: any };

export interface ApiBench {
  url: string;
  app: Express;
  /** "GET /api/videos"; a body goes out as JSON, form data as it is. A reply that is no JSON comes as text. */
  call(route: string, body?: unknown): Promise<Reply>;
}

export async function openApi(routers: Record<string, Router>): Promise<ApiBench> {
  const app = express().use(express.json());
  for (const [path, router] of Object.entries(routers)) app.use(path, router);
  app.use(replyWithError);
  const server = createServer(app);
  await new Promise<void>(resolve => void server.listen(0, '127.0.0.1', resolve));
  after(() => server.close());
  const url = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;

  async function call(route: string, body?: unknown): Promise<Reply> {
    const [method = 'GET', path = '/'] = route.split(' ');
    const isForm = body instanceof FormData;
    const response = await fetch(url + path, {
      method,
      ...(body !== undefined && { body: isForm ? body : JSON.stringify(body) }),
      ...(body !== undefined && !isForm && { headers: { 'content-type': 'application/json' } }),
    });
    const text = await response.text();
    const isJson = response.headers.get('content-type')?.includes('json');
    return { status: response.status, data: isJson ? JSON.parse(text) : text };
  }
  return { url, app, call };
}
