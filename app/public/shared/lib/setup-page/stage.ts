// The stage on which a setup page shows its overlay, upright or wide.
import { byId } from '../dom.ts';
import type { StageHost } from '../overlay-preview/overlay-layer.ts';
import { recall, remember } from '../page-memory.ts';
import { choiceRow, notice } from './page.ts';

/** Starts the shape buttons; the shape is remembered under the key. */
export function startStage(shapeKey: string, onReshape: () => void): StageHost {
  const stage = byId('idol-stage');
  stage.dataset['shape'] = recall(shapeKey) === 'ngang' ? 'ngang' : 'doc';
  const markShape = choiceRow('frame-shapes', shape => {
    remember(shapeKey, shape);
    stage.dataset['shape'] = shape;
    onReshape();
  });
  markShape(stage.dataset['shape']);
  return {
    stage,
    size: () => (stage.dataset['shape'] === 'ngang' ? [1920, 1080] : [1080, 1920]),
    baoLoi: text => notice(text, true),
  };
}
