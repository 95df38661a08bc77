const query = new URLSearchParams(location.search);

/** The preview of the settings panel, with outlines and a still sample. */
export const CHE_DO_CHINH = query.has('chinh');

/** A looping name frame that the parent window drives; no event channel. */
export const XEM_DANH_HIEU = query.has('xem-danh-hieu');

/** Inside a frame the page never counts as the copy that is on air. */
export const XEM_TRUOC = window.parent !== window;
