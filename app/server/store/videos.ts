import type { LibraryVideo } from '../../types/rows.ts';
import { db } from './db.ts';

export interface NewVideo {
  filename: string;
  original_name: string;
  store_slug?: string | null;
  store_gia?: number | null;
  kho?: string | null;
}

/** The video library, the private stores of single features included. */
export const videos = {
  list: (): LibraryVideo[] =>
    db.prepare<LibraryVideo>('SELECT * FROM videos ORDER BY created_at DESC, id DESC').all(),

  get: (id: number | string): LibraryVideo | undefined =>
    db.prepare<LibraryVideo>('SELECT * FROM videos WHERE id = ?').get(id),

  create(video: NewVideo): LibraryVideo {
    const { filename, original_name, store_slug = null, store_gia = null, kho = null } = video;
    const { lastInsertRowid } = db
      .prepare(
        'INSERT INTO videos (filename, original_name, store_slug, store_gia, kho) VALUES (?, ?, ?, ?, ?)',
      )
      .run(filename, original_name, store_slug, store_gia, kho);
    return videos.get(lastInsertRowid)!;
  },

  /** Lists a clip of a feature's own store in the main library too, where rules and tiles can choose it. */
  share(video: LibraryVideo): LibraryVideo {
    if (!video.kho) return video;
    db.prepare('UPDATE videos SET kho = NULL WHERE id = ?').run(video.id);
    return videos.get(video.id)!;
  },

  /** An empty name shows the clip under its original name again. */
  rename(id: number | string, name: string | null | undefined): LibraryVideo | undefined {
    db.prepare('UPDATE videos SET display_name = ? WHERE id = ?').run(name?.trim() || null, id);
    return videos.get(id);
  },

  /** The clip's rules go with it and its deck tiles stay empty; the file is the caller's to remove. */
  delete(id: number | string): void {
    db.prepare('DELETE FROM videos WHERE id = ?').run(id);
  },
};
