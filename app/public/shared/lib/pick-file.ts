import { el } from './dom.ts';

let chooser: HTMLInputElement | undefined;

/**
 * Opens the system's file chooser; a cancelled one does nothing. Call it within the press itself: after any wait
 * Safari opens none.
 */
export function pickFile(accept: string, onPicked: (file: File) => void): void {
  const field = el('input', { type: 'file', accept, hidden: true });
  field.onchange = () => {
    const file = field.files?.[0];
    if (file) onPicked(file);
  };
  // Outside the page Safari clears a field away while the user looks for the file.
  chooser?.remove();
  chooser = field;
  document.body.append(field);
  field.click();
}

/** A button that opens the hidden file field beside it. */
export function openFileField(
  button: HTMLElement,
  field: HTMLInputElement,
  onPicked: (first: File, all: File[]) => void,
): void {
  button.onclick = () => field.click();
  field.onchange = () => {
    const files = [...(field.files ?? [])];
    field.value = ''; // choosing the same file again must count
    if (files[0]) onPicked(files[0], files);
  };
}
