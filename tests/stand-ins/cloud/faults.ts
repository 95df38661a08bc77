// What a bad day does to a request: every route of the stand-in, also another feature's, can be made to fail.
import { setTimeout as sleep } from 'node:timers/promises';
import type { NextFunction, Request, RequestHandler, Response } from 'express';

export type Fault =
  /** The route does not run: a Wi-Fi login page with status 200, a dropped connection, no answer ever. */
  | 'html'
  | 'drop'
  | 'hang'
  /** The route runs, and its answer is lost, breaks off half-way, or stands still half-way. */
  | 'lose-reply'
  | 'cut'
  | 'stall'
  /** The route does not run; this is answered. */
  | { status: number; body?: unknown; headers?: Record<string, string> }
  /** The route does not run: a proxy answers with a page of its own and this status. */
  | { page: number }
  /** The route runs when the promise is kept. */
  | { until: Promise<unknown> }
  /** The route runs, and its answer comes when the promise is kept. */
  | { answerAfter: Promise<unknown> }
  /** The route runs, and its answer comes after any time up to this: answers overtake each other. */
  | { withinMs: number };

interface Planned {
  route: string;
  fault: Fault;
  times: number;
}

/** "POST /config" is that route alone, "GET /files/*" all below a path, "*" every request. */
export const isRoute = (pattern: string, route: string): boolean =>
  pattern.endsWith('*') ? route.startsWith(pattern.slice(0, -1)) : route === pattern;

/** The name of a request: its method and its path without "/api/app" and query. */
export const routeOf = (req: Request): string => `${req.method} ${req.path.replace(/^\/api\/app/, '')}`;

function spoilReply(res: Response, fault: 'lose-reply' | 'cut' | 'stall'): void {
  res.end = ((body: string | Buffer = '') => {
    if (fault === 'lose-reply') return res.destroy();
    const bytes = Buffer.from(body);
    res.write(bytes.subarray(0, bytes.length >> 1), () => fault === 'cut' && res.socket?.end());
    return res;
  }) as Response['end'];
}

function delayReply(res: Response, until: Promise<unknown>): void {
  const end = res.end.bind(res) as (...body: unknown[]) => Response;
  res.end = ((...body: unknown[]) => {
    void until.then(() => end(...body));
    return res;
  }) as Response['end'];
}

const sendPage = (res: Response, status: number) =>
  res.status(status).type('html').send('<!doctype html><title>Proxy</title>Đăng nhập để dùng mạng');

function commit(fault: Fault, res: Response, next: NextFunction): void {
  if (fault === 'hang') return;
  if (fault === 'drop') res.destroy();
  else if (fault === 'html') sendPage(res, 200);
  else if (typeof fault === 'string') {
    spoilReply(res, fault);
    next();
  } else if ('until' in fault) void fault.until.then(() => next());
  else if ('answerAfter' in fault) {
    delayReply(res, fault.answerAfter);
    next();
  } else if ('withinMs' in fault) {
    delayReply(res, sleep(Math.random() * fault.withinMs));
    next();
  } else if ('page' in fault) sendPage(res, fault.page);
  else
    res
      .status(fault.status)
      .set(fault.headers)
      .json(fault.body ?? {});
}

export class Faults {
  private planned: Planned[] = [];

  /** Infinity lets it last until the returned function, or `clear`, ends it. */
  add(route: string, fault: Fault, times = 1): () => void {
    const entry = { route, fault, times };
    this.planned.push(entry);
    return () => {
      entry.times = 0;
    };
  }

  /** The next such request waits at the door; the returned function lets it in. */
  hold(route: string): () => void {
    const { promise, resolve } = Promise.withResolvers<void>();
    this.add(route, { until: promise });
    return resolve;
  }

  /** The next such request is answered with what holds now, but only once the returned function is called. */
  delayAnswer(route: string): () => void {
    const { promise, resolve } = Promise.withResolvers<void>();
    this.add(route, { answerAfter: promise });
    return resolve;
  }

  clear(): void {
    this.planned = [];
  }

  readonly handler: RequestHandler = (req, res, next) => {
    const entry = this.planned.find(({ route, times }) => times > 0 && isRoute(route, routeOf(req)));
    if (!entry) return next();
    entry.times--;
    commit(entry.fault, res, next);
  };
}
