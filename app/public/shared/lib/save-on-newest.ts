import { type ApiReply, callApi } from './api.ts';
import { timeLimit } from './time-limit.ts';

const ANSWER_LIMIT_MS = 10_000;
const MOST_TRIES = 3;

const CHANGED_MEANWHILE = 409;

function listsBehind(patch: object, config: object): object | undefined {
  const lists = Object.entries(config).filter(([name, value]) => name in patch && Array.isArray(value));
  return lists.length > 0 ? Object.fromEntries(lists) : undefined;
}

/**
 * Saves a change of the configuration that a route keeps. Lists travel whole, so the server is told which ones the
 * change was built on; when another window has changed them since, it is built anew on what the server has. Null when
 * there is nothing to save.
 */
export async function saveOnNewest<Config extends object>(
  route: string,
  known: Config | null,
  change: object | ((config: Config) => object | null | undefined),
): Promise<ApiReply<Config> | null> {
  const ask = <Answer>(path: string, body?: object) =>
    callApi<Answer>(path, { body, signal: timeLimit(ANSWER_LIMIT_MS) });
  for (let config = known, tries = 1; ; tries++) {
    const patch = typeof change === 'function' ? config && change(config) : change;
    if (!patch) return null;
    const truoc = listsBehind(patch, config ?? {});
    const reply = await ask<Config>(`${route}/config`, { ...patch, truoc });
    if (reply.status !== CHANGED_MEANWHILE || tries === MOST_TRIES) return reply;
    const newest = await ask<{ config: Config }>(route);
    if (!newest.ok) return reply;
    config = newest.data.config;
  }
}
