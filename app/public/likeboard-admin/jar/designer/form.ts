/*
 * Turns the fields of the design form into one order for the design service. Between submits, the
 * form's events keep two things up to date: the photo being loaded and the id of the order. Any
 * edit drops the id, so a repeat of an unchanged form goes out under the same id and an edited one
 * under a new id. The text fields are read only when request() is called, and the owner calls
 * forgetId() once an order has been accepted.
 */
import type { JarDesignRequest, JarStyleHint } from '../../../../types/jar.ts';
import { byId, el } from '../../../shared/lib/dom.ts';
import { setImage } from '../../../shared/lib/picture.ts';
import { newRequestId, say } from './service.ts';

const PHOTO_TYPES = ['image/png', 'image/jpeg', 'image/webp'];
const LARGEST_PHOTO_BYTES = 6 * 1024 * 1024;
const MOST_HINTS = 4;

/**
 * Never rejects: loadend fires after success and failure alike, and a failed read leaves the
 * result null, which becomes undefined.
 */
const dataUrlOf = (file: File): Promise<string | undefined> =>
  new Promise(resolve => {
    const reader = new FileReader();
    reader.onloadend = () => resolve(reader.result ? String(reader.result) : undefined);
    reader.readAsDataURL(file);
  });

/** The wish for a new jar: its name, a photo, and its style. */
export class DesignForm {
  private readonly file = byId<HTMLInputElement>('hu-ai-anh');
  private readonly style = byId<HTMLTextAreaElement>('hu-ai-phong-cach');
  private photo: Promise<string | undefined> | undefined;
  private requestId: string | undefined;
  /**
   * Starts as a string that no list serialises to, so the first call draws even an empty list.
   */
  private drawnHints = '';

  constructor(submit: () => void) {
    const form = byId('hu-ai-form');
    form.onsubmit = event => {
      event.preventDefault();
      submit();
    };
    // Input events bubble up from the fields, but a value set by script fires none. That is why
    // suggest and clearPhoto drop the id themselves.
    form.oninput = () => this.forgetId();
    // One handler serves the hint buttons however often they are replaced. A click on an element
    // without data-shape passes undefined, which suggest ignores.
    form.onclick = ({ target }) => this.suggest((target as HTMLElement).dataset['shape']);
    this.file.onchange = () => this.takePhoto();
    byId('hu-ai-bo-anh').onclick = () => this.clearPhoto();
  }

  async request(): Promise<JarDesignRequest> {
    // The id and the texts are taken before the wait for the photo, so an edit made during the
    // wait does not change this order.
    this.requestId ??= newRequestId();
    const ten = byId<HTMLInputElement>('hu-ai-ten').value.trim();
    const wish = { id: this.requestId, ten, phongCach: this.style.value.trim() };
    const anh = await this.photo;
    // A photo that could not be read counts as none, and the order goes out without it.
    return anh ? { ...wish, nhanVat: true, anh } : { ...wish, nhanVat: false };
  }

  /** What is sent next is a new order. */
  forgetId(): void {
    this.requestId = undefined;
  }

  drawHints(hints: readonly JarStyleHint[]): void {
    const wish = JSON.stringify(hints);
    if (wish === this.drawnHints) return;
    this.drawnHints = wish;
    const buttons = hints
      .slice(0, MOST_HINTS)
      .map(({ ma, ten, moTa }) =>
        el('button', { type: 'button', className: 'btn btn-sm', data: { ma, shape: moTa } }, ten),
      );
    byId('hu-ai-phong-cach-goi-y').replaceChildren(...buttons);
  }

  private suggest(text: string | undefined): void {
    if (text === undefined) return;
    this.style.value = text;
    this.style.focus();
    this.forgetId();
  }

  private async takePhoto(): Promise<void> {
    const file = this.file.files?.[0];
    if (!file) return this.clearPhoto();
    // The limit itself is allowed: a file of exactly 6,291,456 bytes passes.
    if (!PHOTO_TYPES.includes(file.type) || file.size > LARGEST_PHOTO_BYTES)
      return this.clearPhoto('Chọn PNG, JPG hoặc WebP tối đa 6 MB.');
    this.photo = dataUrlOf(file);
    const url = await this.photo;
    // Another file may have been picked, or the photo removed, while this one loaded. The late
    // result must not overwrite the newer choice.
    if (file !== this.file.files?.[0]) return;
    if (url) this.drawPhoto(url);
    else this.clearPhoto('Không đọc được ảnh.');
  }

  private clearPhoto(reason?: string): void {
    // Without this, picking the same file again would fire no change event.
    this.file.value = '';
    this.photo = undefined;
    this.forgetId();
    this.drawPhoto(null);
    if (reason) say(reason);
  }

  private drawPhoto(url: string | null): void {
    setImage(byId<HTMLImageElement>('hu-ai-tham-chieu'), url);
    byId('hu-ai-bo-anh').hidden = !url;
    byId('hu-ai-anh-nhan').textContent = url ? 'Đã chọn ảnh · Bấm để đổi' : '＋ Chọn ảnh nhân vật';
  }
}
