// The sample jar lights up the part that belongs to the field under the pointer, or else to the one in use.
import { byId, setText } from '../../../shared/lib/dom.ts';

const GUIDES: Record<string, string> = {
  'hu-ai-ten': '1 · Chữ được vẽ liền trên bảng tên hoặc thân hũ. Nhập đúng tên và dấu tiếng Việt.',
  'hu-ai-anh': '2 · Ảnh dùng tạo nhân vật chibi nhỏ cạnh hũ. Không bắt buộc, không cần đổi tên tệp.',
  'hu-ai-phong-cach':
    '3 · Viết hình dáng, màu và chất liệu cùng nhau: bát hương thấp, tách trà có quai, vạc ba chân…',
};
const NO_GUIDE = 'Rê chuột vào phần 1, 2 hoặc 3 để xem vùng tương ứng trên hũ mẫu.';
const MARKED = '[data-guide], [data-demo-guide]';

/**
 * Finds the nearest marked element, starting with the element itself. Both attributes hold the id
 * of a form field, and data-guide wins if both are set.
 */
function fieldOf(element: Element | null): string | undefined {
  const marks = element?.closest<HTMLElement>(MARKED)?.dataset;
  return marks?.['guide'] ?? marks?.['demoGuide'];
}

export function startGuide(card: HTMLElement): void {
  const callouts = [...card.querySelectorAll<HTMLElement>('[data-guide]')];
  let pointed: Element | null = null;
  // The default is worked out at each call, and also when undefined is passed, as happens when the
  // focus is on nothing marked. The pointer then comes first, the focus second, and an empty name
  // shows the general hint.
  const show = (field = fieldOf(pointed) ?? fieldOf(document.activeElement) ?? '') => {
    byId('hu-ai-demo-stage').dataset['highlight'] = field;
    setText(byId('hu-ai-guide'), GUIDES[field] ?? NO_GUIDE);
    for (const callout of callouts) callout.classList.toggle('is-active', fieldOf(callout) === field);
  };
  const point = (element: Element | null) => {
    pointed = element;
    show();
  };
  for (const part of card.querySelectorAll<HTMLElement>(MARKED)) {
    part.onpointerenter = () => point(part);
    part.onpointerleave = () => point(null);
  }
  // Each callout was selected by data-guide, so its field is defined, but an element with that id
  // must exist.
  for (const callout of callouts) callout.onclick = () => byId(fieldOf(callout)!).focus();
  card.addEventListener('focusin', () => show(fieldOf(document.activeElement)));
  // While focusout runs, the next element does not have the focus yet. The timeout lets it arrive
  // before it is read.
  card.addEventListener('focusout', () => setTimeout(() => show(fieldOf(document.activeElement))));
  show();
}
