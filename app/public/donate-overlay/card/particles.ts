/*
 * Fills a layer with randomly placed specks, and for one theme shooting stars, as a table of
 * themes prescribes. The random values go to the stylesheet as custom properties, so no script
 * runs per frame. The layer remembers which theme it was filled for, which makes repeated calls
 * cheap.
 */
import { randomBetween } from '../../../common/numbers.ts';
import { el } from '../../shared/lib/dom.ts';

const HAT: Record<string, [motion: string, particles: number, shootingStars: number]> = {
  noel: ['roi', 18, 0],
  hoangkim: ['lap-lanh', 14, 0],
  nganha: ['lap-lanh', 12, 2],
  anhdao: ['roi-xoay', 14, 0],
  tet: ['roi-xoay', 12, 0],
  chua: ['roi-xoay', 12, 0],
};

const between = (low: number, high: number, decimals = 0) => randomBetween(low, high).toFixed(decimals);

function speck(className: string, variables: Record<string, string>): HTMLElement {
  const element = el('i', { className });
  for (const [name, value] of Object.entries(variables)) element.style.setProperty(`--${name}`, value);
  return element;
}

function particle(motion: string): HTMLElement {
  // The duration is drawn once because the offset depends on it: a speck of 6.0 seconds starts
  // between 0 and 6 seconds into its motion.
  const seconds = motion === 'lap-lanh' ? between(2.2, 4.5, 1) : between(5, 10, 1);
  return speck('particle', {
    x: `${between(0, 96, 1)}%`,
    y: `${between(0, 92, 1)}%`,
    size: `${between(12, 28)}px`,
    time: `${seconds}s`,
    offset: `-${between(0, Number(seconds), 2)}s`,
    drift: `${between(-50, 50)}px`,
  });
}

/**
 * The ranges do not overlap: the first star gets 0 to 2 seconds, the second 3.4 to 5.4.
 */
const shootingStar = (index: number) =>
  speck('shooting-star', {
    x: `${between(55, 100)}%`,
    y: `${between(0, 30)}%`,
    offset: `-${between(3.4 * index, 3.4 * index + 2, 2)}s`,
  });

/** A theme without particles only hides the layer: the former theme finds its own again. */
export function veHat(layer: HTMLElement, theme: string): void {
  const wanted = HAT[theme];
  layer.hidden = !wanted;
  // Returning early keeps the present specks; building them again would make them jump.
  if (!wanted || layer.dataset['bo'] === theme) return;
  const [motion, particles, stars] = wanted;
  layer.dataset['bo'] = theme;
  layer.className = motion;
  layer.replaceChildren(
    ...Array.from({ length: particles }, () => particle(motion)),
    ...Array.from({ length: stars }, (_, index) => shootingStar(index)),
  );
}
