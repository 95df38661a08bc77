/**
 * A value that the server announces to every window and that this one may change too. Whatever is heard or
 * pressed while a question is on its way is newer than its answer, and so is the answer to a later question.
 */
export class Announced<Value> {
  private readonly take: (value: Value) => void;
  /** Counts news and questions alike, in the order in which they came. */
  private moment = 0;
  private newest = 0;

  constructor(take: (value: Value) => void) {
    this.take = take;
  }

  readonly hear = (value: Value): void => {
    this.touch();
    this.take(value);
  };

  /** The user has changed the value in this window. */
  touch(): void {
    this.newest = ++this.moment;
  }

  /** Call it when the question goes out, and the result with the answer. */
  ask(): (answer: Value) => void {
    const asked = ++this.moment;
    return answer => {
      if (asked < this.newest) return;
      this.newest = asked;
      this.take(answer);
    };
  }
}
