// The forms of donation that viewers may choose.
import { byId, el } from '../../shared/lib/dom.ts';
import { formatDong } from '../../shared/lib/vietnamese.ts';

const GAMES = [
  { id: 'thanks', icon: '💌', title: 'Lời cảm ơn', minimum: 10_000 },
  { id: 'quiz', icon: '🧩', title: 'Đố vui Idol', minimum: 30_000 },
  { id: 'voice', icon: '🎙', title: 'Giọng nói', minimum: 10_000 },
];

export function drawGames(enabled: string[], minimums: Record<string, number>): void {
  // When the list names none of these forms, as an empty one does, all the boxes start checked
  // instead of thanks alone.
  const isAnyKnown = GAMES.some(({ id }) => enabled.includes(id));
  const choices = GAMES.map(({ id, icon, title, minimum }) => {
    // Thanks is all that viewers can send while the streamer is off the air.
    const isFixed = id === 'thanks';
    const checked = isFixed || !isAnyKnown || enabled.includes(id);
    // The label shows the larger of two minimums: a stored 5,000 for the quiz still reads as
    // 30,000. A missing or non-numeric entry counts as 0, so the form's own minimum stands.
    const from = el(
      'small',
      { className: 'hint block' },
      `từ ${formatDong(Math.max(minimum, Number(minimums[id]) || 0))}`,
    );
    const box = el('input', { type: 'checkbox', value: id, checked, disabled: isFixed });
    return el('label', { className: 'check panel' }, box, el('span', {}, `${icon} ${title}`, from));
  });
  byId('games').replaceChildren(...choices);
}

/**
 * Disabled boxes match :checked too, so thanks stays in the result once drawGames has run.
 */
export const checkedGames = (): string[] =>
  [...byId('games').querySelectorAll<HTMLInputElement>(':checked')].map(({ value }) => value);
