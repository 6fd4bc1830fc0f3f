/** A line as two lists of numbers, which thousands of points need to be gone through quickly. */
export type Line = { x: Float64Array; y: Float64Array };

/**
 * The way that a line of even width is drawn, as many short pieces: it bends towards each of its points, and runs through
 * the middles between them. There are `steps` places for each point but the first and the last.
 */
export function flattenLine({ x, y }: Line, steps: number): Line {
  if (x.length < 3) return { x, y };
  const flatten = (values: Float64Array) => {
    const end = values.length - 1;
    const flat = new Float64Array((end - 1) * steps + 2);
    let from = values[0];
    let place = 0;
    for (let index = 1; index < end; index++) {
      const bend = values[index];
      const to = (bend + values[index + 1]) / 2;
      for (let step = 0; step < steps; step++) {
        const share = step / steps;
        flat[place++] = (1 - share) * ((1 - share) * from + 2 * share * bend) + share * share * to;
      }
      from = to;
    }
    flat[place] = from;
    flat[place + 1] = values[end];
    return flat;
  };
  return { x: flatten(x), y: flatten(y) };
}

export const toLine = (points: readonly (readonly number[])[]): Line => ({
  x: Float64Array.from(points, ([x]) => x),
  y: Float64Array.from(points, ([, y]) => y),
});
