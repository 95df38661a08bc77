import { el } from './dom.ts';

/** Opens the system's file chooser; a cancelled one does nothing. */
export function pickFile(accept: string, onPicked: (file: File) => void): void {
  const chooser = el('input', { type: 'file', accept });
  chooser.onchange = () => {
    const file = chooser.files?.[0];
    if (file) onPicked(file);
  };
  chooser.click();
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
