/*
 * Sets short labels from letters drawn as lines. The table gives each letter its width and path,
 * and `setLetters` walks along the row, giving each letter a transform that puts it in its place.
 */
import { line, type Shape } from '../../icons/drawing.ts';
import { dot } from '../../icons/paths.ts';

// Letters are lines like every other icon, so they need no font. Each starts at x 0 and stands on y 0; capitals are
// 8.5 high, small letters 6.

const bowl = 'M0-3a2.5 3 0 0 1 5 0a2.5 3 0 0 1-5 0z';

/**
 * Width first, then path. `I` and `i` are a single upright with width 0, so the gap alone keeps
 * them from their neighbours.
 */
const LETTERS = {
  A: [7, 'M0 0 3.5-8.5 7 0M1.1-2.5h4.8'],
  D: [6.5, 'M0 0v-8.5h2.4a4.1 4.25 0 0 1 0 8.5z'],
  F: [4.5, 'M0 0v-8.5h4.5M0-4h4'],
  I: [0, 'M0 0v-8.5'],
  L: [4.5, 'M0-8.5V0h4.5'],
  M: [8, 'M0 0v-8.5l4 7.5 4-7.5V0'],
  P: [5.5, 'M0 0v-8.5h3a2.5 2.5 0 0 1 0 5H0'],
  W: [11.5, 'M0-8.5 2.6 0l3.15-8.25L8.9 0l2.6-8.5'],
  X: [6.5, 'M0-8.5 6.5 0M6.5-8.5 0 0'],
  a: [5, `${bowl}M5-6v6`],
  d: [5, `${bowl}M5-8.5V0`],
  e: [5, 'M0-3h5a2.5 3 0 0 0-5 0c0 3.2 3.2 3.6 4.6 2.2'],
  f: [3.5, 'M1.1 0v-7a1.6 1.6 0 0 1 1.6-1.6h.8M-.3-5.5h3.6'],
  g: [5, `${bowl}M5-6V.5c0 2.6-3.3 2.8-4.5 1.6`],
  i: [0, `M0 0v-5.75${dot(0, -8.5, 0.1)}`],
  o: [5, bowl],
  p: [5, `${bowl}M0-6v8.75`],
  r: [3, 'M0-6v6M0-3.2C0-5 1.3-6 3-6'],
  s: [4.5, 'M4.2-5.2C3.2-6.5.2-6.3.2-4.5c0 2 4.2 1 4.2 3C4.4.3 1 .6 0-.9'],
  t: [3.5, 'M1.1-8v6.5A1.5 1.5 0 0 0 2.6 0h.7M-.3-5.75h3.6'],
  u: [4.5, 'M0-6v3.75a2.25 2.25 0 0 0 4.5 0M4.5-6v6'],
  v: [5, 'M0-6l2.5 6L5-6'],
  w: [8, 'M0-6l1.9 6L4-5.75 6.1 0 8-6'],
  x: [4.5, 'M0-6l4.5 6M4.5-6 0 0'],
  z: [4.5, 'M0-6h4.5L0 0h4.5'],
} as const;

export type Letter = keyof typeof LETTERS;

type Setting = { centre: number; baseline: number; scale: number; strokeWidth: number };

/**
 * Measured in the letters' own units, so it shrinks and grows with `scale`.
 */
const GAP = 3;

/** A row of letters, centred. */
export function setLetters(letters: Letter[], { centre, baseline, scale, strokeWidth }: Setting): Shape[] {
  // Starting at -GAP cancels the gap counted after the last letter. P, D and F give 5.5 + 3 + 6.5
  // + 3 + 4.5 = 22.5, so they start at -11.25, -2.75 and 6.75, and the row ends at 11.25.
  const rowWidth = letters.reduce((sum, letter) => sum + LETTERS[letter][0] + GAP, -GAP);
  let x = -rowWidth / 2;

  return letters.map((letter) => {
    const [width, path] = LETTERS[letter];
    // Applied from right to left: along the row, then scaled, then moved to the centre and
    // baseline.
    const transform = `translate(${centre} ${baseline}) scale(${scale}) translate(${x})`;
    x += width + GAP;
    // Divided by `scale` because the transform multiplies it again, so letters of any size get the
    // width asked for.
    return line(path, strokeWidth / scale, { transform });
  });
}
