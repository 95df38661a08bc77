// The jar's name: on the plaque of a painted skin, over the mouth of the classic jar. A design carries its own.
import type { PaintedSkin } from '../../../../common/jar/artwork.ts';
import { JAR_SIDE, PLAQUES } from '../../../../common/jar/geometry.ts';
import type { JarConfig } from '../../../../types/jar.ts';
import { isBeingEdited } from '../../host/blocks.ts';
import type { DrawnSkin } from '../shape/outlines.ts';
import { CO_CHU_GOC } from './fit.ts';
import { measureText, renderLettering } from './lettering.ts';
import { ownColour } from './materials.ts';

const CLASSIC_FAMILY = '"Segoe UI Black", "Arial Rounded MT Bold", "Segoe UI", sans-serif';
const CLASSIC_SIZE = 70;
const CLASSIC_WIDEST = 500;

function styleTitle(element: HTMLElement, skin: PaintedSkin, config: JarConfig): void {
  const { x, y, w, h } = PLAQUES[skin];
  element.style.cssText = `left: ${(x - w / 2) * 100}%; top: ${(y - h / 2) * 100}%; width: ${w * 100}%; height: ${h * 100}%`;
  renderLettering(element, {
    skin,
    label: config.tieuDe,
    fontSize: config.coChu,
    color: config.mauChu,
    depth: config.doNoiChu,
    gloss: config.doBongChu,
    font: config.kieuChu,
    boxWidth: w * JAR_SIDE,
    boxHeight: h * JAR_SIDE,
  });
}

function styleClassicTitle(element: HTMLElement, { tieuDe, coChu, mauChu }: JarConfig): void {
  if (element.firstElementChild || element.textContent !== tieuDe) element.textContent = tieuDe;
  const wanted = (CLASSIC_SIZE * coChu) / CO_CHU_GOC;
  const width = measureText(tieuDe, wanted, CLASSIC_FAMILY).width + tieuDe.length;
  const size = wanted * Math.min(1, CLASSIC_WIDEST / width);
  element.style.cssText = `font-family: ${CLASSIC_FAMILY}; --hu-ten-co: ${size.toFixed(1)}px; --hu-ten-mau: ${ownColour(mauChu) ?? '#fff'}`;
}

/** The text always comes from the settings: the element repeats it in every layer of the lettering. */
export function drawTitle(element: HTMLElement, skin: DrawnSkin, config: JarConfig, editing: boolean): void {
  element.hidden = skin === 'custom' || (!config.tieuDe && !editing);
  if (skin === 'custom' || isBeingEdited(element)) return;
  element.classList.toggle('jar-3d__title', skin !== 'classic');
  if (skin === 'classic') styleClassicTitle(element, config);
  else styleTitle(element, skin, config);
}
