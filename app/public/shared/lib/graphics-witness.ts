import { el } from './dom.ts';

type Witness = WebGLRenderingContext | null;

let latest: Witness = null;

/**
 * Another one after each restart of the browser's graphics process: of all that lies in it, only a WebGL context tells
 * that it was lost. Null where the browser has none, or refuses it, as it does after a restart until the page is loaded
 * again.
 */
export function graphicsWitness(): Witness {
  if (!latest || latest.isContextLost())
    latest = el('canvas', { width: 1, height: 1 }).getContext('webgl', { antialias: false, depth: false });
  return latest;
}
