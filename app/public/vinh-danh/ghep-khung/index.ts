import { fitNameText } from './fit.ts';
import {
  drawFrameOnCanvas,
  drawLayersOnCanvas,
  frameLayout,
  GEOMETRY,
  LAYER_ORDER,
  positionFrameElement,
} from './geometry.ts';
import { renderNameTexture } from './name-image.ts';

/** The page global, for scripts that put a v3 frame around an avatar of their own. */
export const AvatarFrameV3 = Object.freeze({
  GEOMETRY,
  LAYER_ORDER,
  frameLayout,
  positionFrameElement,
  drawFrameOnCanvas,
  drawLayersOnCanvas,
  fitNameText,
  renderNameTexture,
});
