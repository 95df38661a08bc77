// A painted jar without canvas or physics, for previews: the element's own children show through its glass.
import { skinUrl } from '../../../../common/jar/artwork.ts';
import { el } from '../../../shared/lib/dom.ts';
import { CO_CHU_GOC } from '../title/fit.ts';
import { paintedSkinOf } from '../title/materials.ts';
import { styleTitle, type TitleOptions } from '../title/title.ts';

interface PreviewJar {
  content: HTMLElement;
  image: HTMLImageElement;
  title: HTMLElement;
  options: TitleOptions;
  observer: ResizeObserver;
}

const SAMPLE: TitleOptions = {
  skin: 'cute',
  label: 'Hũ quà',
  fontSize: CO_CHU_GOC,
  color: '',
  depth: 1,
  gloss: 0.8,
  font: 'auto',
};

/**
 * Tells whether an element is a jar already, and lets the record go together with the element.
 */
const jars = new WeakMap<HTMLElement, PreviewJar>();

/**
 * Wraps the present children in the content layer and lays the image and the title after it. The
 * observer reads the options at the time of each resize, so it follows later updates without being
 * made anew.
 */
function build(element: HTMLElement): PreviewJar {
  const jar: PreviewJar = {
    content: el('div', { className: 'jar-3d__content' }, ...element.childNodes),
    image: el('img', { className: 'jar-3d__image', alt: '', draggable: false }),
    title: el('div', { className: 'jar-3d__title' }),
    options: SAMPLE,
    observer: new ResizeObserver(() => styleTitle(jar.title, jar.options, element.clientWidth)),
  };
  element.classList.add('jar-3d');
  element.append(jar.content, jar.image, jar.title);
  jar.observer.observe(element);
  jars.set(element, jar);
  return jar;
}

/** Makes the element a jar, or changes the jar that it is; options left out stay as they were. */
export function updatePreviewJar(element: HTMLElement, changes: TitleOptions = {}): PreviewJar {
  const jar = jars.get(element) ?? build(element);
  const skin = paintedSkinOf(changes.skin ?? jar.options.skin);
  // The resolved skin comes last, so it wins over the raw name in the changes.
  jar.options = { ...jar.options, ...changes, skin };
  jar.image.src = skinUrl(skin);
  // The observer reports only sizes; a new label or font has to be styled here.
  styleTitle(jar.title, jar.options, element.clientWidth);
  return jar;
}

export function destroyPreviewJar(element: HTMLElement): void {
  const jar = jars.get(element);
  if (!jar) return;
  jar.observer.disconnect();
  // The children go back to where their wrapper stood, in their order, as they were before the
  // element became a jar.
  jar.content.replaceWith(...jar.content.childNodes);
  jar.image.remove();
  jar.title.remove();
  element.classList.remove('jar-3d');
  jars.delete(element);
}
