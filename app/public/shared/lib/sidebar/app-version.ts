/*
 * Shows the running version beside a button that asks the updater for a newer one. A click only
 * posts the request for a check; what is painted comes from a separate status read. That read
 * happens when the block is built, when the page becomes visible again and a moment after a click.
 */
import type { UpdateReply, UpdateStage } from '../../../../types/desktop.ts';
import { callApi } from '../api.ts';
import { el } from '../dom.ts';
import { iconNode } from '../icon-markup.ts';
import { thongBao } from '../layers/toast.ts';

/** Stages of the updater in which a new version is on offer. */
const CO_BAN_MOI: UpdateStage[] = ['co-ban-moi', 'dang-tai', 'xong'];
const BUSY_MS = 1500;

/** The version that runs, and the button that asks for a newer one. The answer has a window of its own. */
export function versionBlock(): HTMLElement {
  const version = el('span', { id: 'nav-ban-so' });
  const label = el('span', {}, 'Cập nhật');
  const button = el(
    'button',
    { id: 'nav-ban-nut', className: 'nav-ban-nut', type: 'button', title: 'Kiểm tra bản cập nhật' },
    iconNode('refresh', 'vzl-icon--xs'),
    label,
  );

  function veBan({ phienBanApp, giaiDoan, phienBan }: UpdateReply): void {
    if (phienBanApp) version.textContent = `v${phienBanApp}`;
    // An offer needs both a listed stage and a version. Stage 'xong' with phienBan '2.1' gives "Có
    // bản 2.1"; the same stage without a version keeps the plain label.
    const offered = CO_BAN_MOI.includes(giaiDoan) && phienBan ? phienBan : null;
    button.classList.toggle('co-ban', offered !== null);
    label.textContent = offered ? `Có bản ${offered}` : 'Cập nhật';
    button.title = offered ? 'Có bản mới — bấm để xem và cài' : 'Kiểm tra bản cập nhật';
  }

  async function hoiBan(): Promise<void> {
    const { ok, data } = await callApi<UpdateReply>('/api/cap-nhat');
    if (ok) veBan(data);
  }

  function setBusy(busy: boolean): void {
    button.disabled = busy;
    button.classList.toggle('dang', busy);
  }

  button.onclick = async () => {
    setBusy(true);
    const fallback = 'Không kiểm tra được bản cập nhật';
    const { ok, error } = await callApi('/api/cap-nhat/kiem-tra', { method: 'POST', fallback });
    if (!ok) thongBao(error, 'loi');
    // A refused check passes through here too, so the button comes back either way, 1.5 seconds
    // after the reply, and the status is read again.
    setTimeout(() => {
      setBusy(false);
      void hoiBan();
    }, BUSY_MS);
  };
  document.addEventListener('visibilitychange', () => {
    if (document.visibilityState === 'visible') void hoiBan();
  });
  void hoiBan();
  return el('div', { className: 'nav-ban' }, version, button);
}
