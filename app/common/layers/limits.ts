// What the server holds a layout to, and the admin page's controls with it.

export const GIOI_HAN = {
  TOI_DA_COT: 12,
  TOI_DA_HANG: 12,
  TOI_DA_O: 144,
  TOI_DA_DS: 6,
  /** Beads that one gift adds to the jar, whatever its count. */
  VIEN_MOT_LUOT: 40,
} as const;

export const BLOCK_SCALE = { min: 0.4, max: 2.5 } as const;

/** Design pixels per second. */
export const SCROLL_SPEED = { min: 10, max: 200 } as const;

export const LIT_SECONDS = { min: 2, max: 60 } as const;

/** In UTF-16 code units. */
export const LONGEST_TEXT = { listName: 30, cellLabel: 24, likeBoardTitle: 30, jarTitle: 24 } as const;
