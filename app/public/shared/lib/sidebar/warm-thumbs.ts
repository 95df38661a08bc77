import { goiApi } from '../api.ts';
import { THUMB_PERCENT } from '../media/library-files.ts';

const WARM_AFTER_MS = 4000;

interface Clip {
  filename?: string | null;
}

interface Tile {
  video_filename?: string | null;
  thumbnail_percent?: number | null;
}

const listOf = async <Row>(path: string): Promise<Row[]> => {
  const { ok, data } = await goiApi<Row[]>(path);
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
    const [clips, tiles] = await Promise.all([listOf<Clip>('/api/videos'), listOf<Tile>('/api/deck')]);
    Thumbs.warm([
      ...clips.map(({ filename }) => ({ filename, percent: THUMB_PERCENT })),
      ...tiles
        .filter(tile => tile.video_filename)
        .map(tile => ({
          filename: tile.video_filename,
          percent: tile.thumbnail_percent ?? THUMB_PERCENT,
        })),
    ]);
  }, WARM_AFTER_MS);
}
