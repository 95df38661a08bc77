/*
 * Holds the donor page's picture as a data URL and fills it from a chosen file or from a TikTok
 * account. Both ways end in read, which checks and squares the picture; change then stores it and
 * fires the form's input event, by which the designer redraws and sends its draft. The isBusy flag
 * lets one picture through at a time and also makes the designer refuse to save meanwhile. A saved
 * picture does not take this path: the designer sets url itself and calls render.
 */
import { asFields } from '../../../common/fields.ts';
import { messageOf } from '../../../common/message-of.ts';
import { whileBusy } from '../../shared/lib/busy-button.ts';
import { byId } from '../../shared/lib/dom.ts';
import { openFileField } from '../../shared/lib/pick-file.ts';
import { showPicture } from '../../shared/lib/picture.ts';
import { button, field, onPress, setTextOf } from '../../shared/lib/setup-page/page.ts';
import { squarePicture } from '../../shared/lib/square-picture.ts';
import { timeLimit } from '../../shared/lib/time-limit.ts';
import { markChanged } from './changed.ts';
import { checkPicture } from './rules.ts';

const LONGEST_DATA_URL = 180_000;
const FETCH_LIMIT_MS = 60_000;

const tell = (text: string) => setTextOf('avatar-status', text);

async function fetchTiktokPicture(id: string): Promise<Blob> {
  const address = `/api/donate/tiktok-avatar?id=${encodeURIComponent(id)}`;
  const answer = await fetch(address, {
    cache: 'no-store',
    signal: timeLimit(FETCH_LIMIT_MS),
  }).catch(() => null);
  // A failed request leaves answer null, and a body that is not JSON gives null too; both end in
  // the general sentence below.
  if (answer?.ok) return answer.blob();
  const { error } = asFields(await answer?.json().catch(() => null));
  throw new Error(String(error || 'Chưa lấy được ảnh TikTok.'));
}

/** The donor page's picture, from a file or from TikTok. */
export class Avatar {
  /** A data URL, or empty. */
  url = '';
  isBusy = false;
  private wasTried = false;
  private readonly tiktokId: () => string;

  constructor(tiktokId: () => string) {
    this.tiktokId = tiktokId;
    const showFailure = (error: unknown) => tell(messageOf(error));
    openFileField(button('pick-avatar'), field('avatar-file'), file => this.read(file).catch(showFailure));
    onPress('tiktok-avatar', () => this.fromTiktok(false).catch(showFailure));
    onPress('remove-avatar', () => this.change(''));
    this.render();
  }

  render(): void {
    // Spreading splits by code points, so a character made of two code units is not cut in half.
    // "minh anh" gives "MI", and an empty name gives the heart.
    const letters = [...field('display-name').value.trim()].slice(0, 2).join('').toUpperCase();
    showPicture(byId('avatar-thumb'), this.url, { fallback: letters || '♥' });
  }

  /** Once per visit, a page without a picture gets that of its TikTok account. */
  fetchIfMissing(): void {
    if (this.url || this.wasTried || !this.tiktokId()) return;
    // Set before the request, so a failed try is not repeated when later configurations arrive.
    this.wasTried = true;
    this.fromTiktok(true).catch(() => {}); // nobody asked for it
  }

  private async fromTiktok(isQuiet: boolean): Promise<void> {
    // Taken once, so the messages name the account that was asked for even if the field changes
    // during the fetch.
    const id = this.tiktokId();
    if (!id) throw new Error('Điền ID TikTok trước, rồi bấm lại.');
    if (!isQuiet) tell(`Đang lấy ảnh của @${id}…`);
    const picture = await whileBusy(button('tiktok-avatar'), () => fetchTiktokPicture(id));
    if (isQuiet && this.url) return; // a picture was chosen meanwhile
    // This must follow read, because change clears the status line.
    if (await this.read(picture)) tell(`Đã lấy ảnh đại diện của @${id}. Bấm Lưu thiết lập để dùng.`);
  }

  /** False when another picture is being read. */
  private async read(source: Blob): Promise<boolean> {
    if (this.isBusy) return false;
    // The check comes before the flag is raised, so a picture refused here does not leave isBusy
    // set.
    checkPicture(source);
    this.isBusy = true;
    try {
      this.change(await squarePicture(source, LONGEST_DATA_URL, 'Ảnh đại diện quá lớn, hãy chọn ảnh khác.'));
      return true;
    } finally {
      this.isBusy = false;
    }
  }

  private change(url: string): void {
    this.url = url;
    tell('');
    markChanged();
  }
}
