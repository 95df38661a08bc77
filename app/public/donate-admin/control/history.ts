// The donations that this machine has dealt with. Names, messages and questions come from strangers: text only.
import type { DonationHistoryEntry } from '../../../types/donations.ts';
import { byId, el } from '../../shared/lib/dom.ts';
import { formatDong } from '../../shared/lib/vietnamese.ts';
import { OUTCOMES, TYPE_LABELS } from './labels.ts';
import type { RelayState } from './relay-state.ts';

function contentOf({ message, hoi }: DonationHistoryEntry): (Node | string)[] {
  const lines = message ? [el('p', {}, `“${message}”`)] : [];
  if (hoi) {
    const answers = hoi.answers.map((answer, index) => {
      // 65 is the character code of "A", so index 0 gives "A. " and index 2 gives "C. ".
      const text = `${String.fromCharCode(65 + index)}. ${answer}`;
      // The right answer is the one whose index equals dung; it is bold and ticked.
      return index === hoi.dung ? el('b', {}, `${text} ✓`) : el('span', {}, text);
    });
    lines.push(el('p', {}, `❓ ${hoi.question}`), el('p', { className: 'answers' }, ...answers));
  }
  // An entry with neither message nor question still fills its cell, with a dash.
  return lines.length > 0 ? lines : ['—'];
}

function rowOf(entry: DonationHistoryEntry): HTMLElement {
  // A status that has no label is shown as it came, on a neutral badge.
  const [outcome, badge] = OUTCOMES[entry.status] ?? [entry.status, 'badge-neutral'];
  const cells = [
    [entry.donorName],
    [TYPE_LABELS[entry.type] ?? entry.type],
    [formatDong(entry.amount)],
    contentOf(entry),
    [el('span', { className: `badge ${badge}` }, outcome)],
    [new Date(entry.at).toLocaleString('vi-VN')],
  ];
  // Each cell is a list of children, so plain strings and elements go through the same spread.
  return el('tr', {}, ...cells.map(content => el('td', {}, ...content)));
}

export function startHistory(relay: RelayState): void {
  // No JSON text is empty, so the first state is drawn even when its history is [], and the note
  // for an empty table is set then too.
  let drawn = '';
  relay.onState(({ history }) => {
    // An unchanged table keeps the text that the user has selected in it.
    const key = JSON.stringify(history);
    if (key === drawn) return;
    drawn = key;
    byId('history').replaceChildren(...history.map(rowOf));
    byId('history-empty').hidden = history.length > 0;
  });
}
