/** The header by which the server says that a change is in force and not yet stored. */
export const UNSTORED_MARK = 'x-chua-luu';
