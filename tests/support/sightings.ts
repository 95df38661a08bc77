import type { Page } from 'playwright-core';

/**
 * For what can be over between two looks at a page: the list gains an element's text whenever it comes to match
 * the selector or changes its words. Ask before the page is opened.
 */
export async function sightingsOf(page: Page, selector: string): Promise<string[]> {
  const texts: string[] = [];
  // The console carries the news out, since the page may load again.
  const mark = `sighting ${selector}\n`;
  page.on('console', line => line.text().startsWith(mark) && texts.push(line.text().slice(mark.length)));
  await page.addInitScript(`{
    let standing = new Map();
    new MutationObserver(() => {
      const found = [...document.querySelectorAll(${JSON.stringify(selector)})].map(one => [one, one.textContent]);
      for (const [one, text] of found) if (standing.get(one) !== text) console.debug(${JSON.stringify(mark)} + text);
      standing = new Map(found);
    }).observe(document, { subtree: true, childList: true, attributes: true, characterData: true });
  }`);
  return texts;
}
