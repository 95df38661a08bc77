export interface Size {
  width: number;
  height: number;
}

/** A rectangle by its top left corner. */
export interface Box extends Size {
  x: number;
  y: number;
}

export const box = (x: number, y: number, width: number, height: number): Box => ({ x, y, width, height });
