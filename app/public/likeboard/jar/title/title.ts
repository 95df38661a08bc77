// The jar's name: on the plaque of a painted skin, over the mouth of the classic jar. A design carries its own.
import type { PaintedSkin } from '../../../../common/jar/artwork.ts';
import { JAR_SIDE, PLAQUES } from '../../../../common/jar/geometry.ts';
import type { JarConfig } from '../../../../types/jar.ts';
import { isBeingEdited } from '../../host/blocks.ts';
import type { DrawnSkin } from '../shape/outlines.ts';
import { CO_CHU_GOC, type LetteringOptions } from './fit.ts';
import { measureText, renderLettering } from './lettering.ts';
import { ownColour, paintedSkinOf } from './materials.ts';

/**
 * Serves both the measurement and the style, which must agree for the width limit to hold.
 */
const CLASSIC_FAMILY = '"Segoe UI Black", "Arial Rounded MT Bold", "Segoe UI", sans-serif';
/**
 * The classic title's size when the setting stands at 54; other settings scale it in proportion.
 */
const CLASSIC_SIZE = 70;
const CLASSIC_WIDEST = 500;

export type TitleOptions = Omit<LetteringOptions, 'boxWidth' | 'boxHeight'>;

/**
 * A plaque is stored as its centre and size in shares of the jar. Percentages let the element
 * follow the jar's size on the page, while the lettering is fitted in jar units.
 */
function letterPlaque(element: HTMLElement, skin: PaintedSkin, options: TitleOptions): void {
  const { x, y, w, h } = PLAQUES[skin];
  const percent = (share: number) => `${share * 100}%`;
  Object.assign(element.style, {
    left: percent(x - w / 2),
    top: percent(y - h / 2),
    width: percent(w),
    height: percent(h),
  });
  renderLettering(element, { ...options, skin, boxWidth: w * JAR_SIDE, boxHeight: h * JAR_SIDE });
}

/** Lays the element on the plaque of a jar that is `width` pixels wide. */
export function styleTitle(element: HTMLElement, options: TitleOptions = {}, width: number = JAR_SIDE): void {
  const skin = paintedSkinOf(options.skin);
  const colour = ownColour(options.color);
  // On a jar half of JAR_SIDE wide, a size of 54 becomes 27px. A size of 0 counts as missing.
  element.style.fontSize = `${((options.fontSize || CO_CHU_GOC) * width) / JAR_SIDE}px`;
  element.style.setProperty('--jar-text-color', colour ?? PLAQUES[skin].color);
  Object.assign(element.dataset, { skin, customColor: String(colour !== undefined) });
  letterPlaque(element, skin, options);
}

function stylePaintedTitle(element: HTMLElement, skin: PaintedSkin, config: JarConfig): void {
  // The classic style leaves an inline font family behind when the skin changes.
  element.style.removeProperty('font-family');
  letterPlaque(element, skin, {
    label: config.tieuDe,
    fontSize: config.coChu,
    color: config.mauChu,
    depth: config.doNoiChu,
    gloss: config.doBongChu,
    font: config.kieuChu,
  });
}

function styleClassicTitle(element: HTMLElement, { tieuDe, coChu, mauChu }: JarConfig): void {
  // A child element means that a painted skin's lettering is still there; otherwise the text is
  // written just when it differs.
  if (element.firstElementChild || element.textContent !== tieuDe) element.textContent = tieuDe;
  const wanted = (CLASSIC_SIZE * coChu) / CO_CHU_GOC;
  const width = measureText(tieuDe, wanted, CLASSIC_FAMILY).width + tieuDe.length;
  // A title 700 wide at size 70 shrinks to 50. An empty one has width 0, and the infinite quotient
  // leaves the wanted size.
  const size = wanted * Math.min(1, CLASSIC_WIDEST / width);
  // Replacing the whole inline style also removes the position and size that a plaque has set.
  element.style.cssText = `font-family: ${CLASSIC_FAMILY}; --hu-ten-co: ${size.toFixed(1)}px; --hu-ten-mau: ${ownColour(mauChu) ?? '#fff'}`;
}

/** The text always comes from the settings: the element repeats it in every layer of the lettering. */
export function drawTitle(element: HTMLElement, skin: DrawnSkin, config: JarConfig, editing: boolean): void {
  // An empty title stays visible while editing, so that there is something to type into. This is
  // set even when the next line returns early.
  element.hidden = skin === 'custom' || (!config.tieuDe && !editing);
  // Redrawing during an edit would replace the text under the user's cursor.
  if (skin === 'custom' || isBeingEdited(element)) return;
  element.classList.toggle('jar-3d__title', skin !== 'classic');
  if (skin === 'classic') styleClassicTitle(element, config);
  else stylePaintedTitle(element, skin, config);
}
