// The live session's construction, and what the streamer promises for each of its stages.
import { CONG_TRINH } from '../../../common/temple/tables.ts';
import type { DuePromise, TempleConstructionView } from '../../../types/temple.ts';
import { whileBusy } from '../../shared/lib/busy-button.ts';
import { byId, el } from '../../shared/lib/dom.ts';
import { hoiDialog } from '../../shared/lib/layers/question.ts';
import { noticeFailure, onPress, setTextOf } from '../../shared/lib/setup-page/page.ts';
import { setField } from '../../shared/lib/touched.ts';
import { formatNumber } from '../../shared/lib/vietnamese.ts';
import { whenChanged } from '../../shared/lib/when-changed.ts';
import type { TempleState } from '../frame/temple-state.ts';
import { pictureCard } from './rules.ts';

/**
 * Shows how far the live session's gifts have brought the construction, and lets the streamer
 * attach a promise to each stage after the empty site. Typed promises are saved by a single
 * listener on their list; promises that have come due are drawn as rows with a button that reports
 * them done. Both parts redraw from the temple's state. Stage numbers start at 1 in the pictures
 * and in `loiHua`, while the loops count from 0, hence each `index + 1`.
 */
const GOI_Y_HUA = [
  'Cảm ơn từng người trên bảng',
  'Hát một bài theo yêu cầu',
  'Đọc thơ / kể chuyện vui',
  'Nhảy một điệu',
  'Hoá trang / đổi trang phục',
  'Thực hiện một điều ước của Top 1',
];

/** The empty site has no promise. */
const BUILT_STAGES = CONG_TRINH.slice(1);

/**
 * With 300 xu given and the next stage at 500, the line says that 200 xu remain. Without a next
 * stage the temple counts as complete, and at 0 xu the other values are not looked at.
 */
function sessionLine({ xu, chiSo, ten, tiep }: TempleConstructionView): string {
  if (xu === 0) return 'Buổi này: chưa có quà.';
  const done = chiSo > 0 ? `đã xong ${ten}` : 'chưa xong phần nào';
  const ahead = tiep ? `còn ${formatNumber(tiep.xu - xu)} xu tới ${tiep.ten}` : 'chùa đã hoàn thiện';
  return `Buổi này: ${formatNumber(xu)} xu — ${done} · ${ahead}.`;
}

export function startSession(temple: TempleState): void {
  const stages = BUILT_STAGES.map(({ xu, ten }, index) =>
    pictureCard(`cong-trinh-${index + 1}`, ten, `${formatNumber(xu)} xu`),
  );
  byId('ct-moc').append(...stages);
  temple.onState(({ congTrinh }) => {
    setTextOf('ct-trang-thai', sessionLine(congTrinh));
    // `chiSo` counts the finished stages: at 2, the cards with index 0 and 1 are marked.
    for (const [index, stage] of stages.entries()) stage.classList.toggle('reached', index < congTrinh.chiSo);
  });
  onPress('buoi-moi', async () => {
    const question = 'Bắt đầu buổi mới? Công trình buổi live về bãi đất trống (điểm công đức mùa không đổi).';
    if (await hoiDialog(question, 'Bắt đầu buổi mới'))
      await temple.save({ buoiMoi: true }, 'Đã bắt đầu buổi mới — công trình về bãi đất trống.');
  });
}

function dueRow(temple: TempleState, { id, ten, loi, nguoi }: DuePromise): HTMLElement {
  const done = el('button', { type: 'button', className: 'btn btn-sm' }, '✓ Đã làm');
  done.onclick = () => whileBusy(done, () => temple.call('/xong-hua', { id })).catch(noticeFailure);
  const text = el('span', {}, el('b', {}, loi), ` — ${ten}, nhờ ${nguoi || 'ẩn danh'}`);
  return el('div', { className: 'with-button' }, text, done);
}

export function startPromises(temple: TempleState): void {
  const list = byId('hua-ds');
  const inputs = BUILT_STAGES.map(({ xu, ten }, index) => {
    // Suggestions and stages are matched by position, so a new stage needs a suggestion of its
    // own.
    const input = el('input', { className: 'input', maxLength: 60, placeholder: `VD: ${GOI_Y_HUA[index]}` });
    list.append(
      el('label', { className: 'field' }, el('span', {}, `${ten} · ${formatNumber(xu)} xu`), input),
    );
    return input;
  });
  list.onchange = ({ target }) => {
    // Only the input that raised the event carries text. Editing the second stage sends null,
    // null, the text, and null for the rest, the first null holding the place of the empty site.
    const changed = inputs.map(input => (input === target ? input.value.trim() : null));
    void temple.save({ loiHua: [null, ...changed] }, 'Đã lưu lời hứa.');
  };
  const drawDue = whenChanged((due: DuePromise[]) => {
    const heading = `🔔 Đang nợ ${due.length} lời hứa — làm xong thì bấm Đã làm để khung trên live tắt`;
    byId('hua-cho').hidden = due.length === 0;
    byId('hua-cho').replaceChildren(el('h3', {}, heading), ...due.map(promise => dueRow(temple, promise)));
  });
  temple.onState(({ loiHua, hua }) => {
    for (const [index, input] of inputs.entries()) setField(input, loiHua[index + 1] ?? '');
    drawDue(hua.cho);
  });
}
