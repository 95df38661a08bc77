// A user who works in the setup pages while the show runs.
import { openAsBlob, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { LibraryVideo } from '../../app/types/rows.ts';
import { callerOf, formOf, surely } from '../../tests/support/requests.ts';
import { answer } from './child.ts';

const UPLOAD_BYTES = 200_000_000;

const questions = {
  /** Uploads a large clip, then once more, so that the library is searched for its like. */
  async work(url: string): Promise<void> {
    const file = join(process.env['VZL_USER_DATA'] ?? tmpdir(), 'large.webm');
    writeFileSync(file, Buffer.alloc(UPLOAD_BYTES, Math.random().toString()));
    const video = new File([await openAsBlob(file)], 'large.webm', { type: 'video/webm' });
    const call = surely(callerOf(url));
    const upload = () => call<LibraryVideo>('POST /api/videos', formOf({ video }));
    const importSettings = async () =>
      call('POST /api/settings/import', await call('GET /api/settings/export'));
    const clip = await upload();
    await Promise.all([upload(), importSettings()]);
    await call(`DELETE /api/videos/${clip.id}`);
  },
};

export type BusyUser = typeof questions;

answer(questions);
