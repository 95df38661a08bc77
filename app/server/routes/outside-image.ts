import { Router } from 'express';
import { BoundedMap } from '../core/bounded-map.ts';
import {
  addressFault,
  downloadImage,
  type ImageFailure,
  type ImageLimits,
  type TikTokImage,
} from '../live/tiktok-images.ts';

const KEPT_SECONDS = 1800;
const KEPT_IMAGES = 300;

const LIMITS: ImageLimits = {
  timeMs: 8000,
  bytes: 2_000_000,
  accepts: type => type === '' || /^image\//i.test(type),
};

/** The address asked for is checked before; a bad one here came with a redirect. */
const STATUS: Record<ImageFailure, number> = {
  'not-https': 502,
  'foreign-host': 502,
  refused: 502,
  unreachable: 504,
  'wrong-type': 415,
  'too-large': 413,
};

/** Serves TikTok's pictures from the app's own origin, so that a canvas that they are drawn on stays readable. */
export function createAnhNgoaiRouter({ request = fetch, now = Date.now } = {}): Router {
  const kept = new BoundedMap<string, TikTokImage & { at: number }>(KEPT_IMAGES);

  async function imageAt(address: string): Promise<TikTokImage | ImageFailure> {
    const known = kept.get(address);
    if (known && now() - known.at < KEPT_SECONDS * 1000) return known;
    const image = await downloadImage(address, LIMITS, request);
    if (typeof image !== 'string') kept.set(address, { ...image, at: now() });
    return image;
  }

  return Router().get('/', async (req, res) => {
    const { u } = req.query;
    const url = typeof u === 'string' ? URL.parse(u) : null;
    if (!url) return void res.status(400).end();
    if (addressFault(url)) return void res.status(403).end();
    const image = await imageAt(url.href);
    if (typeof image === 'string') return void res.status(STATUS[image]).end();
    res.setHeader('Content-Type', image.type || 'image/jpeg');
    res.setHeader('Cache-Control', `max-age=${KEPT_SECONDS}`);
    // An SVG may hold a script, and this origin is the one that the admin is logged in to.
    res.setHeader('Content-Security-Policy', 'sandbox');
    res.end(image.body);
  });
}
