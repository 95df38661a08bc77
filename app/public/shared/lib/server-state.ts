import { guarded } from '../../../common/guarded.ts';
import { Announced } from './announced.ts';
import { type ApiOptions, type ApiReply, callApi } from './api.ts';
import { orPageEnd } from './page-end.ts';
import { timeLimit } from './time-limit.ts';

const ANSWER_LIMIT_MS = 10_000;

/**
 * What a settings page knows of a server module: the newest state that it has told, with the changes that this window
 * has under way laid over it. The module announces every change, so an answer may come late and is not needed then.
 */
export abstract class ServerState<State extends object, Patch extends object> {
  /** null until the server has told it. */
  st: State | null = null;
  /** Settles when every change so far is answered. */
  saved: Promise<unknown> = Promise.resolve();
  protected told: State | null = null;
  protected readonly news = new Announced<State>(state => {
    this.told = state;
  });
  protected readonly route: string;
  private readonly underWay: Patch[] = [];
  private readonly drawers: ((state: State) => void)[] = [];

  constructor(route: string) {
    this.route = route;
    void this.ask('');
  }

  readonly hear = (state: State): void => {
    this.news.hear(state);
    this.veTatCa();
  };

  onDraw(draw: (state: State) => void): void {
    this.drawers.push(draw);
  }

  veTatCa(): void {
    if (!this.told) return;
    const state = this.underWay.reduce((before, patch) => this.withPatch(before, patch), this.told);
    this.st = state;
    for (const draw of this.drawers) guarded(this.route, () => draw(state));
  }

  protected abstract withPatch(state: State, patch: Patch): State;

  /** Asks the module, or changes it by a request that it answers with its state. */
  protected async ask(path: string, options?: ApiOptions): Promise<ApiReply<State>> {
    const take = this.news.ask();
    // What hangs would hold up every change behind it.
    const signal = timeLimit(ANSWER_LIMIT_MS);
    const reply = await callApi<State>(this.route + path, { signal, ...options });
    if (reply.ok) take(reply.data);
    this.veTatCa();
    return reply;
  }

  /** Changes go out one by one, each built on what the one before has left. The patch shows until the answer. */
  protected inTurn<Answer>(patch: Patch | null | undefined, send: () => Promise<Answer>): Promise<Answer> {
    if (patch) {
      this.underWay.push(patch);
      this.veTatCa();
    }
    const answer = orPageEnd(this.saved)
      .then(send)
      .finally(() => {
        if (patch) this.underWay.splice(this.underWay.indexOf(patch), 1);
        this.veTatCa(); // takes back what could not be saved
      });
    this.saved = answer.catch(() => {}); // whoever sends it hears of its failure
    return answer;
  }
}
