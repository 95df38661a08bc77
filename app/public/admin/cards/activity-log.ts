// The card that shows every event of the room as it comes.
import type { LiveEvent } from '../../../types/live.ts';
import type { Channel } from '../../shared/lib/channel.ts';
import { byId, el } from '../../shared/lib/dom.ts';
import { eventIcon } from '../../shared/lib/event-icon.ts';
import { vzlIcon } from '../../shared/lib/icon-markup.ts';
import { formatTime } from '../../shared/lib/vietnamese.ts';
import { EVENT_LABELS } from '../lib/rule-texts.ts';

const MAX_CHIPS = 100;

const markup = () => `
  <header class="card-head">
    <h2 class="flex items-center gap-2">${vzlIcon('activity-log')} Nhật ký sự kiện (realtime)</h2>
  </header>
  <p class="hint mb-3">Mọi quà, follow, share và lượt thả tim của buổi LIVE, mới nhất ở trên.</p>
  <div id="nhat-ky" class="stage grid grid-cols-1 h-[176px] content-start justify-items-start gap-1 overflow-y-auto p-3" role="log" tabindex="0"></div>`;

/**
 * The markup must stand before the first event, because logActivity finds its list by id.
 */
export function startActivityLog(section: HTMLElement, channel: Channel): void {
  section.innerHTML = markup();
  channel.on('live-event', event => logActivity(textOf(event), eventIcon(event.type)));
}

/**
 * A gift without a value or a repeat count ends in "Quà x1". A like shows its value as the total,
 * so 500 ends in "tổng 500"; other events show only user and label. A type without a label appears
 * under its raw name.
 */
function textOf({ type, value, user, meta }: LiveEvent): string {
  const label = EVENT_LABELS[type] ?? type;
  if (type === 'gift') return `${user}: ${label} — ${value ?? 'Quà'} x${meta?.repeatCount ?? 1}`;
  return `${user}: ${label}${type === 'like' ? ` — tổng ${value}` : ''}`;
}

/**
 * The time shown is when the chip is drawn, not a time carried by the event.
 */
export function logActivity(text: string, icon = '•'): void {
  const chip = el(
    'p',
    { className: 'badge pop max-w-full' },
    el('span', {}, icon),
    el('b', { className: 'truncate text-ink', title: text }, text),
    el('time', { className: 'text-[11px] tabular-nums text-ink-faint' }, formatTime(Date.now())),
  );
  const log = byId('nhat-ky');
  log.prepend(chip);
  // New chips go in front, so the last child is the oldest: the 101st chip pushes out the first.
  while (log.childElementCount > MAX_CHIPS) log.lastElementChild?.remove();
}
