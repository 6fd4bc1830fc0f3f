// Path data of the plain forms. Two of them joined with `+` are one path.

/** A rectangle; `radius` is one for all corners, or one for the top and one for the bottom corners. */
export function rect(x: number, y: number, width: number, height: number, radius: number | [number, number] = 0) {
  const [top, bottom] = typeof radius === 'number' ? [radius, radius] : radius;
  const corner = (r: number, dx: number, dy: number) => (r ? `a${r} ${r} 0 0 1 ${dx * r} ${dy * r}` : '');
  return (
    `M${x + top} ${y}H${x + width - top}${corner(top, 1, 1)}V${y + height - bottom}${corner(bottom, -1, 1)}` +
    `H${x + bottom}${corner(bottom, -1, -1)}V${y + top}${corner(top, 1, -1)}z`
  );
}

export const circle = (x: number, y: number, r: number) =>
  `M${x - r} ${y}a${r} ${r} 0 1 1 ${2 * r} 0a${r} ${r} 0 1 1 ${-2 * r} 0z`;

/** A point that, stroked, is bolder than a line. Its centre is marked too: so small a circle alone is drawn hollow. */
export const dot = (x: number, y: number, r = 0.25) => `${circle(x, y, r)}M${x} ${y}h0`;

/** Level lines that start at `x`, one for each length, `gap` apart from `y` down. */
export const rows = (x: number, y: number, gap: number, lengths: number[]) =>
  lengths.map((length, index) => `M${x} ${y + index * gap}h${length}`).join('');

/** Upright lines centred on `y`, one for each height, 2.5 apart from `x` on. */
export const soundWave = (x: number, y: number, heights: number[]) =>
  heights.map((height, index) => `M${x + index * 2.5} ${y - height / 2}v${height}`).join('');

/** A speech bubble with a pointer under its middle. */
export function bubble(x: number, y: number, width: number, height: number, pointer: number) {
  const side = width / 2 - pointer - 2;
  return (
    `M${x + 2} ${y}h${width - 4}a2 2 0 0 1 2 2v${height - 4}a2 2 0 0 1-2 2h${-side}` +
    `l${-pointer} ${pointer} ${-pointer} ${-pointer}h${-side}a2 2 0 0 1-2-2V${y + 2}a2 2 0 0 1 2-2z`
  );
}
