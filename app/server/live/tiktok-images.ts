// Downloads from TikTok's image servers. Whatever names the address, a page or a redirect, no other host is asked.
import { isWithinDomain } from './tiktok-addresses.ts';

/** One by one: a pattern for the regional names would admit domains that anybody can register. */
const IMAGE_DOMAINS = [
  'tiktokcdn.com',
  'tiktokcdn-us.com',
  'tiktokcdn-eu.com',
  'tiktokcdn-in.com',
  'ibyteimg.com',
  'muscdn.com',
];

const MOST_REDIRECTS = 5;

export interface TikTokImage {
  /** The Content-Type as the server wrote it, empty when it wrote none. */
  type: string;
  body: Buffer;
}

export interface ImageLimits {
  /** For the whole download, redirects and body included. */
  timeMs: number;
  bytes: number;
  accepts(type: string): boolean;
}

export type ImageFailure =
  'not-https' | 'foreign-host' | 'refused' | 'unreachable' | 'wrong-type' | 'too-large';

/** Why an address is not to be asked, or null. */
export function addressFault(url: URL | null): ImageFailure | null {
  if (url?.protocol !== 'https:') return 'not-https';
  return IMAGE_DOMAINS.some(domain => isWithinDomain(url.hostname, domain)) ? null : 'foreign-host';
}

async function follow(
  address: string,
  signal: AbortSignal,
  request: typeof fetch,
): Promise<Response | ImageFailure> {
  let url = URL.parse(address);
  for (let hop = 0; hop <= MOST_REDIRECTS; hop++) {
    const fault = addressFault(url);
    if (fault || !url) return fault ?? 'not-https';
    const answer = await request(url, { redirect: 'manual', signal });
    if (answer.ok) return answer;
    await answer.body?.cancel();
    const next = answer.status >= 300 && answer.status < 400 && answer.headers.get('location');
    if (!next) break;
    url = URL.parse(next, url.href);
  }
  return 'refused';
}

async function read(answer: Response, limits: ImageLimits): Promise<TikTokImage | ImageFailure> {
  const type = answer.headers.get('content-type') ?? '';
  if (!limits.accepts(type)) {
    await answer.body?.cancel();
    return 'wrong-type';
  }
  const parts: Uint8Array[] = [];
  let size = 0;
  for await (const part of answer.body ?? []) {
    size += part.length;
    if (size > limits.bytes) return 'too-large';
    parts.push(part);
  }
  return { type, body: Buffer.concat(parts) };
}

export async function downloadImage(
  address: string,
  limits: ImageLimits,
  request = fetch,
): Promise<TikTokImage | ImageFailure> {
  try {
    const answer = await follow(address, AbortSignal.timeout(limits.timeMs), request);
    return typeof answer === 'string' ? answer : await read(answer, limits);
  } catch {
    // The network failed or the time ran out; the caller's reply says so.
    return 'unreachable';
  }
}
