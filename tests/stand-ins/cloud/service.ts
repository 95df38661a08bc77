// The ground that the stand-in's features build on: routers, the keyboard, the request log and the faults.
import { createServer } from 'node:http';
import express, { type ErrorRequestHandler, Router } from 'express';
import { listen } from '../../support/ports.ts';
import { Faults, isRoute, routeOf } from './faults.ts';

/** Thrown in a route, it is answered as the service answers: the status, and `error` beside the fields. */
export class Refusal extends Error {
  readonly status: number;
  readonly fields: object;

  constructor(status: number, message: string, fields: object = {}) {
    super(message);
    this.status = status;
    this.fields = fields;
  }
}

export interface SeenRequest {
  /** "POST /config". */
  route: string;
  query: Record<string, unknown>;
  body: unknown;
  token: string | null;
}

export interface Key {
  help: string;
  /** Gets the words typed after the key; what it returns is printed. */
  run(...words: string[]): unknown;
}

const answerRefusal: ErrorRequestHandler = (error, _req, res, next) =>
  error instanceof Refusal
    ? res.status(error.status).json({ error: error.message, ...error.fields })
    : next(error);

export class Service {
  /** Routes under /api/app that need a token; `accounts.of(req)` tells whose it is. */
  readonly api = Router();
  /** Routes from the root that anybody may call: sign-in, files, public pages. */
  readonly open = Router();
  /** Commands of `npm run fake-cloud`, by their first word. */
  readonly keys = new Map<string, Key>();
  readonly faults = new Faults();
  readonly requests: SeenRequest[] = [];
  url = '';

  private readonly server = createServer(
    express()
      .use(express.json({ limit: '20mb' }))
      .use((req, _res, next) => {
        const token = req.get('authorization')?.replace('Bearer ', '') ?? null;
        this.requests.push({ route: routeOf(req), query: { ...req.query }, body: req.body, token });
        next();
      })
      .use(this.faults.handler, this.open)
      .use('/api/app', this.api)
      .use((_req, res) => res.status(404).json({ error: 'Không có đường dẫn này.' }))
      .use(answerRefusal),
  );

  /** The requests of one route so far, named as for a fault. */
  seen(route: string): SeenRequest[] {
    return this.requests.filter(request => isRoute(route, request.route));
  }

  /** After `stop` it comes back at the same address, with all that it knew. */
  async listen(port = Number(URL.parse(this.url)?.port ?? 0)): Promise<this> {
    this.url = `http://127.0.0.1:${await listen(this.server, port)}`;
    return this;
  }

  /** Whatever is on its way breaks off. */
  dropConnections(): void {
    this.server.closeAllConnections();
  }

  async stop(): Promise<void> {
    const closed = new Promise(resolve => this.server.close(resolve));
    this.dropConnections();
    await closed;
  }
}
