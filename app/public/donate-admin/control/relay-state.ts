import type { DonateState } from '../../../types/donations.ts';
import { guarded } from '../../shared/lib/guarded.ts';
import { callDonate, noticeFailure, pollWhileVisible } from './page.ts';

const POLL_MS = 3000;

type Painter = (state: DonateState) => void;

/** The newest snapshot of the donation relay, and who paints it. */
export class RelayState {
  state: DonateState | null = null;
  private readonly expecters: (() => Painter)[] = [];
  private isFetching = false;
  private asked = 0;
  private painted = 0;

  start(): void {
    void this.refresh();
    pollWhileVisible(POLL_MS, () => this.refresh());
  }

  onState(paint: Painter): void {
    this.expecters.push(() => paint);
  }

  /** For a block that must know when the snapshot was asked for: `expect` runs then, and gives the painter. */
  onAsked(expect: () => Painter): void {
    this.expecters.push(expect);
  }

  async refresh(): Promise<void> {
    if (this.isFetching) return;
    this.isFetching = true;
    await this.call('').catch(noticeFailure);
    this.isFetching = false;
  }

  /** Any route that answers with the snapshot. An answer that a later one has overtaken is not painted. */
  async call<Answer extends DonateState>(path: string, body?: object): Promise<Answer> {
    const turn = ++this.asked;
    const painters = this.expecters.map(expect => expect());
    const answer = await callDonate<Answer>(path, body);
    if (turn < this.painted) return answer;
    this.painted = turn;
    this.state = answer;
    for (const paint of painters) guarded('donate', () => paint(answer));
    return answer;
  }
}
