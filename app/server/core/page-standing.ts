// One overlay may be open in several places: in two scenes of OBS, in a browser tab that somebody left open, in a
// setup page. Whose word counts among them is decided here, for clips, sounds, donations and the temple alike.

/** Where a page is open. */
export interface PagePlace {
  /** A preview inside a setup page, or a page that is about to load anew: no source. */
  xemTruoc?: boolean;
  inObs?: boolean;
  /** Viewers see nothing of it: its scene is off air, or its tab lies behind others. */
  isHidden?: boolean;
}

/** Other streaming programs may not name themselves; there all copies are equals. */
export const laTrinhDuyetObs = (userAgent = ''): boolean => /OBS|CEF/i.test(userAgent);

/** A page in OBS comes before one in a browser, then one that is shown before one that is hidden; a preview is last. */
export const standingOf = ({ xemTruoc, inObs, isHidden }: PagePlace): number =>
  xemTruoc ? 0 : 1 + (inObs ? 2 : 0) + (isHidden ? 0 : 1);
