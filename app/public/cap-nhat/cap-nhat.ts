// The update window: it draws the updater's state, and asks for the download or to be closed.
import type { UpdateReply, UpdateState } from '../../types/desktop.ts';
import { callApi } from '../shared/lib/api.ts';
import { openChannel } from '../shared/lib/channel.ts';
import { byId, el, setText } from '../shared/lib/dom.ts';
import { LOADER, lookOf, progressOf, type StageLook } from './lib/stage-look.ts';

const primary = byId<HTMLButtonElement>('primary');
const secondary = byId('secondary');
let shownBadge = '⬆️';
let primaryAction = 'tai';

const ask = (what: 'tai' | 'de-sau') => void callApi(`/api/cap-nhat/${what}`, { method: 'POST' });

/** Only on a change: a loader built anew with every report of progress would look frozen. */
function drawBadge(kind = shownBadge): void {
  if (kind === shownBadge) return;
  shownBadge = kind;
  const loader = {
    className: 'vzl-brand-loader vzl-brand-loader--small',
    attrs: { role: 'status', 'aria-label': 'Đang tải' },
  };
  byId('badge').classList.toggle('is-loading', kind === LOADER);
  byId('badge').replaceChildren(kind === LOADER ? el('span', loader) : kind);
}

function drawProgress(state: UpdateState): void {
  const { width, amount, speed } = progressOf(state);
  byId('progress').hidden = state.giaiDoan !== 'dang-tai' && state.giaiDoan !== 'xong';
  byId('bar').classList.toggle('is-waiting', !width);
  byId('bar-fill').style.width = width;
  byId('amount').textContent = amount;
  byId('speed').textContent = speed;
}

function drawButtons(look: StageLook): void {
  secondary.hidden = !look.secondary;
  secondary.textContent = look.secondary ?? '';
  primary.hidden = !look.primary;
  if (!look.primary) return;
  primary.textContent = look.primary.label;
  primary.disabled = false;
  primaryAction = look.primary.action;
}

function ve(state: UpdateState): void {
  const look = lookOf(state);
  const notes = state.giaiDoan === 'co-ban-moi' || state.giaiDoan === 'dang-tai' ? state.ghiChu : '';
  setText(byId('notes'), notes); // the reader keeps their place
  byId('error').hidden = !state.loi;
  byId('error').textContent = state.loi;
  byId('title').textContent = look.title;
  byId('subtitle').textContent = look.subtitle;
  drawBadge(look.badge);
  drawProgress(state);
  drawButtons(look);
}

secondary.onclick = () => ask('de-sau');
primary.onclick = () => {
  primary.disabled = primaryAction === 'tai';
  ask(primaryAction === 'tai' ? 'tai' : 'de-sau');
};

const read = () => callApi<UpdateReply>('/api/cap-nhat').then(({ ok, data }) => ok && ve(data));
// A new connection is told nothing, and what changed while it was being made would be missed.
openChannel().on('cap-nhat', ve).on('connect', read);
void read();
