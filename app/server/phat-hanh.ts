/** What belongs to this release. */
export const phatHanh: { readonly studioTrongApp: boolean } = Object.freeze({ studioTrongApp: false });
