// Grids of numbers, one for each pixel.

export interface Field {
  /**
   * Row by row: the value at (x, y) is at y * width + x.
   */
  values: Float32Array;
  width: number;
  height: number;
}

type LinePass = (values: Float32Array, start: number, stride: number, length: number) => void;

/**
 * Works in place, and the rows read what the columns left. That order is how two passes along
 * lines give a result in two dimensions.
 */
function overColumnsAndRows({ values, width, height }: Field, pass: LinePass): void {
  for (let x = 0; x < width; x++) pass(values, x, width, height);
  for (let y = 0; y < height; y++) pass(values, y * width, 1, width);
}

const LONGEST_LINE = 8192;
/**
 * Scratch space shared by the passes, so neither side of a field may be longer than LONGEST_LINE.
 */
const line = new Float64Array(LONGEST_LINE);
const apexes = new Int32Array(LONGEST_LINE);
const borders = new Float64Array(LONGEST_LINE + 1);

/** Felzenszwalb's exact transform: the lower envelope of one parabola for each pixel. */
const squaredDistances: LinePass = (values, start, stride, length) => {
  for (let at = 0; at < length; at++) line[at] = values[start + at * stride]!;
  let last = 0;
  apexes[0] = 0;
  borders[0] = -Infinity;
  borders[1] = Infinity;
  for (let at = 1; at < length; at++) {
    let crossing: number;
    do {
      const apex = apexes[last]!;
      // Where the new parabola drops below the last one kept. Heights 0 at pixel 0 and 9 at pixel
      // 1 cross at (9 + 1) / 2 = 5. A crossing at or before the last border means that the last
      // parabola is hidden, so it is dropped.
      crossing = (line[at]! - line[apex]! + at * at - apex * apex) / (at - apex) / 2;
    } while (crossing <= borders[last]! && --last > -1);
    apexes[++last] = at;
    borders[last] = crossing;
    borders[last + 1] = Infinity;
  }
  for (let at = 0, index = 0; at < length; at++) {
    while (borders[index + 1]! < at) index++;
    const apex = apexes[index]!;
    values[start + at * stride] = line[apex]! + (at - apex) * (at - apex);
  }
};

/** How far each painted pixel of a mask is from its edge. */
export function distancesInside({ data, width, height }: ImageData): Field {
  const values = new Float32Array(width * height);
  for (let index = 0; index < values.length; index++) {
    const cover = data[index * 4 + 3]! / 255;
    // Nearly full pixels start as far away; the others are the edge. A cover of 0.9 starts at 0.4
    // squared, which keeps part of the antialiasing. The picture's border does not count as an
    // edge.
    values[index] = cover > 0.98 ? 1e10 : Math.max(0, cover - 0.5) ** 2;
  }
  const field = { values, width, height };
  overColumnsAndRows(field, squaredDistances);
  for (let index = 0; index < values.length; index++) values[index] = Math.sqrt(values[index]!);
  return field;
}

/** A smoothed copy: running means, repeated until they are nearly a bell curve. */
export function smoothed(field: Field, radius: number, passes = 3): Field {
  const copy = { ...field, values: field.values.slice() };
  const mean: LinePass = (values, start, stride, length) => {
    for (let at = 0; at < length; at++) line[at] = values[start + at * stride]!;
    let sum = 0;
    // Starts before the line to fill the window. Values beyond the ends count as zero, so a line
    // of ones with radius 1 ends in 2/3.
    for (let at = -radius; at < length; at++) {
      if (at + radius < length) sum += line[at + radius]!;
      if (at > radius) sum -= line[at - radius - 1]!;
      if (at >= 0) values[start + at * stride] = sum / (2 * radius + 1);
    }
  };
  for (let pass = 0; pass < passes; pass++) overColumnsAndRows(copy, mean);
  return copy;
}
