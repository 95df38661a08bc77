import type { DeckTile, LibraryVideo } from '../../../../types/rows.ts';
import { callApi } from '../api.ts';
import { THUMB_PERCENT } from '../media/library-files.ts';

const WARM_AFTER_MS = 4000;

const listOf = async <Row>(path: string): Promise<Row[]> => {
  const { ok, data } = await callApi<Row[]>(path);
  return ok && Array.isArray(data) ? data : [];
};

/**
 * The rail stands on every page, so it has the stills of all clips made once, while the page is idle; later
 * pages then only read them.
 */
export function warmThumbsLater(): void {
  const { Thumbs } = globalThis as Partial<typeof globalThis>;
  if (!Thumbs) return;
  setTimeout(async () => {
    const [clips, tiles] = await Promise.all([
      listOf<LibraryVideo>('/api/videos'),
      listOf<DeckTile>('/api/deck'),
    ]);
    await Thumbs.warm([
      ...clips.map(clip => ({ filename: clip.filename, percent: THUMB_PERCENT })),
      ...tiles.map(tile => ({ filename: tile.video_filename, percent: tile.thumbnail_percent })),
    ]);
  }, WARM_AFTER_MS);
}
