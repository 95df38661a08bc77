/**
 * A value that the server announces to every window and that this one may change too. Whatever is heard or
 * pressed while a question is on its way is newer than its answer.
 */
export class Announced<Value> {
  private readonly take: (value: Value) => void;
  private changes = 0;

  constructor(take: (value: Value) => void) {
    this.take = take;
  }

  readonly hear = (value: Value): void => {
    this.changes++;
    this.take(value);
  };

  /** The user has changed the value in this window. */
  touch(): void {
    this.changes++;
  }

  /** Call it when the question goes out, and the result with the answer. */
  ask(): (answer: Value) => void {
    const before = this.changes;
    return answer => {
      if (this.changes === before) this.hear(answer);
    };
  }
}
