// What the page says of the relay: the badge, the switch's words, the status list and what plays.
import type { DonateState } from '../../../types/donations.ts';
import { byId } from '../../shared/lib/dom.ts';
import { button, setTextOf } from '../../shared/lib/setup-page/page.ts';
import { formatDong } from '../../shared/lib/vietnamese.ts';
import { TYPE_LABELS } from './labels.ts';
import type { RelayState } from './relay-state.ts';

/**
 * Gives the text and the badge class; the first case that holds wins. A relay that is both paused
 * and switched off is therefore shown as paused.
 */
function readiness({
  enabled,
  paused,
  loggedIn,
  rendererReady,
  isOffAir,
  setup,
  error,
}: DonateState): [string, string] {
  if (paused) return ['◷ Đang tạm dừng', 'badge-warn'];
  if (!enabled) return ['Donate đang tắt', 'badge-neutral'];
  // Everything has to hold at once: login, an open source, a payment setup that is ready, and no
  // error text. A state without a setup counts as not ready.
  const isReady = loggedIn && rendererReady && setup?.ready && !error;
  // Off air is reported only when nothing else is missing, so an unfinished connection is named
  // first.
  if (isReady && isOffAir) return ['◷ Chờ cảnh có donate lên hình', 'badge-warn'];
  return isReady ? ['● Sẵn sàng nhận donate', 'badge-ok'] : ['Cần hoàn tất kết nối', 'badge-warn'];
}

function overlayLine({ rendererReady, isOffAir }: DonateState): string {
  if (!rendererReady) return 'Chưa mở URL trong OBS';
  return isOffAir ? 'Đang mở, nhưng cảnh chưa lên hình' : 'Đang kết nối';
}

function paintSwitchBlock({ enabled, loggedIn, rendererReady }: DonateState): void {
  byId('switch-block').classList.toggle('tat', !enabled);
  setTextOf('switch-title', enabled ? 'Donate đang bật' : 'Donate đang tắt');
  setTextOf(
    'switch-line',
    enabled
      ? 'Nhận và phát donate lên live từ máy này'
      : 'Không nhận lượt mới — tiền vẫn ghi trên web, bật lại để phát',
  );
  // The warning shows only when donations are on, the user is logged in and no source is open.
  // With the login missing it stays hidden, whatever the source does.
  byId('obs-warning').hidden = !enabled || !loggedIn || rendererReady;
}

function paintPlaying({ active, paused }: DonateState): void {
  setTextOf('pause', paused ? 'Tiếp tục' : 'Tạm dừng');
  // There is nothing to skip without an active donation, and the skip request takes its id from
  // there.
  button('skip').disabled = !active;
  setTextOf(
    'playing-title',
    active ? `${active.donorName} · ${formatDong(active.amount)}` : 'Chưa có lượt donate',
  );
  setTextOf(
    'playing-line',
    active ? (TYPE_LABELS[active.type] ?? 'Donate') : 'Donate được xác nhận sẽ tự phát theo thứ tự.',
  );
}

export function startStatus(relay: RelayState): void {
  relay.onState(state => {
    const [text, badge] = readiness(state);
    setTextOf('readiness', text);
    // This replaces the whole class list, which removes the badge colour of the last state;
    // ml-auto has to be written again each time or it would be lost.
    byId('readiness').className = `badge ${badge} ml-auto`;
    byId('readiness').title = state.error;
    setTextOf('status-login', state.loggedIn ? 'Đã đăng nhập' : 'Cần đăng nhập');
    setTextOf('status-overlay', overlayLine(state));
    // Without a profile this line shows the error or a dash. With one it is left alone, because
    // PaymentSetup writes to the same element.
    if (!state.profile) setTextOf('status-payments', state.error || '—');
    paintSwitchBlock(state);
    paintPlaying(state);
  });
}
