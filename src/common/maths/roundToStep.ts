/** Halves go up. Adding zero turns -0 into 0. */
export const roundToStep = (value: number, step = 1) => Math.round(value / step) * step + 0;

/** Halves go up as they are written, not as they are held: 1.005 gives 1.01. */
export const roundDecimal = (value: number, digits: number) =>
  Math.round(Number((value * 10 ** digits).toPrecision(12))) / 10 ** digits + 0;
