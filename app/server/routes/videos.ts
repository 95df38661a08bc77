/*
 * Keeps the clip library, with a row in the store and a file in the upload folder for each clip.
 * An upload is already on disk when `add` runs, which either gives it a row or deletes it in
 * favour of a clip that is held already. `kho` tells the clips of a private store from those of
 * the main library. Renaming and deleting also emit `deck-changed`, after the store has been
 * written.
 */
import { existsSync } from 'node:fs';
import { rm } from 'node:fs/promises';
import { type Request, Router } from 'express';
import { readId } from '../../common/numbers.ts';
import { within } from '../../common/waiting.ts';
import type { LibraryVideo, ListedVideo, UploadedClip } from '../../types/rows.ts';
import { storageName } from '../core/file-names.ts';
import { bodyOf, laMayNay, UserError } from '../core/http.ts';
import { moThuMuc } from '../core/mo-thu-muc.ts';
import { pictureFormat } from '../core/picture-format.ts';
import { fileOf, receiveFile, uploadPath } from '../core/upload.ts';
import type { TriggerEngine } from '../engine/trigger-engine.ts';
import { timVideoTrung } from '../store/duplicate-videos.ts';
import { videos } from '../store/index.ts';

/** Stores that belong to one feature; the main library never lists their clips. */
const KHO_RIENG = ['vao-phong'];
const TEN_TOI_DA = 120;
/** A slow disk must not keep the library waiting: the next reading knows more. */
const FORMATS_LIMIT_MS = 150;
const FILES_AT_ONCE = 4;

/**
 * An unknown store name is not refused: it gives null, which stands for the main library.
 */
const privateStore = (value: unknown): string | null => KHO_RIENG.find(kho => kho === value) ?? null;

const receiveVideo = receiveFile({
  field: 'video',
  maxMegabytes: 200,
  accepts: ({ mimetype }) => mimetype.startsWith('video/'),
  refusal: 'Chỉ chấp nhận file video',
  storedName: name => storageName(name),
});

function videoOf(req: Request, missing = 'Không tìm thấy video.'): LibraryVideo {
  const video = videos.get(readId(req.params['id']));
  if (!video) throw new UserError(404, missing);
  return video;
}

/** Only a few files at a time: the clips of the show are read from the same disk. */
async function withFormats(rows: LibraryVideo[]): Promise<ListedVideo[]> {
  const clips: ListedVideo[] = rows;
  // One iterator is shared by all the readers, so each clip is handed to exactly one of them. With
  // ten clips the readers take the first four, and whichever finishes first takes the fifth.
  const unread = clips.values();
  const readOn = async () => {
    for (const clip of unread) clip.picture = await pictureFormat(clip.filename);
  };
  // The rows are filled in place, so a clip whose format is not known yet when the answer is
  // written goes out without one.
  await within(FORMATS_LIMIT_MS, Promise.all(Array.from({ length: FILES_AT_ONCE }, readOn)));
  return clips;
}

function listed({ query }: Request): LibraryVideo[] {
  const all = videos.list();
  // Query values are text, so anything but an empty one turns this on, even `tatCa=0`.
  if (query['tatCa']) return all;
  const wanted = privateStore(query['kho']);
  // An empty or missing `kho` is folded to null, or such rows would match no list.
  return all.filter(({ kho }) => (kho || null) === wanted);
}

/** A clip that the library already holds is not stored twice. */
async function add(req: Request): Promise<{ status: number; video: UploadedClip }> {
  const { path, filename, originalname } = fileOf(req, 'Thiếu file video');
  // The new upload lies in the folder already and is left out by name, or it could be found as its
  // own duplicate. A search that fails counts as no match, and the upload is kept.
  const known = await timVideoTrung(path, { boQua: filename }).catch(() => null);
  const kho = privateStore(bodyOf(req)['kho']);
  if (known) {
    await rm(path, { force: true });
    // A clip held by a private store but now uploaded to the main library is shared and answered
    // as new. Every other match returns the known clip, marked with `trung`.
    if (known.kho && !kho) return { status: 201, video: videos.share(known) };
    return { status: 200, video: { ...known, trung: true } };
  }
  return { status: 201, video: videos.create({ filename, original_name: originalname, kho }) };
}

function rename(req: Request): LibraryVideo | undefined {
  const video = videoOf(req);
  const name = String(bodyOf(req)['displayName'] ?? '').trim();
  if (name.length > TEN_TOI_DA) throw new UserError(400, `Tên dài quá ${TEN_TOI_DA} ký tự.`);
  return videos.rename(video.id, name);
}

function reveal(req: Request): void {
  const path = uploadPath(videoOf(req).filename);
  // The folder opens on the machine that runs the server, where a caller elsewhere would not see
  // it.
  if (!laMayNay(req)) {
    throw new UserError(403, 'Chỉ mở được thư mục trên chính máy đang chạy Velmora.');
  }
  if (!existsSync(path)) throw new UserError(404, 'File không còn trong thư mục video.');
  moThuMuc(path);
}

/** The file goes first: when another program holds it, the clip stays whole. */
async function remove(req: Request): Promise<LibraryVideo> {
  const video = videoOf(req, 'Không tìm thấy video');
  // A file that is already missing does not stop the row from being removed.
  await rm(uploadPath(video.filename), { force: true });
  videos.delete(video.id);
  return video;
}

export function createVideosRouter(engine: TriggerEngine): Router {
  const router = Router();
  router.get('/', async (req, res) => {
    res.json(await withFormats(listed(req)));
  });
  router.post('/', receiveVideo, async (req, res) => {
    const { status, video } = await add(req);
    // Unlike the list, this waits for the format without a time limit, as there is just one file
    // to read.
    res.status(status).json({ ...video, picture: await pictureFormat(video.filename) });
  });
  router.patch('/:id', (req, res) => {
    res.json(rename(req));
    engine.io.emit('deck-changed'); // a tile without a label bears its clip's name
  });
  router.post('/:id/mo-thu-muc', (req, res) => {
    reveal(req);
    res.json({ ok: true });
  });
  router.delete('/:id', async (req, res) => {
    const { filename } = await remove(req);
    // The engine knows clips by file name, which is why `remove` hands back the row that it
    // deleted.
    engine.removeClip(filename);
    engine.io.emit('deck-changed');
    res.json({ ok: true });
  });
  return router;
}
