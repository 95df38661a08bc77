// The section "Khung vinh danh" of the advanced-features page. A state comes every second of a live, so rows and
// controls are never rebuilt.
import type { Channel } from '../../shared/lib/channel.ts';
import { byId } from '../../shared/lib/dom.ts';
import { patchList } from '../../shared/lib/keyed-list.ts';
import { hoiDialog } from '../../shared/lib/layers/question.ts';
import { CardRow } from './card-row.ts';
import { chep } from './copy.ts';
import { HonourStore } from './store.ts';

const RESET_QUESTION = 'Xoá xu đã đếm trong buổi live này? Top "Buổi live" về trống.';

export function startHonourPanel(socket: Channel): void {
  // The two maps work as a pair: patchList finds a card's element by id in cells, and rows leads
  // from that element to its CardRow. The second is weak, so a row can go once nothing else holds
  // its element.
  const cells = new Map<string | number, HTMLElement>();
  const rows = new WeakMap<HTMLElement, CardRow>();
  const store = new HonourStore(socket);

  store.onDraw(({ the, khung }) => {
    window.dispatchEvent(new Event('vinh-danh-ve'));
    // The notice for an empty list is hidden as soon as there is one card.
    byId('vd-trong').hidden = the.length > 0;
    patchList(byId('vd-ds'), the, {
      cells,
      create({ id }) {
        const row = new CardRow(id, store);
        rows.set(row.element, row);
        return row.element;
      },
      update: (cell, card) => rows.get(cell)?.draw(card, khung),
    });
  });

  const overlayAddress = `${location.origin}/morvantine/lopphu.live`;
  byId<HTMLInputElement>('vd-url').value = overlayAddress;
  byId('vd-copy').onclick = () => chep(overlayAddress, 'Đã chép URL lớp Phủ');
  byId('vd-them').onclick = () => store.add();
  // Emptying the session's count needs a yes in the dialog; any other answer sends no request.
  byId('vd-dat-lai').onclick = async () =>
    (await hoiDialog(RESET_QUESTION, 'Xoá', true)) && store.emptySession();
}
