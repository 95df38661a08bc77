// The read-only addresses of the page and their buttons.
import { copyText } from '../../shared/lib/copy-text.ts';
import { button, field, notice } from '../../shared/lib/setup-page/page.ts';

/**
 * A failed copy leaves the text selected, so the notice offers the keyboard instead of an error.
 */
async function copy(source: HTMLInputElement): Promise<void> {
  if (!source.value) notice('Chưa có thông tin để sao chép.', true);
  else if (await copyText(source.value, source)) notice('Đã sao chép.');
  else notice('Thông tin đã được chọn. Nhấn Ctrl+C để sao chép.');
}

export function startCopyButtons(): void {
  field('obs-url').value = `${location.origin}/morvantine/donate.live`;
  for (const copier of document.querySelectorAll<HTMLElement>('[data-copy]'))
    copier.onclick = () => copy(field(copier.dataset['copy']!));
}

export function showDonorLink(link: string): void {
  field('donate-url').value = link;
  // An empty link, or one without https, gets no open button.
  button('open-donate-url').hidden = !link.startsWith('https://');
  // Assigning onclick replaces the former handler, so repeated calls leave one handler with the
  // newest link.
  button('open-donate-url').onclick = () => window.open(link, '_blank', 'noopener');
}
