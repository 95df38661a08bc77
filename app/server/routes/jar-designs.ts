// Relays the jar designer to the cloud service, and installs finished designs for the overlay.
import { mkdirSync, renameSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import express, { type Request, type RequestHandler, Router } from 'express';
import type { Fields } from '../../common/fields.ts';
import { artworkUrl, hopLe } from '../../common/jar/artwork.ts';
import { messageOf } from '../../common/message-of.ts';
import type { Cloud } from '../cloud/client.ts';
import { bodyOf, statusOf, UserError } from '../core/http.ts';
import { DATA_DIR } from '../core/paths.ts';

/**
 * install writes into this folder and installedDesigns serves from it, so the two must keep
 * sharing it.
 */
export const THU_MUC = join(DATA_DIR, 'hu-qua-ai');

const PNG_SIGNATURE = Buffer.from([0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a]);
const [FEWEST_BYTES, MOST_BYTES] = [24, 20_000_000];

/**
 * A request for the folder itself finds no index page, and names that begin with a dot are
 * refused.
 */
export const installedDesigns = (): RequestHandler =>
  express.static(THU_MUC, { index: false, dotfiles: 'deny' });

/**
 * Gives the JSON routes one way to fail: the error's own status if it has one, otherwise 502. The
 * id checks run inside the handler, so their refusals pass through here too.
 */
const xuLy =
  (handle: (req: Request) => Promise<unknown>): RequestHandler =>
  async (req, res) => {
    try {
      res.json(await handle(req));
    } catch (error) {
      throw new UserError(statusOf(error) ?? 502, messageOf(error) || 'Không kết nối được máy chủ.');
    }
  };

/**
 * The id ends up in a path of the service and, on install, in a file name, so it has to pass hopLe
 * before either is built.
 */
function idOf(req: Request, refusal = 'Mã thiết kế không hợp lệ.'): string {
  const id = String(req.params['id']);
  if (!hopLe(id)) throw new UserError(400, refusal);
  return id;
}

function pngOf({ png }: Fields): Buffer {
  // A png that is missing or no text gives an empty buffer. Node skips characters that are not
  // Base64 instead of throwing, so the checks below are what catches bad data.
  const bytes = Buffer.from(typeof png === 'string' ? png : '', 'base64');
  // Both limits are inclusive: 24 bytes pass and 23 do not. The length is tested before the first
  // eight bytes are compared.
  if (bytes.length < FEWEST_BYTES || bytes.length > MOST_BYTES || !bytes.subarray(0, 8).equals(PNG_SIGNATURE))
    throw new UserError(502, 'Ảnh tải về không hợp lệ.');
  return bytes;
}

/** Without a pause, so that two installs of one design cannot mix, and OBS never meets half a file. */
function install(id: string, bytes: Buffer): void {
  const file = join(THU_MUC, `${id}.png`);
  mkdirSync(THU_MUC, { recursive: true });
  writeFileSync(`${file}.tmp`, bytes);
  // The temporary file lies in the same folder, so the rename stays within one file system and
  // replaces an earlier install in one step.
  renameSync(`${file}.tmp`, file);
}

export function createHuQuaAiRouter(cloud: Pick<Cloud, 'huQuaAi'>): Router {
  const post = (path: string, body: unknown) => cloud.huQuaAi(path, { method: 'POST', body });
  // room for a photo of 6 MB in Base64
  const router = Router().use(express.json({ limit: '18mb' }));

  router.get(
    '/',
    xuLy(() => cloud.huQuaAi()),
  );

  router.post(
    '/',
    xuLy(req => post('', bodyOf(req))),
  );

  router.post(
    '/:id/yeu-thich',
    xuLy(req => post(`/${idOf(req)}/yeu-thich`, {})),
  );

  // Only a real true in khoiPhuc asks for a restore; anything else is sent as false. An id that
  // hopLe rejects is answered here with the message about the default jar.
  router.post(
    '/:id/kho',
    xuLy(req =>
      post(`/${idOf(req, 'Hũ mặc định không thể xóa.')}/kho`, { khoiPhuc: bodyOf(req)['khoiPhuc'] === true }),
    ),
  );

  router.post(
    '/:id/cai',
    xuLy(async req => {
      const id = idOf(req);
      const artwork = await cloud.huQuaAi(`/${id}/anh`);
      // pngOf throws before install is called, so a bad download leaves an earlier file as it was.
      // The address is returned only once the file is in place.
      install(id, pngOf(artwork));
      return { url: artworkUrl(id), ten: artwork['ten'] };
    }),
  );

  // Does without xuLy because it answers with an image: failures are a bare status with no JSON,
  // and an invalid id is a 404 here, not a 400.
  router.get('/:id/anh', async ({ params: { id } }, res) => {
    if (!hopLe(id)) return void res.status(404).end();
    try {
      const bytes = pngOf(await cloud.huQuaAi(`/${id}/anh`));
      // The browser may keep the picture for 300 seconds, five minutes; shared caches may not.
      res.type('png').set('Cache-Control', 'private, max-age=300').send(bytes);
    } catch (error) {
      res.status(statusOf(error) ?? 502).end();
    }
  });

  return router;
}
