import type { OverlayChannel } from '../../types/rows.ts';
import { UserError } from '../core/http.ts';
import { isChannelKind, slugPrefix } from './channel-kinds.ts';
import { db } from './db.ts';
import { smallestFreeName } from './free-name.ts';
import { copiesOf, everyChangeOf, kept } from './kept.ts';

/** In rising id order; every clip asks where it plays. */
const channels = kept(everyChangeOf('overlay_channels'), () =>
  copiesOf(db.prepare<OverlayChannel>('SELECT * FROM overlay_channels ORDER BY id').all()),
);

/** Rules and tiles move with a channel that goes, so that the tables show where they really play. */
const moveAndDelete = db.transaction((id: number, replacement: number) => {
  for (const table of ['trigger_rules', 'deck_slots']) {
    db.prepare(`UPDATE ${table} SET channel_id = ? WHERE channel_id = ?`).run(replacement, id);
  }
  db.prepare('DELETE FROM overlay_channels WHERE id = ?').run(id);
});

/** The overlay pages for OBS: effect channels for the rules, deck channels for the tiles. */
export const overlayChannels = {
  list: (): OverlayChannel[] =>
    db.prepare<OverlayChannel>('SELECT * FROM overlay_channels ORDER BY kind DESC, id').all(),

  listByKind: (kind: string): OverlayChannel[] =>
    db.prepare<OverlayChannel>('SELECT * FROM overlay_channels WHERE kind = ? ORDER BY id').all(kind),

  get: (id: number | string): OverlayChannel | undefined =>
    channels().find(channel => channel.id === Number(id)),

  getBySlug: (slug: unknown): OverlayChannel | undefined =>
    db.prepare<OverlayChannel>('SELECT * FROM overlay_channels WHERE slug = ?').get(String(slug)),

  /** Where a clip without a channel plays. */
  getDefault: (): OverlayChannel | undefined => overlayChannels.firstOfKind('effect'),

  firstOfKind: (kind: string): OverlayChannel | undefined =>
    channels().find(channel => channel.kind === kind),

  nextSlug(kind: string): string {
    const taken = new Set(overlayChannels.list().map(({ slug }) => slug));
    return smallestFreeName(slugPrefix(kind), taken);
  },

  create(name: string, kind = 'effect'): OverlayChannel {
    const known = isChannelKind(kind) ? kind : 'effect';
    const { lastInsertRowid } = db
      .prepare('INSERT INTO overlay_channels (name, kind, slug) VALUES (?, ?, ?)')
      .run(name, known, overlayChannels.nextSlug(known));
    return overlayChannels.get(lastInsertRowid)!;
  },

  /** The slug stays: it stands in an address that the user has pasted into OBS. */
  rename(id: number | string, name: string): OverlayChannel | undefined {
    db.prepare('UPDATE overlay_channels SET name = ? WHERE id = ?').run(name, id);
    return overlayChannels.get(id);
  },

  /** Refuses to remove the last channel of its kind. */
  delete(id: number | string): void {
    const channel = overlayChannels.get(id);
    if (!channel) return;
    const replacement = overlayChannels.listByKind(channel.kind).find(other => other.id !== channel.id);
    if (!replacement) {
      throw new UserError(
        400,
        `Phải còn ít nhất 1 overlay ${channel.kind === 'deck' ? 'Tapdesk' : 'hiệu ứng'}`,
      );
    }
    moveAndDelete(channel.id, replacement.id);
  },
};
