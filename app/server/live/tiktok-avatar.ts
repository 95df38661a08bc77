// The profile picture of a TikTok user. TikTok gives a plain HTTP client only a small check page, so the
// profile is opened in the reader's Chrome.

import type { BrowserContext, Page } from 'playwright-core';
import { asFields } from '../../common/fields.ts';
import { parseJson } from '../../common/parse-json.ts';
import { idTran, NO_TIKTOK_ID, TIKTOK_RE } from '../../common/tiktok-id.ts';
import { trongChrome } from '../chrome/in-chrome.ts';
import { UserError } from '../core/http.ts';
import { docJson } from '../store/index.ts';
import { readDataBlocks } from './live-page.ts';
import { profilePage } from './tiktok-addresses.ts';
import { downloadImage, type ImageFailure } from './tiktok-images.ts';

/**
 * What layAnhTiktok hands out: `type` is the bare media type, lower-case and without parameters.
 */
export interface AvatarImage {
  type: string;
  body: Buffer;
}

const PAGE_LIMIT_MS = 15_000;
const DOWNLOAD_LIMIT_MS = 15_000;
/**
 * 5,242,880 bytes; a body of exactly that size still passes, one byte more is refused.
 */
const LARGEST_IMAGE = 5 * 1024 * 1024;

const IMAGE_TYPES = ['image/jpeg', 'image/png', 'image/webp'];
/**
 * In order of preference: the first of these keys that holds an https address wins.
 */
const AVATAR_KEYS = ['avatarLarger', 'avatarMedium', 'avatarThumb'];
const DATA_BLOCKS = ['__UNIVERSAL_DATA_FOR_REHYDRATION__', 'SIGI_STATE'];
/** By file name: TikTok's check page never completes when whole kinds of resources are blocked. */
const HEAVY_FILES = /\.(mp4|webm|m3u8|jpe?g|png|webp|gif)(\?.*)?$/i;

const isSecureAddress = (value: unknown): value is string =>
  typeof value === 'string' && value.startsWith('https://');

/** Looks through a page's data block for this user's record with a picture. */
export function findAvatar(dataBlock: string, id: string): string | null {
  // A stack in place of recursion, so deeply nested data cannot exhaust the call stack. The last
  // member pushed is visited first, so of two matching siblings the later one is found.
  const nodes = [parseJson(dataBlock)];
  while (nodes.length > 0) {
    const node = nodes.pop();
    if (node === null || typeof node !== 'object') continue;
    const record = node as Record<string, unknown>;
    // Only the page's side is lower-cased here, so `id` must arrive in lower case or nothing
    // matches.
    if (String(record['uniqueId'] ?? '').toLowerCase() === id) {
      // A matching record without an https picture does not end the search: its members and the
      // remaining nodes are still looked through.
      const address = AVATAR_KEYS.map(key => record[key]).find(isSecureAddress);
      if (address) return address;
    }
    for (const member of Object.values(record)) nodes.push(member);
  }
  return null;
}

async function openProfile(tab: Page, id: string): Promise<string | null> {
  // Set before the navigation, or the first requests of the page would slip past it.
  await tab.route(HEAVY_FILES, route => route.abort());
  await tab.goto(profilePage(id), { waitUntil: 'domcontentloaded', timeout: PAGE_LIMIT_MS });
  // The first answer is a check that reloads itself.
  const hasData = `${JSON.stringify(DATA_BLOCKS)}.some(id => document.getElementById(id)?.textContent.includes('uniqueId'))`;
  // Running out of time is no failure here: whatever blocks exist are read anyway, and without a
  // picture the result is null. This wait has its own 15 seconds on top of those of the
  // navigation.
  await tab.waitForFunction(hasData, undefined, { timeout: PAGE_LIMIT_MS }).catch(() => {});
  const texts = await readDataBlocks(tab, DATA_BLOCKS);
  return texts.map(text => findAvatar(text, id)).find(address => address !== null) ?? null;
}

async function addressFromProfile(context: BrowserContext, id: string): Promise<string | null> {
  const tab = await context.newPage();
  // The tab is closed on failure too, and a failed close does not replace the result.
  return openProfile(tab, id).finally(() => tab.close().catch(() => {}));
}

/** The room's owner as the room-entry effects last saw them. */
function savedAvatar(id: string): string | null {
  // The saved owner may be somebody else, so the picture counts only when both ids are equal after
  // idTran.
  const { id: owner, avatar } = asFields(docJson('chu_phong'));
  return idTran(String(owner ?? '')) === id && typeof avatar === 'string' && avatar ? avatar : null;
}

const NOT_ANSWERED = 'TikTok chưa trả ảnh đại diện. Thử lại sau.';

/**
 * Typed as a full Record: a new ImageFailure does not compile until it has a text here.
 */
const FAILURES: Record<ImageFailure, string> = {
  'not-https': 'Địa chỉ ảnh TikTok không hợp lệ.',
  'foreign-host': 'Ảnh không nằm trên máy chủ ảnh của TikTok.',
  refused: NOT_ANSWERED,
  unreachable: NOT_ANSWERED,
  'wrong-type': 'Ảnh TikTok có định dạng app chưa đọc được. Hãy chọn ảnh từ máy.',
  'too-large': 'Ảnh TikTok quá lớn.',
};

/**
 * "image/JPEG; q=1" becomes "image/jpeg". split yields at least one part, hence the "!".
 */
const bareType = (type: string): string => type.split(';')[0]!.trim().toLowerCase();

export async function downloadAvatar(address: string, request = fetch): Promise<AvatarImage> {
  const accepts = (type: string) => IMAGE_TYPES.includes(bareType(type));
  const image = await downloadImage(
    address,
    { timeMs: DOWNLOAD_LIMIT_MS, bytes: LARGEST_IMAGE, accepts },
    request,
  );
  // downloadImage reports a failure as a string and a success as an object.
  if (typeof image === 'string') throw new UserError(502, FAILURES[image]);
  return { type: bareType(image.type), body: image.body };
}

export async function layAnhTiktok(tiktokId: unknown, request = fetch): Promise<AvatarImage> {
  const id = idTran(String(tiktokId ?? ''));
  if (!TIKTOK_RE.test(id)) {
    throw new UserError(400, NO_TIKTOK_ID);
  }
  // The profile page comes first; the saved picture serves only when Chrome gave no address.
  const address = (await trongChrome(context => addressFromProfile(context, id))) ?? savedAvatar(id);
  if (!address) {
    throw new UserError(
      409,
      `Chưa lấy được ảnh của @${id}. Bấm Kết nối TikTok trong app (để mở Chrome) rồi thử lại, hoặc chọn ảnh từ máy.`,
    );
  }
  return downloadAvatar(address, request);
}
