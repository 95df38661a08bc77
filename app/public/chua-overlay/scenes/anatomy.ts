// The layers that scenes are made of.
import { randomBetween } from '../../../common/numbers.ts';
import { el } from '../../shared/lib/dom.ts';
import { NAMELESS } from '../page/figures.ts';
import { art, bold, type Child, div, khungChua, span, styled } from '../page/parts.ts';
import type { Card } from './queue.ts';

/**
 * Only `layers` is required. The celebrations return nothing else, while the fortune scene adds a
 * class name.
 */
export interface Scene extends Pick<Card, 'merge'> {
  className?: string;
  layers: Child[];
  /** Cover the whole frame, whatever the card's size. */
  behind?: Child;
  inFront?: Child;
  /** Ends what the scene has started besides its styles. */
  stop?(): void;
}

export const many = <Item>(count: number, make: (index: number) => Item): Item[] =>
  Array.from({ length: count }, (_, index) => make(index));

/**
 * An empty name becomes the nameless label, so the sentence around it keeps its subject.
 */
export const giver = (name: string): HTMLElement => bold(name || NAMELESS);

export const inGold = (text: string): HTMLElement => el('em', {}, text);

export const firstLine = (...words: Child[]): HTMLElement => div('first-line', ...words);

export const secondLine = (...words: Child[]): HTMLElement => div('second-line', ...words);

/** A sentence whose lines break after its clauses, where they can. Old phones know no look-behind. */
export const inClauses = (text: string): Child[] =>
  text
    .replace(/([,;.!?]) /g, '$1\n')
    .split('\n')
    .flatMap((clause, index) => [index > 0 && ' ', span('clause', clause)]);

/**
 * Gold is a class added to the usual ones, so the plain styles still apply beneath it.
 */
const golden = (className: string, isGold: boolean) => (isGold ? `${className} gold` : className);

export const rays = (isGold: boolean): HTMLElement => div(golden('layer rays', isGold), div('layer beams'));

export const halo = (isGold: boolean): HTMLElement => div(golden('layer halo', isGold));

export const radiance = (isGold: boolean): HTMLElement[] => [
  rays(isGold),
  halo(isGold),
  div('layer shockwave'),
];

export const mainPicture = (name: string, className = '', ...badges: Child[]): HTMLElement =>
  div(`layer main ${className}`, div('main-figure', art(name), ...badges));

/**
 * The same picture is laid twice, the second time as a gleam over the building. The badge follows
 * it, and a null badge is left out, as for a temple without a photo.
 */
export const newBuilding = (name: string, badge: Child): HTMLElement =>
  mainPicture(name, 'temple new', art(name, 'gleam'), badge);

/**
 * An empty label is falsy and is dropped with the other empty children, so no empty pill appears.
 */
export const plaque = (isGold: boolean, label: string, ...lines: Child[]): HTMLElement =>
  khungChua(golden('plaque', isGold), label && div('pill', label), ...lines);

/** Sends something out of the scene's middle. */
export function thrown(
  element: HTMLElement,
  degrees: number,
  distance: number,
  delaySeconds: number,
): HTMLElement {
  // Screen y grows downwards, so angles run clockwise from the right: 90 degrees at a distance of
  // 300 gives x 0px and y 300px. The styles receive only the end point, a random spin and the
  // delay.
  const angle = (degrees * Math.PI) / 180;
  return styled(element, {
    x: `${Math.round(Math.cos(angle) * distance)}px`,
    y: `${Math.round(Math.sin(angle) * distance)}px`,
    spin: `${randomBetween(-360, 360)}deg`,
    delay: `${delaySeconds}s`,
  });
}

/**
 * Petals share the circle evenly, with up to 14 degrees of scatter. For 18 petals the step is 20
 * degrees, so neighbours stay at least 6 apart and never swap places. Random distances and delays
 * keep them from forming a ring.
 */
export const canh = (count: number, className = ''): HTMLElement[] =>
  many(count, index =>
    thrown(
      art('hat', `layer petal ${className}`),
      (360 / count) * index + randomBetween(0, 14),
      randomBetween(220, 400),
      randomBetween(0, 0.25),
    ),
  );
