import { trongApp } from '../../../common/app-window.ts';
import { goiApi } from '../../shared/lib/api.ts';

/** The sidebar leaves here the page from which this tab became the control panel. */
function setupPage(): string {
  try {
    return sessionStorage.getItem('vzl-trang-thiet-lap') || '/admin/';
  } catch {
    return '/admin/';
  }
}

export function showWayBack(button: HTMLButtonElement): void {
  button.hidden = false;
  button.onclick = async () => {
    button.disabled = true;
    if (trongApp(navigator.userAgent)) {
      const { ok } = await goiApi('/api/cua-so/thiet-lap', { method: 'POST' });
      if (ok) return;
    }
    location.href = setupPage();
  };
}
