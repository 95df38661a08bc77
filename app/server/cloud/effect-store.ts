/*
 * Offers the products of the effects store and brings them into the video library, each as a
 * single clip or as a zip pack of clips. A download first queues behind earlier requests for the
 * same product, then fetches a file by number or by a freshly requested link, and finally enters
 * the clips in the library. Both kinds end by adding clips meant for room entry to its pool. The
 * product list is not kept here: each look at it asks the service again.
 */
import { randomUUID } from 'node:crypto';
import { rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { extname, join } from 'node:path';
import { isFields } from '../../common/fields.ts';
import type { StoreDownload, StoreListing, StoreProduct } from '../../types/cloud.ts';
import type { LibraryVideo } from '../../types/rows.ts';
import type { EventChannel } from '../core/event-channel.ts';
import { ALLOWED_VIDEO_EXTENSIONS, storageName } from '../core/file-names.ts';
import { uploadPath } from '../core/upload.ts';
import { type Cloud, soCuaFx } from './client.ts';
import { cloudError, flagsOf } from './cloud-error.ts';
import type { Progress } from './downloads.ts';
import { cacTep } from './giai-nen.ts';
import {
  addClip,
  clipNamed,
  clipNameOf,
  danhDauDaCo,
  forProduct,
  isForRoomEntry,
  ROOM_ENTRY_LIBRARY,
  recordPack,
  type TakenClip,
  takeFromPack,
} from './store-library.ts';

/**
 * Includes the first try, so a pack is fetched again at most twice.
 */
const PACK_TRIES = 3;

/** Room entry, as far as the store fills its pool of clips. */
export interface ClipPool {
  readonly config: { kho?: readonly number[] };
  setConfig(patch: { kho: number[] }): unknown;
}

export interface EffectStoreOptions {
  cloud: Cloud;
  io: Pick<EventChannel, 'emit'>;
  vaoPhong?: ClipPool | undefined;
}

/**
 * Only the id is checked; the other fields are taken as the service sent them.
 */
const isProduct = (value: unknown): value is StoreProduct => isFields(value) && typeof value.id === 'string';

const isClip = (name: string): boolean => ALLOWED_VIDEO_EXTENSIONS.has(extname(name).toLowerCase());

/** The maker's effects store: what it offers, and its downloads into the video library. */
export class EffectStore {
  private readonly options: EffectStoreOptions;
  /** By product id: ends, without ever failing, when the last request for that product has ended. */
  private readonly turns = new Map<string, Promise<unknown>>();

  constructor(options: EffectStoreOptions) {
    this.options = options;
  }

  /** The products for room entry when `kho` names its library, else all the others. */
  async list(kho: unknown): Promise<StoreListing> {
    const listing = await this.listAll();
    // Any other value of `kho`, undefined too, selects the rest, so no product appears in both
    // lists.
    const products = listing.products.filter(
      product => isForRoomEntry(product) === (kho === ROOM_ENTRY_LIBRARY),
    );
    return { ...listing, products: danhDauDaCo(products) };
  }

  async find(id: string): Promise<StoreProduct | undefined> {
    return (await this.listAll()).products.find(product => product.id === id);
  }

  /** A second request for a product waits for the first, and then finds what that one stored. */
  download(product: StoreProduct): Promise<StoreDownload> {
    const { id } = product;
    // Without an earlier turn this goes on at once. A turn that failed does not fail the next one,
    // since turns swallow the outcome.
    const result = Promise.resolve(this.turns.get(id)).then(() =>
      product.goi ? this.reported(id, progress => this.taiGoi(product, progress)) : this.takeClip(product),
    );
    // Only the last turn removes itself. If A ends while B waits, the map already holds B's turn;
    // deleting it would let a third request run beside B.
    const turn: Promise<unknown> = Promise.allSettled([result]).then(
      () => this.turns.get(id) === turn && this.turns.delete(id),
    );
    // Set before anything is awaited, so a second call right after this one already finds the
    // turn.
    this.turns.set(id, turn);
    return result;
  }

  private async listAll(): Promise<StoreListing> {
    const reply = await this.options.cloud.listCuaHang();
    return { ...reply, products: Array.isArray(reply.products) ? reply.products.filter(isProduct) : [] };
  }

  /** Every page follows the download, and hears its end however it ends. */
  private async reported<Result>(id: string, work: (progress: Progress) => Promise<Result>): Promise<Result> {
    const { io } = this.options;
    try {
      return await work((bytes, total) => io.emit('cua-hang-tai', { id, bytes, total }));
    } finally {
      // Says only that the work is over, not whether it succeeded; a failure reaches the caller of
      // `download`.
      io.emit('cua-hang-tai', { id, done: true });
    }
  }

  private async takeClip(product: StoreProduct): Promise<StoreDownload> {
    // A clip that the library already has under this name is used without a download, and then no
    // progress events are sent.
    const known = clipNamed(clipNameOf(product));
    const { video, isNew } = known
      ? { video: forProduct(known, product), isNew: false }
      : await this.reported(product.id, progress => this.downloadClip(product, progress));
    this.themVaoKhoVaoPhong(product, [video.id]);
    return { video, daCoSan: !isNew };
  }

  private async downloadClip(product: StoreProduct, progress: Progress): Promise<TakenClip> {
    const name = clipNameOf(product);
    const filename = storageName(name);
    const target = uploadPath(filename);
    if (product.nguon === 'web') await this.downloadByLink(product.id, target, progress);
    else await this.options.cloud.downloadProduct(soCuaFx(product.id), target, progress);
    // Comes last, so a failed download leaves no library entry without its file.
    return addClip(product, filename, name);
  }

  /** Links are short-lived, so each try asks for its own. */
  private async downloadByLink(id: string, target: string, progress: Progress): Promise<void> {
    const { cloud } = this.options;
    const { url } = await cloud.xinQuyenTai(id);
    await cloud.downloadFromUrl(String(url), target, progress);
  }

  private async taiGoi(product: StoreProduct, progress: Progress): Promise<StoreDownload> {
    const zip = join(tmpdir(), `vzl-goi-${Date.now()}-${process.pid}-${randomUUID()}.zip`);
    try {
      await this.downloadPack(product.id, zip, progress);
      return await this.unpack(product, zip);
    } finally {
      // A zip that cannot be removed is only logged: thrown from here, that error would replace
      // the result or the real failure of the pack.
      await rm(zip, { force: true }).catch(error => console.error('[cua-hang]', error));
    }
  }

  private async downloadPack(id: string, zip: string, progress: Progress): Promise<void> {
    for (let attempt = 1; ; attempt++) {
      try {
        // The `await` matters: without it a rejection would leave the method past this `try`, and
        // nothing would be tried again.
        return await this.downloadByLink(id, zip, progress);
      } catch (error) {
        // Failures without `dungIm` end the loop at once. With it, tries 1 and 2 lead to another
        // round and the third throws.
        if (!flagsOf(error).dungIm || attempt === PACK_TRIES) throw error;
        console.warn(`[cua-hang] Tải gói ${id} đứt lần ${attempt}, thử lại…`);
      }
    }
  }

  /** The clips of a pack that fails half-way stay in the library; only a whole pack is recorded. */
  private async unpack(product: StoreProduct, zip: string): Promise<StoreDownload> {
    const videos: LibraryVideo[] = [];
    const dungLai: LibraryVideo[] = [];
    const ids = new Set<number>();
    for (const file of (await cacTep(zip)).filter(({ ten }) => isClip(ten))) {
      const { video, isNew } = await takeFromPack(product, file);
      // Two files of a pack may lead to the same library clip. It is listed once, and its first
      // appearance decides whether it counts as new.
      if (!ids.has(video.id)) (isNew ? videos : dungLai).push(video);
      ids.add(video.id);
    }
    if (ids.size === 0) throw cloudError('Gói tải về không có video nào.', { giaiNen: true });
    recordPack(product, [...ids]);
    this.themVaoKhoVaoPhong(product, [...ids]);
    // `daCoSan` is true when the pack brought nothing that the library did not have.
    return { videos, dungLai, goi: true, daCoSan: videos.length === 0 };
  }

  private themVaoKhoVaoPhong(product: StoreProduct, ids: number[]): void {
    const { vaoPhong } = this.options;
    // The pool is extended, never replaced, and holds no id twice: [3, 5] with the clips 5 and 8
    // becomes [3, 5, 8].
    if (isForRoomEntry(product))
      vaoPhong?.setConfig({ kho: [...new Set([...(vaoPhong.config.kho ?? []), ...ids])] });
  }
}
