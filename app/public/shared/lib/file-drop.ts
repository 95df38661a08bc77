// Files dragged from the system onto the page. Drags of anything else are left to their own handlers.

const bringsFiles = (event: DragEvent): boolean => event.dataTransfer?.types.includes('Files') ?? false;

/** Marks an element with a class while files hover over it, and hands over what is dropped there. */
export function acceptFileDrops(
  target: HTMLElement,
  onDrop: (first: File, all: File[]) => void,
  hoverClass = 'nhan-file',
): void {
  target.addEventListener('dragover', event => {
    if (!bringsFiles(event)) return;
    event.preventDefault();
    target.classList.add(hoverClass);
  });
  target.addEventListener('dragleave', event => {
    if (!(event.relatedTarget instanceof Node && target.contains(event.relatedTarget)))
      target.classList.remove(hoverClass);
  });
  target.addEventListener('drop', event => {
    target.classList.remove(hoverClass);
    if (!bringsFiles(event)) return;
    event.preventDefault();
    const files = [...(event.dataTransfer?.files ?? [])];
    if (files[0]) onDrop(files[0], files);
  });
}

/** A file that misses its target by a few pixels must not make the browser leave the page to open it. */
export function ignoreStrayFileDrops(): void {
  for (const type of ['dragover', 'drop'] as const)
    window.addEventListener(type, event => {
      if (event.defaultPrevented || !bringsFiles(event)) return;
      event.preventDefault();
      event.dataTransfer!.dropEffect = 'none';
    });
}
