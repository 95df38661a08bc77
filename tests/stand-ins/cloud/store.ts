// The effects store, and the file storage behind its signed links.
import { createHash, randomUUID } from 'node:crypto';
import { extname } from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';
import type { Response } from 'express';
import type { StoreProduct } from '../../../app/types/cloud.ts';
import { Refusal, type Service } from './service.ts';
import { makeZip } from './zip.ts';

/**
 * One product with its bytes. The digest is kept beside the file and sent as it stands, not worked
 * out again for a download.
 */
export interface Ware {
  product: StoreProduct;
  file: Buffer;
  /** What the storage claims of the file. */
  digest: string;
}

const SLICES = 50;

export class Store {
  readonly wares: Ware[] = [];
  /** Why the web site's products cannot be listed, when they cannot. */
  webError: string | null = null;
  /** How long a download takes. */
  transferMs = 0;
  private readonly service: Service;
  /** Each link works once. */
  private readonly links = new Map<string, Ware>();

  constructor(service: Service) {
    this.service = service;
    const { api, open, keys } = service;
    // hoTro lists what the client can handle, parted by commas. When it is missing, the text is
    // "undefined", which matches no ability, so only plain products are listed.
    api.get('/cua-hang', (req, res) => res.json(this.listing(String(req.query.hoTro).split(','))));
    api.get('/store', (_req, res) => {
      // These routes speak of bare numbers: "fx:12" is listed as 12, and the download route puts
      // the "fx:" back.
      const own = this.wares.map(({ product }) => product).filter(({ nguon }) => nguon === 'fx');
      res.json({
        products: own.map(({ id, title, originalName }) => ({
          id: Number(id.slice(3)),
          title,
          originalName,
        })),
      });
    });
    api.get('/store/:number/download', (req, res) => this.send(res, this.find(`fx:${req.params.number}`)));
    api.post('/cua-hang/quyen-tai', (req, res) => {
      const signature = randomUUID();
      // An unknown id throws here, before any link is stored.
      this.links.set(signature, this.find(req.body.id));
      res.json({ url: `${service.url}/files/${signature}` });
    });
    open.get('/files/:signature', (req, res) => {
      const ware = this.links.get(req.params.signature);
      // Deleted before the sending starts, so a download that breaks off needs a new link too; a
      // second try with the old one gets 403.
      this.links.delete(req.params.signature);
      return ware ? this.send(res, ware) : res.sendStatus(403);
    });
    keys.set('transfer', {
      help: '<seconds>: how long a download of the store takes',
      run: (seconds = '0') => {
        this.transferMs = Number(seconds) * 1000;
      },
    });
  }

  /** The id tells the source: "fx:1" or "web:rose". */
  addClip(
    id: string,
    originalName: string,
    content: string | Buffer,
    facts: Partial<StoreProduct> = {},
  ): Ware {
    const [nguon = '', slug = ''] = id.split(':');
    // `facts` comes last and so can replace any field, even the title taken from the file name.
    // Only web products carry a slug.
    const product = {
      id,
      nguon,
      title: originalName,
      originalName,
      ...(nguon === 'web' && { slug }),
      ...facts,
    };
    const file = Buffer.from(content);
    const ware = { product, file, digest: createHash('sha256').update(file).digest('hex') };
    this.wares.push(ware);
    return ware;
  }

  /**
   * A pack is a web product whose file is a zip of all its clips; goi marks it as one.
   */
  addPack(slug: string, files: Record<string, string | Buffer>, facts: Partial<StoreProduct> = {}): Ware {
    const zip = makeZip(Object.entries(files).map(([name, content]) => ({ name, content })));
    return this.addClip(`web:${slug}`, `${slug}.zip`, zip, { goi: true, title: slug, ...facts });
  }

  /** Puts a picture or a preview clip on the web; gives its address. */
  publish(name: string, content: string | Buffer): string {
    // The route exists from this call on, and the address holds the url of this moment, so the
    // service must already be listening.
    this.service.open.get(`/shop/${name}`, (_req, res) => res.type(extname(name)).send(content));
    return `${this.service.url}/shop/${name}`;
  }

  /**
   * A product is hidden unless the client can handle it: a pack needs "goi", a video-user product
   * needs that word, and a pack of that kind needs both. With `webError` set, the web products
   * vanish while the others stay, and the reason goes along in web.loi.
   */
  private listing(abilities: string[]) {
    const products = this.wares
      .map(({ product }) => product)
      .filter(({ goi }) => !goi || abilities.includes('goi'))
      .filter(({ loai }) => loai !== 'video-user' || abilities.includes(loai))
      .filter(({ nguon }) => nguon !== 'web' || !this.webError);
    return { products, web: { noi: !this.webError, loi: this.webError } };
  }

  private find(id: string): Ware {
    const ware = this.wares.find(({ product }) => product.id === id);
    if (!ware) throw new Refusal(404, 'Không có sản phẩm này.');
    return ware;
  }

  private async send(res: Response, { file, digest }: Ware): Promise<void> {
    // The full length is announced first, so a client can tell a transfer that broke off from a
    // finished one.
    res.type('bin').set({ 'content-length': String(file.length), 'x-content-digest': digest });
    if (!this.transferMs) return void res.end(file);
    // Rounding up keeps it to 50 slices at most: 1,000,000 bytes go in 50 of 20,000. A file of 120
    // bytes goes in 40 of 3, and so takes only 40/50 of the set time. An empty file skips the loop
    // and ends at once.
    const step = Math.ceil(file.length / SLICES);
    for (let at = 0; at < file.length; at += step) {
      await sleep(this.transferMs / SLICES);
      res.write(file.subarray(at, at + step));
    }
    res.end();
  }
}
