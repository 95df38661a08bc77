// Files of the store on their way to the disk. None lies under its own name before it is whole and checked.
import { createHash } from 'node:crypto';
import { mkdir, open, rename, rm } from 'node:fs/promises';
import { dirname } from 'node:path';
import type { Clock } from '../../common/clock.ts';
import { messageOf } from '../../common/message-of.ts';
import { cloudError } from './cloud-error.ts';
import { failureOf, isWebPage, refusesToken, type ServiceLink } from './service-link.ts';

const DOWNLOAD_TIMEOUT_MS = 15 * 60_000;
/**
 * The longest silence in a download by link. It must stay well above PROGRESS_GAP_MS: progress
 * reports are what restart it, and they are spaced by that gap even when data flows steadily.
 */
const DUNG_IM_MS = 30_000;
/**
 * Bounds a download by link as a whole, even one that keeps moving.
 */
const GOI_TIMEOUT_MS = 60 * 60_000;
const PROGRESS_GAP_MS = 500;

/** Packed in transit, a body would not have the length that its reply declares. */
const AS_STORED = { 'accept-encoding': 'identity' };

const INTERRUPTED = 'Tải bị gián đoạn giữa chừng. Hãy thử lại.';
const NOT_THE_FILE = 'File tải về không khớp với bản trên máy chủ. Hãy thử lại.';

export type Progress = (bytes: number, total: number | null) => void;

export interface StoredFile {
  bytes: number;
  /** SHA-256 in lower-case hexadecimal. */
  digest: string;
}

/** `write` fills a partial file, which takes the target's name only when `write` has succeeded. */
export async function writeWhole<Result>(target: string, write: (partial: string) => Promise<Result>) {
  // Beside the target, so that the rename stays within one file system. Two writes to the same
  // target would share this name and must not overlap.
  const partial = `${target}.dangtai`;
  try {
    await mkdir(dirname(target), { recursive: true });
    const result = await write(partial);
    await rename(partial, target);
    return result;
  } finally {
    // After a successful rename there is nothing left under this name, and `force` lets that pass;
    // after a failure this clears away what was written so far.
    await rm(partial, { force: true });
  }
}

/**
 * A missing, unreadable or zero length all become null, which `progress` receives as an unknown
 * total.
 */
const declaredSize = ({ headers }: Response): number | null => Number(headers.get('content-length')) || null;

function isWhatWasPromised(response: Response, { bytes, digest }: StoredFile): boolean {
  if (bytes === 0 || isWebPage(response)) return false;
  // Length and digest count only where the reply declares them; otherwise the received value is
  // compared with itself. With 900 bytes received, a declared 1000 fails, while no content-length
  // passes this part.
  const promised = response.headers.get('x-content-digest') || digest;
  return bytes === (declaredSize(response) ?? bytes) && digest === promised;
}

export class Downloads {
  private readonly link: ServiceLink;
  private readonly clock: Clock;

  constructor(link: ServiceLink, clock: Clock) {
    this.link = link;
    this.clock = clock;
  }

  async downloadProduct(productNumber: number, target: string, progress: Progress): Promise<StoredFile> {
    const { link } = this;
    // Kept in a variable because a refusal has to name the token that was sent; another sign-in
    // may have been made by the time the reply comes.
    const token = link.requireToken();
    const headers = { ...AS_STORED, authorization: `Bearer ${token}` };
    const url = link.urlOf(`/api/store/${productNumber}/download`);
    // The signal covers the body as well as the reply. A limit that strikes while the body is read
    // surfaces as INTERRUPTED, not as the message below.
    return link.within(DOWNLOAD_TIMEOUT_MS, async signal => {
      const response = await fetch(url, { headers, signal }).catch(() => {
        throw signal.aborted ? cloudError('Tải quá lâu, đã dừng lại.') : link.unreachable();
      });
      if (response.ok) return this.luuFile(response, target, progress);
      const failure = await failureOf(response);
      throw refusesToken(failure) ? link.refused(token, failure.status) : cloudError(failure.message);
    });
  }

  /** The storage behind a signed link is not the service, and never sees the token. */
  downloadFromUrl(url: string, target: string, progress: Progress): Promise<StoredFile> {
    const stall = new AbortController();
    const watch = () => this.clock.after(DUNG_IM_MS, () => stall.abort());
    // Started before the request, so a storage that never replies is given up too. Each report
    // replaces the timer: after one at 10 s, the stall would strike at 40 s.
    let stopWatching = watch();
    const report: Progress = (bytes, total) => {
      stopWatching();
      stopWatching = watch();
      progress(bytes, total);
    };
    return this.link
      .within(GOI_TIMEOUT_MS, async limit => {
        const response = await this.openLink(url, target, AbortSignal.any([limit, stall.signal]));
        // Whatever fails once the body is on its way, a mismatched file included, is marked
        // `dungIm`, which is what makes a pack download try again.
        return this.luuFile(response, target, report).catch(error => {
          throw cloudError(messageOf(error), { dungIm: true });
        });
      })
      .finally(() => stopWatching());
  }

  private async openLink(url: string, target: string, signal: AbortSignal): Promise<Response> {
    const response = await fetch(url, { headers: AS_STORED, signal }).catch(() => {
      const message = signal.aborted
        ? 'Kết nối tới kho bị đứng, đang thử lại…'
        : 'Không tải được file từ kho của cửa hàng.';
      throw cloudError(message, { dungIm: true });
    });
    if (response.ok) return response;
    console.error('[cloud] Kho cửa hàng trả lỗi', response.status, target);
    // Neither failure by status carries `dungIm`, so a pack download passes it on at once instead
    // of trying again.
    if (response.status === 403) throw cloudError('Đường tải đã hết hạn. Bấm tải lại một lần nữa.');
    throw cloudError(`Kho của cửa hàng trả lỗi ${response.status}.`);
  }

  private luuFile(response: Response, target: string, progress: Progress): Promise<StoredFile> {
    return writeWhole(target, async partial => {
      const stored = await this.receive(response, partial, progress).catch(error => {
        console.error('[cloud] Tải hiệu ứng thất bại:', messageOf(error));
        throw cloudError(INTERRUPTED);
      });
      // Inside the callback of `writeWhole`, hence before the rename: a file that fails here never
      // replaces one that already has the target's name.
      if (!isWhatWasPromised(response, stored)) throw cloudError(NOT_THE_FILE);
      return stored;
    });
  }

  /** The file is closed when this ends, however it ends: Windows neither renames nor deletes an open one. */
  private async receive(response: Response, path: string, progress: Progress): Promise<StoredFile> {
    const hash = createHash('sha256');
    let bytes = 0;
    // Makes the first chunk count as overdue, so progress shows at once.
    let reportedAt = Number.NEGATIVE_INFINITY;
    const file = await open(path, 'w');
    try {
      // A reply without a body runs no round and gives 0 bytes, which `isWhatWasPromised` refuses.
      for await (const chunk of response.body ?? []) {
        hash.update(chunk);
        bytes += chunk.length;
        await file.appendFile(chunk);
        // Chunks at 0, 200 and 600 ms are reported at 0 and 600. The last chunk gets no report of
        // its own, so the final count may stay below the total.
        if (this.clock.steady() - reportedAt <= PROGRESS_GAP_MS) continue;
        reportedAt = this.clock.steady();
        progress(bytes, declaredSize(response));
      }
    } finally {
      await file.close();
    }
    return { bytes, digest: hash.digest('hex') };
  }
}
