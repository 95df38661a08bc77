import { BoundedMap } from '../core/bounded-map.ts';

const KEPT_RECORDINGS = 12;

/** The cloud's latest voice recordings. Each is fetched once, however many pages ask for it. */
export class Recordings {
  private readonly kept = new BoundedMap<string, Promise<Uint8Array>>(KEPT_RECORDINGS);
  private readonly fetch: (path: string) => Promise<Uint8Array>;

  constructor(fetch: (path: string) => Promise<Uint8Array>) {
    this.fetch = fetch;
  }

  of(path: string, key = path): Promise<Uint8Array> {
    const known = this.kept.get(key);
    if (known) return known;
    const recording = this.fetch(path);
    this.kept.set(key, recording);
    recording.catch(() => this.kept.get(key) === recording && this.kept.delete(key));
    return recording;
  }

  clear(): void {
    this.kept.clear();
  }
}
