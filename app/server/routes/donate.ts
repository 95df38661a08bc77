/*
 * Puts the donation features behind HTTP by means of two tables of path and function, one
 * registered as GET and the other as POST. Each function returns a value or a promise, and the
 * shared json wrapper makes the reply of it. The TikTok avatar and the spoken message answer with
 * bytes instead.
 */
import type { Request, Router } from 'express';
import { answerBytes, answerJson, guardedRouter, type TypedBytes } from '../core/guarded-router.ts';
import { bodyOf, UserError } from '../core/http.ts';
import type { Donate } from '../donations/donate.ts';

const json = (operation: (req: Request) => unknown) =>
  answerJson({ status: 400, text: 'Không thực hiện được thao tác Donate.' }, operation);

/**
 * A repeated query parameter reaches Express handlers as an array; like a missing one it becomes
 * empty text here.
 */
const textIn = (value: unknown): string => (typeof value === 'string' ? value : '');

export function createDonateRouter(
  donate: Donate,
  layAnhTiktok?: (id: string) => Promise<TypedBytes>,
): Router {
  // The route exists even when no avatar loader was handed in; it then answers 404 with its own
  // message instead of the general 502.
  const avatar = answerBytes({ status: 502, text: 'Chưa lấy được ảnh TikTok.' }, req => {
    if (!layAnhTiktok) throw new UserError(404, 'Bản này chưa hỗ trợ lấy ảnh TikTok.');
    return layAnhTiktok(textIn(req.query['id']));
  });
  // '/config' may stand in both tables, as one is for POST and the other for GET. '/sync' waits
  // for the cycle to end before it reads the state, so the answer shows its result.
  const operations = {
    '/config': (req: Request) => donate.page.saveConfig(req.body, textIn(req.query['account'])),
    '/cong-duc': (req: Request) => donate.page.saveMerit(bodyOf(req), textIn(req.query['account'])),
    '/webhook-secret': (req: Request) => donate.page.webhookSecret(textIn(req.query['account'])),
    '/controls': (req: Request) => donate.controls(bodyOf(req)),
    '/skip': (req: Request) => donate.skip(textIn(bodyOf(req)['id'])),
    '/thu': (req: Request) => donate.thu(textIn(bodyOf(req)['loai'])),
    '/sync': () => donate.cycle().then(() => donate.state()),
  };
  const reads = { '/': () => donate.state(), '/config': () => donate.page.config() };

  const router = guardedRouter().get('/tiktok-avatar', avatar);
  for (const [path, read] of Object.entries(reads)) router.get(path, json(read));
  for (const [path, operation] of Object.entries(operations)) router.post(path, json(operation));
  return router;
}

/** /api/donate/tieng/<id> stands outside the login: the overlay in OBS fetches it. */
export function createDonateVoiceRouter(donate: Donate): Router {
  const voice = answerBytes({ status: 502, text: 'Chưa có giọng đọc.' }, async req => ({
    type: 'audio/mpeg',
    body: await donate.tiengDoc(textIn(req.params['id'])),
  }));
  return guardedRouter().get('/:id', voice);
}
