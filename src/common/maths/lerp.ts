/** The ratio is the share of `a`: 1 gives `a`, 0 gives `b`. */
export const lerp = (ratio: number, a: number, b: number) => (a - b) * ratio + b;
