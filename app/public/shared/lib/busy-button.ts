/** Keeps a button from being pressed again while its work runs; with a text it says meanwhile what goes on. */
export async function whileBusy<Result>(
  button: HTMLButtonElement,
  work: () => Promise<Result>,
  text?: string,
): Promise<Result> {
  const content = [...button.childNodes];
  button.disabled = true;
  if (text) button.textContent = text;
  try {
    return await work();
  } finally {
    button.disabled = false;
    if (text) button.replaceChildren(...content);
  }
}
