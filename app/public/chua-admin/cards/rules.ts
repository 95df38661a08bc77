// The fixed rules, and where the temple stands among them.
import { CONG_DUC_MAC_DINH } from '../../../common/donations/merit.ts';
import { daysToTet, pointsOf } from '../../../common/temple/season.ts';
import { DANH_HIEU, DU_AN } from '../../../common/temple/tables.ts';
import type { TempleWebState } from '../../../types/temple.ts';
import { byId, el } from '../../shared/lib/dom.ts';
import { setTextOf } from '../../shared/lib/setup-page/page.ts';
import { formatDong, formatNumber } from '../../shared/lib/vietnamese.ts';
import type { TempleState } from '../frame/temple-state.ts';

/**
 * Draws the fixed tables of merit tiers, Top titles and temple levels as picture cards, and keeps
 * the season line and the present level up to date. The cards are built once at the start; each
 * temple state afterwards only switches classes, moves one badge and rewrites the season line. An
 * entry's position in its table picks its picture, so reordering a table changes which picture
 * goes with which name.
 */
export const pictureCard = (picture: string, name: string, ...lines: string[]): HTMLElement =>
  el(
    'li',
    {},
    el('img', { loading: 'lazy', src: `/donate-overlay/chua/${picture}.webp`, alt: '' }),
    el('b', {}, name),
    ...lines.map(line => el('span', {}, line)),
  );

/**
 * Without a season name it explains the rule instead. When `daysToTet` gives null, only the
 * countdown is left out and the points still show.
 */
function seasonLine(state: TempleWebState | null): string {
  if (!state?.mua.ten) return 'Điểm công đức tính theo năm âm lịch — Tết là sang mùa mới, mọi chùa về 0.';
  const { ten, den } = state.mua;
  const days = daysToTet(den, Date.now());
  const left = days === null ? '' : ` · còn ${days} ngày tới Tết (điểm về 0)`;
  return `Mùa ${ten}: chùa đang có ${formatNumber(state.duAn.kc)} KC${left}.`;
}

export function startRules(temple: TempleState): void {
  const tiers = CONG_DUC_MAC_DINH.muc.map(({ tu, ten }, index) =>
    pictureCard(`moc-${index}`, ten, formatDong(tu), `≈ ${formatNumber(pointsOf(tu))} KC`),
  );
  const titles = DANH_HIEU.map((title, index) => pictureCard(`top-${index + 1}`, title, `Top ${index + 1}`));
  const levels = DU_AN.map(({ kc, ten }, index) =>
    pictureCard(`du-an-${index}`, ten, kc ? `${formatNumber(kc)} KC` : 'Khởi đầu'),
  );
  const here = el('span', { className: 'badge badge-ok' }, 'Đang ở đây');
  byId('cd-muc').append(...tiers);
  byId('cd-danhHieu').append(...titles);
  byId('cd-du-an').append(...levels);
  setTextOf('mua-chu', seasonLine(null));
  temple.onState(({ trangThai }) => {
    // Without figures the index is -1: no card is marked, `levels[-1]` is undefined, and the badge
    // stays off the page. At 2, cards 0 and 1 are reached and card 2 is current.
    const current = trangThai?.duAn.chiSo ?? -1;
    for (const [index, level] of levels.entries()) {
      level.classList.toggle('reached', index < current);
      level.classList.toggle('current', index === current);
    }
    here.remove();
    levels[current]?.append(here);
    setTextOf('mua-chu', seasonLine(trangThai));
  });
}
