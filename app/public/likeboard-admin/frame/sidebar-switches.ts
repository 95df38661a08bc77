// A small switch on each of the page's entries in the sidebar shows or hides that feature on air.
import { el } from '../../shared/lib/dom.ts';
import { thongBao } from '../../shared/lib/layers/toast.ts';
import type { LayoutStore } from './layout-store.ts';
import type { RoomEntryPanel } from './page.ts';
import { MUC, type SectionName } from './sections.ts';

export function startSidebarSwitches(store: LayoutStore, roomEntry: RoomEntryPanel | undefined): void {
  // The gift section stands for all its lists at once; every other name is taken as a single block
  // id.
  const blocksOf = (name: SectionName) =>
    name === 'qua' ? (store.config?.danhSach ?? []).map(list => list.id) : [name];

  // Gifts count as on while at least one list is shown. With two lists, one of them hidden, the
  // switch is on and a press hides both; the next press shows both. Without lists it is off. Room
  // entry whose state is still unknown counts as on.
  const trangThaiMuc = (name: SectionName): boolean =>
    name === 'vaophong'
      ? roomEntry?.bat() !== false
      : blocksOf(name).some(id => store.config?.khoi[id]?.hien !== false);

  function batTatMuc(name: SectionName, hien: boolean): unknown {
    if (name === 'vaophong') return roomEntry?.luu({ bat: hien });
    const blocks = blocksOf(name);
    // With no list the patch would be empty, so the user gets a notice instead.
    if (blocks.length === 0) return thongBao('Chưa có danh sách quà nào', 'loi');
    return store.luu({ khoi: Object.fromEntries(blocks.map(id => [id, { hien }])) });
  }

  function veCongTacThanhBen(): void {
    // The window events below can come before the first state, when nothing is known to draw.
    if (!store.config) return;
    for (const name of MUC) {
      const link = document.querySelector<HTMLElement>(`.nav-muc[data-muc="${name}"]`);
      if (!link) continue;
      // The switch is added once per link and found again by its class on later draws. A press
      // asks for the state at that moment, not the one at the time of wiring.
      const knob =
        link.querySelector<HTMLElement>('.lp-cong-tac') ??
        addSwitch(link, () => batTatMuc(name, !trangThaiMuc(name)));
      const isOn = trangThaiMuc(name);
      knob.setAttribute('aria-checked', String(isOn));
      knob.title = isOn ? 'Đang hiện trên lớp phủ — bấm để tắt' : 'Đang tắt — bấm để hiện trên lớp phủ';
      link.classList.toggle('lp-tat', !isOn);
    }
  }

  store.onDraw(veCongTacThanhBen);
  // the first state may come before the sidebar is built
  for (const type of ['load', 'vao-phong-ve', 'vinh-danh-ve'])
    window.addEventListener(type, veCongTacThanhBen);
}

function addSwitch(link: HTMLElement, flip: () => unknown): HTMLElement {
  // The switch sits inside a link, so without these two calls a press would also act on the link.
  const press = (event: Event) => {
    event.preventDefault();
    event.stopPropagation();
    flip();
  };
  const attrs = { role: 'switch', 'aria-label': link.querySelector('.nav-chu')?.textContent ?? '' };
  const knob = el('span', { className: 'switch lp-cong-tac', tabIndex: 0, attrs, onclick: press });
  // A span does not answer to keys by itself, so Space and Enter are wired here; the press also
  // keeps Space from scrolling the page.
  knob.addEventListener('keydown', event => [' ', 'Enter'].includes(event.key) && press(event));
  link.append(knob);
  return knob;
}
