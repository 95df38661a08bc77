// The section "Bảng xếp hạng thả tim": the board's settings, and the figures of its session.
import type { LikeBoardState } from '../../../types/likeboard.ts';
import { callApi } from '../../shared/lib/api.ts';
import type { Channel } from '../../shared/lib/channel.ts';
import { byId, setText } from '../../shared/lib/dom.ts';
import { hoiDialog } from '../../shared/lib/layers/question.ts';
import { thongBao } from '../../shared/lib/layers/toast.ts';
import { goalLine, percentOf } from '../../shared/lib/like-texts.ts';
import { formatNumber } from '../../shared/lib/vietnamese.ts';
import { rankingIn } from './ranking.ts';
import { startSettings } from './settings.ts';

/**
 * Touches only the elements it looks up by id, so a repeated draw with the same state leaves the
 * same page.
 */
function drawFigures({ totalLikes, goal, progress, likesPerMinute, cardsTotal }: LikeBoardState): void {
  setText(byId('total-likes'), formatNumber(totalLikes));
  setText(byId('pace-rate'), `${formatNumber(likesPerMinute)} tim/phút`);
  setText(byId('pace-cards'), `${formatNumber(cardsTotal)} lượt`);
  setText(byId('goal-text'), goalLine(goal));
  setText(byId('progress-text'), percentOf(progress));
  // The string shown as the caption is also the CSS width, so the bar and its text cannot
  // disagree.
  byId('progress-fill').style.width = percentOf(progress);
}

async function resetBoard(): Promise<void> {
  const question = 'Xoá toàn bộ bảng xếp hạng của phiên này? Tổng tim và số lượt vinh danh cũng về 0.';
  if (!(await hoiDialog(question, 'Xoá', true))) return;
  // Reached only after a yes to the question. A success draws nothing here: the figures and the
  // ranking change when the channel next delivers a state.
  const { ok } = await callApi('/api/likeboard/reset', { method: 'POST' });
  if (!ok) thongBao('Không làm mới được bảng', 'loi');
}

export function startLikeBoardPanel(socket: Channel): void {
  // The drawing functions are made once, before the listener is added, and each state is then
  // passed through all of them. Making them again would wire the controls and append the ranking's
  // tail a second time.
  const drawSettings = startSettings();
  const drawRanking = rankingIn(byId('rank-list'));
  byId('btn-reset').onclick = resetBoard;
  socket.on('likeboard', state => {
    drawFigures(state);
    drawSettings(state);
    drawRanking(state.top);
  });
}
