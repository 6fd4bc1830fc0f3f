import { line, place, type Shape } from '../../icons/drawing.ts';
import { glyphs } from '../../icons/glyphs.ts';
import { circle, rect, rows } from '../../icons/paths.ts';
import { type Letter, setLetters } from './letters.ts';

export const PAINTS = {
  blue: '#2F63F7',
  green: '#4EB85A',
  grey: '#A3A7AE',
  ink: '#323B4A',
  lime: '#7CD651',
  olive: '#A0C747',
  orange: '#FF9329',
  pink: '#FF6DD4',
  purple: '#AF72FF',
  red: '#FF4D4D',
  rust: '#F4511C',
  sky: '#47B9FF',
  slate: '#48505E',
  yellow: '#FFC92D',
};

/** What tells one kind of file from another. `darkInk` is absent where the ink suits both themes. */
export type Mark = { ink?: string; darkInk?: string; shapes: Shape[] };

export const coloured = (ink: string, ...shapes: Shape[]): Mark => ({ ink, shapes });
export const neutral = (ink: string, ...shapes: Shape[]): Mark => ({ ink, darkInk: '#F2F2F2', shapes });

const initials = (...letters: Letter[]) =>
  setLetters(letters, { centre: 16, baseline: 28.25, scale: 1, strokeWidth: 1.5 });

const extension = (...letters: Letter[]) =>
  setLetters(letters, { centre: 16, baseline: 27.35, scale: 0.86, strokeWidth: 1.3 });

const glyph = (path: string, scale: number) => place(line(path), 16, 25, scale);
const painted = (stroke: string, path: string) => ({ ...line(path), stroke });

const { blue, green, grey, ink, lime, olive, orange, pink, purple, red, rust, sky, slate, yellow } = PAINTS;

/** The marks are drawn where they stand on the page of 32 by 40, around (16, 25). */
export const marks = {
  'file-3d': neutral(grey, line('M16 17.75l6.25 3.5v7.5L16 32.25l-6.25-3.5v-7.5zM10 21.5l6 3.4 6-3.4M16 25v7')),
  'file-acrobat': coloured(red, ...extension('P', 'D', 'F')),
  'file-aftereffects': coloured(purple, ...initials('A', 'e')),
  'file-apple-movie': coloured(blue, line(`${rect(8.75, 18.75, 14.5, 12.5, 2)}M12.25 19v12M19.75 19v12M9 25h14`)),
  'file-audio': coloured(
    pink,
    line(`M13.75 29.25v-9.5l8-1.5v9.5${circle(11.5, 29.25, 2.25)}${circle(19.5, 27.75, 2.25)}`),
  ),
  'file-axure': coloured(
    sky,
    line('M9.75 18.75 15.75 25l-6 6.25'),
    painted(lime, 'M18.75 22.1l3.2-3.35'),
    painted(pink, 'M18.75 27.9l3.2 3.35'),
  ),
  'file-code': neutral(slate, glyph(glyphs.code, 1)),
  'file-design': neutral(
    slate,
    line(`M11.75 29.5c0-5.5 3-9 8.5-9${rect(8.25, 28.75, 4, 4, 0.5)}${rect(19.75, 17.75, 4, 4, 0.5)}`),
  ),
  'file-document': neutral(
    slate,
    line(`M8.75 20.25v-1.5h7v1.5M12.25 19v7.25M10.75 26.25h3${rows(18.75, 22.25, 4, [4.5, 4.5])}M8.75 30.25h14.5`),
  ),
  'file-dreamweaver': coloured(lime, ...initials('D', 'w')),
  'file-email': coloured(grey, line(`${rect(8.75, 19.75, 14.5, 10.5, 2)}M9.5 20.75 16 26l6.5-5.25`)),
  'file-excel': coloured(lime, ...initials('X')),
  'file-experience-design': coloured(pink, ...initials('X', 'd')),
  'file-file': { shapes: [] },
  'file-font': neutral(ink, ...initials('A', 'a')),
  'file-html': coloured(sky, glyph(glyphs.globe, 0.85)),
  'file-illustrator': coloured(orange, ...initials('A', 'i')),
  'file-image': coloured(green, line('M8 31.25l5-8.5 4 6 2.75-3L24 31.25z'), painted(yellow, circle(19.5, 20.5, 1.75))),
  'file-indesign': coloured(red, ...initials('I', 'd')),
  'file-keynote': coloured(
    sky,
    line(
      'M10.9 18.75h10.2a1 1 0 0 1 1 .85l.95 6.5a1 1 0 0 1-1 1.15H9.95a1 1 0 0 1-1-1.15l.95-6.5a1 1 0 0 1 1-.85zM16 27.5v3.75M12 31.25h8',
    ),
  ),
  'file-lightroom': coloured(green, ...initials('L', 'r')),
  'file-movie': coloured(blue, line('M11 20l10 5-10 5z')),
  'file-muse': coloured(olive, ...initials('M', 'u')),
  'file-numbers': coloured(green, line('M9.25 31.25v-6.5h4.5v-6h4.5v4h4.5v8.5zM13.75 25v6M18.25 23v8')),
  'file-otf': neutral(ink, ...extension('o', 't', 'f')),
  'file-pages': coloured(orange, glyph(glyphs.pencil, 0.93)),
  'file-photoshop': coloured(blue, ...initials('P', 's')),
  'file-plaintext': neutral(ink, ...extension('t', 'x', 't')),
  'file-ppt': coloured(rust, ...initials('P')),
  'file-premiere': coloured(purple, ...initials('P', 'r')),
  'file-raw-image': coloured(green, glyph(glyphs.camera, 0.9)),
  'file-rtf': neutral(ink, ...extension('r', 't', 'f')),
  'file-sketch': coloured(orange, line('M12 18.75h8l3 4.5L16 31l-7-7.75zM9.5 23.25h13')),
  'file-svg': coloured(orange, ...extension('s', 'v', 'g')),
  'file-word': coloured(sky, ...initials('W')),
  'file-zip': neutral(ink, ...extension('z', 'i', 'p')),
} satisfies Record<string, Mark>;

export type FileIconName = keyof typeof marks;
