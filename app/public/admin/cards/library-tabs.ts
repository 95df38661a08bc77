// The library's card shows either the effects store or the clips on this machine.

export function doKho(kho: string): void {
  for (const tab of document.querySelectorAll<HTMLElement>('#tab-kho [data-kho]')) {
    const isChosen = tab.dataset['kho'] === kho;
    tab.classList.toggle('dang-chon', isChosen);
    tab.setAttribute('aria-selected', String(isChosen));
  }
  for (const block of document.querySelectorAll<HTMLElement>('[data-cong-cu], [data-kho-noi-dung]'))
    block.hidden = (block.dataset['congCu'] ?? block.dataset['khoNoiDung']) !== kho;
}

export function demTab(id: string, so: number): void {
  const badge = document.getElementById(id);
  if (!badge) return;
  badge.textContent = String(so);
  badge.hidden = so === 0;
}
