/** A map for hours of running: past its limit it forgets the entry in the oldest place. */
export class BoundedMap<Key, Value> extends Map<Key, Value> {
  private readonly limit: number;
  // Walks on as entries are forgotten; a fresh iterator would step over all the gaps each time.
  private oldest: MapIterator<Key> | undefined;

  constructor(limit: number) {
    super();
    this.limit = limit;
  }

  /** A known key keeps its place. */
  override set(key: Key, value: Value): this {
    super.set(key, value);
    if (this.size <= this.limit) return this;
    this.oldest ??= this.keys();
    super.delete(this.oldest.next().value as Key);
    return this;
  }

  /** An iterator that stands still keeps alive every table that the map has outgrown, with its entries. */
  override delete(key: Key): boolean {
    const wasKnown = super.delete(key);
    if (wasKnown) this.oldest = undefined;
    return wasKnown;
  }

  /** A known key moves to the newest place. */
  renew(key: Key, value: Value): this {
    this.delete(key);
    return this.set(key, value);
  }
}
