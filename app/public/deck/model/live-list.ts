/**
 * Keeps a page's copy of a list in step with the server, which announces every change of it. What is announced
 * while the list is being read may be missing in the answer, so it happens once more on it: making a change
 * twice must do no harm.
 */
export class LiveList {
  private reads = 0;
  private newest = 0;
  /** What has been announced since each read that is under way. */
  private readonly missed = new Set<(() => void)[]>();

  change(act: () => void): void {
    act();
    for (const changes of this.missed) changes.push(act);
  }

  /** `put` replaces the copy, unless a later read was answered first. Tells whether it did. */
  async read<Answer>(ask: () => Promise<Answer>, put: (answer: Answer) => void): Promise<boolean> {
    const read = ++this.reads;
    const missed: (() => void)[] = [];
    this.missed.add(missed);
    try {
      const answer = await ask();
      if (read < this.newest) return false;
      this.newest = read;
      put(answer);
      for (const act of missed) act();
      return true;
    } finally {
      this.missed.delete(missed);
    }
  }
}
