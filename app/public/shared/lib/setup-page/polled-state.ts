import { guarded } from '../guarded.ts';
import { type Caller, dropError, pollWhileVisible, StandingFailure } from './page.ts';

const POLL_MS = 3000;

type Painter<State> = (state: State) => void;

/** The newest snapshot of a server module, and who paints it. */
export class PolledState<State extends { loggedIn: boolean }> {
  state: State | null = null;
  private readonly expecters: (() => Painter<State>)[] = [];
  private readonly painters: Painter<State>[] = [];
  private isFetching = false;
  private asked = 0;
  private painted = 0;
  private unanswered = 0;
  /** Counts where changes begin and where they are answered. */
  private changes = 0;
  private readonly failure = new StandingFailure();
  private readonly caller: Caller;

  constructor(caller: Caller) {
    this.caller = caller;
  }

  /** Settles when the first snapshot is painted, or has failed to come. */
  start(): Promise<void> {
    pollWhileVisible(POLL_MS, () => this.refresh());
    return this.refresh();
  }

  onState(paint: Painter<State>): void {
    this.painters.push(paint);
    this.expecters.push(() => paint);
  }

  /** For a block that must know when the snapshot was asked for: `expect` runs then, and gives the painter. */
  onAsked(expect: () => Painter<State>): void {
    this.expecters.push(expect);
  }

  /** Puts the controls back to the newest snapshot. */
  repaint(): void {
    for (const paint of this.painters) if (this.state) guarded('paint', () => paint(this.state!));
  }

  async refresh(): Promise<void> {
    if (this.isFetching) return;
    this.isFetching = true;
    await this.call('').then(() => this.failure.end(), this.failure.show);
    this.isFetching = false;
  }

  /**
   * Any route that answers with the snapshot; fields in the body change it. An answer that a later one has overtaken
   * is not painted, nor one without a change that a change has crossed.
   */
  async call<Answer extends State>(path: string, body?: object): Promise<Answer> {
    const turn = ++this.asked;
    const painters = this.expecters.map(expect => expect());
    const isChange = Object.keys(body ?? {}).length > 0;
    const { changes } = this;
    const answer = await (isChange ? this.change<Answer>(path, body!) : this.caller<Answer>(path, body));
    const isCrossed = !isChange && (this.unanswered > 0 || changes !== this.changes);
    if (isCrossed || turn < this.painted) return answer;
    this.painted = turn;
    if (this.state?.loggedIn === false && answer.loggedIn) dropError();
    this.state = answer;
    for (const paint of painters) guarded('paint', () => paint(answer));
    return answer;
  }

  private async change<Answer>(path: string, body: object): Promise<Answer> {
    this.unanswered++;
    this.changes++;
    try {
      return await this.caller<Answer>(path, body);
    } finally {
      this.unanswered--;
      this.changes++;
    }
  }
}
