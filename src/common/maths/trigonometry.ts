/**
 * Converts an angle to degrees, keeping its sign: `Math.PI` gives 180.
 */
export const radiansToDegrees = (radians: number) => (180 * radians) / Math.PI;
