/*
 * Builds two routers over one `chua` object: a full one with state, commands, picture and voice,
 * and a small one with only the picture and the voice. Both show the same picture but get voices
 * by different methods, `of` and `ofShown`. In the full router the JSON routes are plain tables
 * from path to operation, registered in a loop with one shared fallback answer.
 */
import { type Request, type RequestHandler, Router } from 'express';
import type { Fields } from '../../common/fields.ts';
import { answerBytes, answerJson, guardedRouter } from '../core/guarded-router.ts';
import { bodyOf, statusOf } from '../core/http.ts';
import type { Chua } from '../temple/chua.ts';
import { anhTep } from '../temple/picture.ts';

const json = (operation: (req: Request) => unknown) =>
  answerJson({ status: 400, text: 'Không thực hiện được thao tác.' }, operation);

const textIn = (req: Request, field: string): string => String(bodyOf(req)[field] ?? '');

/**
 * The whole query goes to `fetch`, so the two routers differ only in the function that they pass
 * in.
 */
const voice = (fetch: (query: Fields) => Promise<Uint8Array>): RequestHandler =>
  answerBytes({ status: 502, text: 'Chưa có giọng đọc.' }, async req => ({
    type: 'audio/mpeg',
    body: await fetch(req.query),
  }));

export function createChuaRouter(chua: Chua): Router {
  // A read added to this table becomes a GET route, and an entry in the next one a POST route;
  // neither needs other wiring.
  const reads = {
    '/': () => chua.state(),
    '/su-phu': () => chua.suPhu(),
    '/cho-xac-minh': () => chua.verification.choXacMinh(),
  };
  const operations = {
    '/controls': (req: Request) => chua.controls(bodyOf(req)),
    '/thu': (req: Request) =>
      chua.thu(textIn(req, 'loai'), { chiXemTruoc: bodyOf(req)['chiXemTruoc'] === true }),
    '/xong-hua': (req: Request) => chua.xongHua(textIn(req, 'id')),
    '/xac-nhan': (req: Request) => chua.xacNhan(textIn(req, 'donorId')),
    '/sync': () => chua.sync(),
  };
  const picture = answerBytes({ status: 404, text: 'Chưa có ảnh.' }, () => anhTep(chua.anhChua()));

  const router = guardedRouter()
    .get('/anh', picture)
    .get(
      '/tieng-qua',
      voice(query => chua.voices.of(query)),
    );
  for (const [path, read] of Object.entries(reads)) router.get(path, json(read));
  for (const [path, operation] of Object.entries(operations)) router.post(path, json(operation));
  return router;
}

/** The picture and the voice stand outside the login: the overlay in OBS fetches them. */
export function createChuaOverlayRouter(chua: Chua): Router {
  const picture: RequestHandler = (_req, res) => {
    try {
      const { type, body } = anhTep(chua.anhChua());
      res.type(type).send(body);
    } catch (error) {
      // An error that carries a status keeps it, and any other counts as no picture. The body
      // stays empty either way.
      res.status(statusOf(error) ?? 404).end();
    }
  };
  // The guard is mounted ahead of the handlers, so it runs before them, and on these two paths
  // alone, so that requests for other addresses pass through untouched.
  return Router()
    .use(['/anh', '/tieng-qua'], guardedRouter())
    .get('/anh', picture)
    .get(
      '/tieng-qua',
      voice(query => chua.voices.ofShown(query)),
    );
}
