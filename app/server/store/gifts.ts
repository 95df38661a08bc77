import type { CatalogueGift } from '../../types/rows.ts';
import type { SqlRecord } from './database.ts';
import { db } from './db.ts';
import { copiesOf, everyChangeOf, kept } from './kept.ts';

export type GiftRecord = Omit<CatalogueGift, 'updated_at'>;

// A gift without a price stands behind every priced one; 0 is the price of a free gift.
const CHEAPEST_FIRST = 'COALESCE(diamond_count, 999999), name';

const byId = kept(everyChangeOf('gifts'), () => new Map(copiesOf(gifts.list()).map(gift => [gift.id, gift])));
const findByNameQuery = db.prepare<CatalogueGift>(
  `SELECT * FROM gifts WHERE name = ? ORDER BY ${CHEAPEST_FIRST} LIMIT 1`,
);

const INSERT = `
  INSERT INTO gifts (id, name, diamond_count, image_url) VALUES (:id, :name, :diamond_count, :image_url)
  ON CONFLICT(id) DO UPDATE SET
`;
const upsert = db.prepare(`${INSERT}
  name = excluded.name,
  diamond_count = COALESCE(excluded.diamond_count, diamond_count),
  image_url = COALESCE(excluded.image_url, image_url),
  updated_at = datetime('now')
`);
const fillGaps = db.prepare(`${INSERT}
  diamond_count = COALESCE(diamond_count, excluded.diamond_count),
  image_url = COALESCE(image_url, excluded.image_url),
  updated_at = datetime('now')
  WHERE (diamond_count IS NULL AND excluded.diamond_count IS NOT NULL)
     OR (image_url IS NULL AND excluded.image_url IS NOT NULL)
`);

const columnsOf = ({ id, name, diamond_count, image_url }: GiftRecord): SqlRecord => ({
  id: String(id),
  name,
  diamond_count: diamond_count ?? null,
  image_url: image_url || null,
});

/** What is known of TikTok's gifts, by TikTok's own ids. */
export const gifts = {
  list: (): CatalogueGift[] =>
    db.prepare<CatalogueGift>(`SELECT * FROM gifts ORDER BY ${CHEAPEST_FIRST}`).all(),

  count: (): number => db.prepare<{ count: number }>('SELECT COUNT(*) AS count FROM gifts').get()!.count,

  get: (id: unknown): CatalogueGift | undefined => byId().get(String(id)),

  /** One name can exist at several prices: the cheapest is given. */
  findByName: (name: string): CatalogueGift | undefined => findByNameQuery.get(name),

  /**
   * Takes a gift from a live message, whose name follows the viewer's language: it never renames, it only adds
   * what is missing. True when the catalogue changed.
   */
  themNeuThieu: (gift: GiftRecord): boolean => fillGaps.run(columnsOf(gift)).changes > 0,

  /** Stores a whole catalogue; a value that it lacks does not erase a known one. */
  upsertMany: db.transaction((records: readonly GiftRecord[]): number => {
    for (const gift of records) upsert.run(columnsOf(gift));
    return records.length;
  }),
};
