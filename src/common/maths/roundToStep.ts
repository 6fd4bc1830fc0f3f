/** Halves go up. Adding zero turns -0 into 0. */
export const roundToStep = (value: number, step = 1) => Math.round(value / step) * step + 0;
