/** Prints rows of cells. A negative width sets its column to the right. */
export const rowPrinter =
  (widths: readonly number[]) =>
  (...cells: string[]): void => {
    const padded = cells.map((cell, column) => {
      const width = widths[column] ?? 0;
      return width < 0 ? cell.padStart(-width) : cell.padEnd(width);
    });
    console.log(padded.join('  ').trimEnd());
  };
