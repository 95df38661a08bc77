/*
 * Works inside the page: for each childless element with a letter in its text, it compares the top
 * of the box with the height that ỄỖ would reach in the same font, whatever the text is now.
 */
import type { Page } from 'playwright-core';

/** The texts whose own box would cut into a capital with two marks, such as Ễ, wherever a viewer's name may stand. */
export const cutTexts = (page: Page): Promise<string[]> =>
  page.evaluate(() => {
    const pen = document.createElement('canvas').getContext('2d')!;
    const isCut = (element: HTMLElement) => {
      const { display, overflowY, fontStyle, fontWeight, fontSize, fontFamily } = getComputedStyle(element);
      const range = document.createRange();
      range.selectNodeContents(element);
      const [line] = range.getClientRects();
      if (!line || display === 'inline' || overflowY === 'visible') return false;
      pen.font = [fontStyle, fontWeight, fontSize, fontFamily].join(' ');
      const { fontBoundingBoxAscent, actualBoundingBoxAscent } = pen.measureText('ỄỖ');
      const box = element.getBoundingClientRect();
      // The rectangle includes CSS transforms and offsetHeight does not: 50 over 100 gives 0.5,
      // which brings the canvas's measures to the size on screen.
      const scale = box.height / element.offsetHeight;
      const inkTop = line.top + (fontBoundingBoxAscent - actualBoundingBoxAscent) * scale;
      // At 50px and scale 1, ink may rise 2px above the box before it counts.
      return box.top - inkTop > 0.04 * Number.parseFloat(fontSize) * scale;
    };
    return [...document.querySelectorAll<HTMLElement>('body *')]
      .filter(
        element => element.childElementCount === 0 && /\p{L}/u.test(element.textContent!) && isCut(element),
      )
      .map(element => `${element.id || element.className}: ${element.textContent}`);
  });
