// The video library as the effects store sees it: what is there already, and how a download becomes a row.
import { rm, writeFile } from 'node:fs/promises';
import { asFields } from '../../common/fields.ts';
import type { StoreProduct } from '../../types/cloud.ts';
import type { LibraryVideo } from '../../types/rows.ts';
import { normalizeFilename, storageName } from '../core/file-names.ts';
import { uploadPath } from '../core/upload.ts';
import { timVideoTrung } from '../store/duplicate-videos.ts';
import { docJson, settings, videos } from '../store/index.ts';
import { writeWhole } from './downloads.ts';
import type { PackedFile } from './giai-nen.ts';

export const ROOM_ENTRY_LIBRARY = 'vao-phong';

/** The ids of the library's clips that each pack brought. */
const PACKS_KEY = 'cua_hang_goi';

const keyOf = ({ slug, id }: StoreProduct): string => slug || id;

export const isForRoomEntry = ({ loai }: StoreProduct): boolean => loai === 'video-user';

export const clipNameOf = ({ originalName, id }: StoreProduct): string =>
  normalizeFilename(String(originalName || id));

/** The newest one, of whichever library. */
export const clipNamed = (name: string, rows = videos.list()): LibraryVideo | undefined =>
  rows.find(({ original_name }) => original_name === name);

/** Where rules look for it, unless the product is for room entry alone. */
export const forProduct = (video: LibraryVideo, product: StoreProduct): LibraryVideo =>
  isForRoomEntry(product) ? video : videos.share(video);

export function danhDauDaCo(products: StoreProduct[]): StoreProduct[] {
  const rows = videos.list();
  const ids = new Set(rows.map(({ id }) => id));
  const packs = asFields(docJson(PACKS_KEY));
  const isWhole = (clips: unknown) =>
    Array.isArray(clips) && clips.length > 0 && clips.every(id => ids.has(id));
  const hasClip = (product: StoreProduct) => {
    const reachable = rows.filter(({ kho }) => !kho || isForRoomEntry(product));
    return clipNamed(clipNameOf(product), reachable) !== undefined;
  };
  return products.map(product => ({
    ...product,
    daCo: product.goi ? isWhole(packs[keyOf(product)]) : hasClip(product),
  }));
}

export function recordPack(product: StoreProduct, ids: number[]): void {
  settings.set(PACKS_KEY, JSON.stringify({ ...asFields(docJson(PACKS_KEY)), [keyOf(product)]: ids }));
}

export interface TakenClip {
  video: LibraryVideo;
  isNew: boolean;
}

/** Another download may have brought the clip meanwhile: the file then goes, and that one serves. */
export async function addClip(
  product: StoreProduct,
  filename: string,
  name: string,
  twin = clipNamed(name),
): Promise<TakenClip> {
  if (twin) {
    await rm(uploadPath(filename), { force: true });
    return { video: forProduct(twin, product), isNew: false };
  }
  const kho = isForRoomEntry(product) ? ROOM_ENTRY_LIBRARY : null;
  const video = videos.create({
    filename,
    original_name: name,
    store_slug: keyOf(product),
    store_gia: 0,
    kho,
  });
  return { video, isNew: true };
}

/** A clip that the library holds under the same name, or with the same bytes, is not stored again. */
export async function takeFromPack(product: StoreProduct, file: PackedFile): Promise<TakenClip> {
  const name = normalizeFilename(file.ten);
  const namesake = clipNamed(name);
  if (namesake) return { video: forProduct(namesake, product), isNew: false };
  const filename = storageName(name);
  const path = uploadPath(filename);
  await writeWhole(path, async partial => writeFile(partial, await file.docRa()));
  const twin = await timVideoTrung(path, { boQua: filename }).catch(() => null);
  return addClip(product, filename, name, twin ?? undefined);
}
