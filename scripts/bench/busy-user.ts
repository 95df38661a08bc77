// A user who works in the setup pages while the show runs.
import { openAsBlob, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { answer } from './child.ts';

const UPLOAD_BYTES = 200_000_000;

async function call<Answer>(url: string, init: RequestInit = {}): Promise<Answer> {
  const response = await fetch(url, init);
  if (!response.ok) throw new Error(`${url}: ${response.status} ${await response.text()}`);
  return (await response.json()) as Answer;
}

async function upload(url: string, file: string): Promise<{ id: number }> {
  const form = new FormData();
  form.append('video', await openAsBlob(file, { type: 'video/webm' }), 'large.webm');
  return call(`${url}/api/videos`, { method: 'POST', body: form });
}

async function importSettings(url: string): Promise<void> {
  const body = JSON.stringify(await call(`${url}/api/settings/export`));
  await call(`${url}/api/settings/import`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body,
  });
}

const questions = {
  /** Uploads a large clip, then once more, so that the library is searched for its like. */
  async work(url: string): Promise<void> {
    const file = join(process.env['VZL_USER_DATA'] ?? tmpdir(), 'large.webm');
    writeFileSync(file, Buffer.alloc(UPLOAD_BYTES, Math.random().toString()));
    const clip = await upload(url, file);
    await Promise.all([upload(url, file), importSettings(url)]);
    await call(`${url}/api/videos/${clip.id}`, { method: 'DELETE' });
  },
};

export type BusyUser = typeof questions;

answer(questions);
