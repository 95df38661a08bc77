import { isFields } from '../../../common/fields.ts';
import { thongBao } from './layers/toast.ts';
import { saveOnNewest } from './save-on-newest.ts';
import { ServerState } from './server-state.ts';

type Change<Config, Patch> = Patch | ((config: Config) => Patch | null | undefined);

/** Groups are merged field by field; a list takes the place of the one before it. */
function laidOver<Value>(value: Value, patch: unknown): Value {
  if (!isFields(value) || !isFields(patch)) return patch as Value;
  const fields = Object.entries(patch).map(([name, part]) => [name, laidOver(value[name], part)]);
  return { ...value, ...Object.fromEntries(fields) };
}

/** The state of a module that keeps a configuration, and the way to change that. */
export class ConfigStore<State extends { config: object }, Patch extends object> extends ServerState<
  State,
  Patch
> {
  private readonly failure: string;

  /** `failure` is what the user reads when a change could not be saved. */
  constructor(route: string, failure: string) {
    super(route);
    this.failure = failure;
  }

  get config(): State['config'] | undefined {
    return this.st?.config;
  }

  /** A change of lists is a function of those that are there when it goes out. Null when nothing was saved. */
  luu(change: Change<State['config'], Patch>): Promise<State['config'] | null> {
    return this.inTurn(this.patchOf(change), async () => {
      const take = this.news.ask();
      const reply = await saveOnNewest(this.route, this.told?.config ?? null, change);
      if (reply && !reply.ok) thongBao(this.failure, 'loi');
      if (!reply?.ok) return null;
      if (this.told) take({ ...this.told, config: reply.data });
      return reply.data;
    });
  }

  /** What shows of a change until it is answered. */
  protected patchOf(change: Change<State['config'], Patch>): Patch | null | undefined {
    return typeof change === 'function' ? this.config && change(this.config) : change;
  }

  protected withPatch(state: State, patch: Patch): State {
    return { ...state, config: laidOver(state.config, patch) };
  }
}
