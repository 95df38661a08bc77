/*
 * Supplies the look of toasts stacked in the lower right corner and of a question centred over a
 * dimmed page. Colours come from the theme's custom properties, with the value after the comma
 * used where a page defines none.
 */
import { addStyles } from './dom.ts';

/** The place of toasts and questions; colours and boxes come from the theme when the page has it. */
export function addDialogStyles(): void {
  // The id keeps repeated calls from adding a second sheet. Toasts lie at 120, above the
  // question's 110, so they stay readable while one is open. Their container lets clicks through;
  // only the cards take them.
  addStyles(
    'vzl-hop-thoai',
    `
#kho-thong-bao { position: fixed; right: 16px; bottom: 16px; z-index: 120; display: flex; flex-direction: column;
  align-items: flex-end; gap: 8px; max-width: calc(100vw - 32px); pointer-events: none; }
#kho-thong-bao > .card { max-width: min(384px, 100%); padding: 10px 14px; border-radius: var(--radius, 10px);
  background: var(--raised, #232129); color: var(--ink, #f3edf5); box-shadow: var(--shadow-lifted);
  font-size: var(--text-sm, 13px); overflow-wrap: anywhere; white-space: pre-wrap; cursor: pointer; pointer-events: auto; }
#kho-thong-bao > .loi { border-color: var(--danger, #ff8068); }
#kho-thong-bao > .xong { border-color: var(--ok, #45d69a); }
.vzl-hoi { position: fixed; inset: 0; z-index: 110; display: flex; align-items: center; justify-content: center;
  padding: 16px; background: rgb(0 0 0 / 55%); }
.vzl-hoi > .dialog { box-sizing: border-box; width: 384px; max-width: 100%; background: var(--card, #19181d);
  color: var(--ink, #f3edf5); }
.vzl-hoi p { max-height: 60vh; margin: 0; overflow-y: auto; overflow-wrap: anywhere; white-space: pre-wrap; }`,
  );
}
