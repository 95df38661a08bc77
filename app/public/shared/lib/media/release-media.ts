/**
 * Lets go of a clip's decoder and buffer at once instead of whenever the element is collected. Take handlers
 * of "error" off before: an element without a source reports one.
 */
export function releaseMedia(media: HTMLMediaElement): void {
  media.pause();
  media.removeAttribute('src');
  media.load();
}
