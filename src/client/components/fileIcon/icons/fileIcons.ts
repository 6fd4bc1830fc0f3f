/*
 * Builds the index of all file pictures once, when the module loads. `drawAll` takes the marks of
 * one style, makes each in both themes and files it under its key, such as
 * "outlined/dark/file-zip". What differs between styles is the `arrange` function: it puts a page
 * behind the mark, enlarges the mark or frames it. A kind left out of a style has no key there.
 */
import { drawing, type IconSetIndex, line, type Shape, type Size, solid } from '../../icons/drawing.ts';
import { circle, rect, rows } from '../../icons/paths.ts';
import { type FileIconStyle, type FileIconTheme, getFileIconKey } from '../fileIconUtils.ts';
import { type Letter, setLetters } from './letters.ts';
import { coloured, type FileIconName, type Mark, marks, neutral, PAINTS } from './marks.ts';

const THEMES: FileIconTheme[] = ['light', 'dark'];

const PAGE_PAINTS = { light: '#E8E9EB', dark: '#4D4D4D' };
const MINI_FRAME_PAINTS = { light: '#A3A7AE', dark: 'gray' };

/**
 * Runs from .75 to 31.25 across and to 39.25 down, which leaves .75 on every side of the 32 by 40
 * box for the width of the line.
 */
const PAGE = 'M23 .75H.75v38.5h30.5V9zM23 1v7a1 1 0 0 0 1 1h7';
const MINI_PAGE =
  'M10 .65H3.3A1.15 1.15 0 0 0 2.15 1.8v12.4a1.15 1.15 0 0 0 1.15 1.15h9.4a1.15 1.15 0 0 0 1.15-1.15V4.3zM9.65 .9v3.7h4';
const MINI_LINE_WIDTH = 1.3;

/**
 * `satisfies` has the compiler check the names, while the set takes any string, as
 * `Object.entries` gives no narrower type.
 */
const WITHOUT_LARGE = new Set<string>(['file-apple-movie', 'file-otf'] satisfies FileIconName[]);

const miniLetter = (letter: Letter, scale: number) =>
  setLetters([letter], { centre: 8, baseline: 11.5, scale, strokeWidth: 1 });

/** At 16 px the marks of the page would be a blur, so these have their own. */
const miniMarks = {
  'file-acrobat': coloured(PAINTS.red, solid(rect(1, 8, 7, 4, 1))),
  'file-image': coloured(
    PAINTS.green,
    line('M1.3 12.8l4.2-4 3.8 3.15 2.2-1.9 3.2 2.75', MINI_LINE_WIDTH),
    line(circle(11.2, 5.8, 1.53), MINI_LINE_WIDTH, { stroke: PAINTS.yellow }),
  ),
  'file-plaintext': neutral(PAINTS.ink, line(rows(5.5, 7.5, 2, [5, 5, 5]), 1)),
  'file-word': coloured(PAINTS.sky, ...miniLetter('W', 0.46)),
  'file-zip': neutral(PAINTS.ink, ...miniLetter('z', 0.62)),
} satisfies Partial<Record<FileIconName, Mark>>;

/** Scales a mark from the page to the large box; its lines grow with it. */
const enlarged = (shape: Shape): Shape => ({
  ...shape,
  transform: `translate(0 -14) scale(1.75) ${shape.transform ?? ''}`.trim(),
});

/**
 * The order of the array is the order of painting: what comes later covers what came before.
 */
function framedMini(shapes: Shape[], theme: FileIconTheme, name: string) {
  const frame = (path: string) => line(path, MINI_LINE_WIDTH, { stroke: MINI_FRAME_PAINTS[theme] });
  // A picture's hills end under their frame, while a label lies over the edge of its page.
  return name === 'file-image' ? [...shapes, frame(rect(0.65, 1.65, 14.7, 12.7, 2))] : [frame(MINI_PAGE), ...shapes];
}

function drawAll(
  style: FileIconStyle,
  size: Size,
  kinds: [string, Mark][],
  arrange: (shapes: Shape[], theme: FileIconTheme, name: string) => Shape[],
): IconSetIndex {
  // `darkInk` falls back to `ink`, so a mark that names one colour keeps it in both themes.
  const pictures = kinds.flatMap(([name, { ink, darkInk = ink, shapes }]) =>
    THEMES.map((theme) => [
      getFileIconKey(name, style, theme),
      drawing(size, theme === 'dark' ? darkInk : ink, ...arrange(shapes, theme, name)),
    ]),
  );
  return Object.fromEntries(pictures);
}

const allKinds = Object.entries(marks);
const largeKinds = allKinds.filter(([name]) => !WITHOUT_LARGE.has(name));

/**
 * Large pictures have no page, only the mark. Scaled by 1.75 and moved up by 14, the page's height
 * from 8 to 40 fills the box from 0 to 56, so a mark that reaches above 8 would be cut off.
 */
export const fileIcons: IconSetIndex = {
  ...drawAll('outlined', [32, 40], allKinds, (shapes, theme) => [
    { ...line(PAGE), stroke: PAGE_PAINTS[theme] },
    ...shapes,
  ]),
  ...drawAll('large', 56, largeKinds, (shapes) => shapes.map(enlarged)),
  ...drawAll('mini', 16, Object.entries(miniMarks), framedMini),
};
