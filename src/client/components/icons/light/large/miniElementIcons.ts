import { type Drawing, drawing, line, place, type Shape, solid } from '../../drawing.ts';
import { glyphs } from '../../glyphs.ts';
import { bubble, circle, rect, rows } from '../../paths.ts';

import { boardSquares } from './elementIcons.ts';

const TEXT = '#767C86';

/** A white face inside a grey edge of one pixel. */
export const framed = (x: number, y: number, width: number, height: number) => [
  solid(rect(x, y, width, height, 1), '#CCC'),
  solid(rect(x + 1, y + 1, width - 2, height - 2), '#FFF'),
];

/** A paint chip of 10 by 12. */
export const chip = (x: number, y: number, edge: string, face: string) => [
  ...framed(x, y, 10, 12),
  solid(rect(x, y, 10, 8, [1, 0]), edge),
  solid(rect(x + 1, y + 1, 8, 7), face),
];

/** A table of 16 by 12. */
export const table = (x: number, y: number) => [
  ...framed(x, y, 16, 12),
  solid(rect(x + 1, y + 1, 14, 3), '#E6E6E6'),
  line(`M${x + 1} ${y + 7.5}h14M${x + 5.5} ${y + 1}v10M${x + 10.5} ${y + 1}v10`, 1, { stroke: '#CCC' }),
];

/** A page of 12 by 14 with a folded corner. */
export const page = (x: number, y: number) => [
  line(`M${x + 0.5} ${y + 0.5}h7.25l3.75 3.75v9.25h-11z`, 1, { stroke: '#CCC', fill: '#FFF' }),
  line(`M${x + 7.5} ${y + 1}v3.5h3.5`, 1, { stroke: '#CCC' }),
];

/** Two ticked lines for a card of 16 by 12. */
export const tasks = (x: number, y: number) =>
  line([4.5, 7.5].map((row) => `M${x + 3.5} ${y + row}l1 1 1.5-1.75M${x + 8.5} ${y + row}h4`).join(''), 1);

/** A picture and its selected form, which has a ring along `outline`. */
function mini<Kind extends string>(kind: Kind, ink: string, outline: string, ...shapes: Shape[]) {
  return {
    [`element-mini-${kind}`]: drawing(20, ink, ...shapes),
    [`element-mini-${kind}-selected`]: drawing(20, ink, ...shapes, line(outline, 2, { stroke: '#323B4A' })),
  } as Record<`element-mini-${Kind}${'' | '-selected'}`, Drawing>;
}

const card = framed(2, 4, 16, 12);
const cardOutline = rect(2, 4, 16, 12, 2);
const square = framed(3, 3, 14, 14);
const squareOutline = rect(3, 3, 14, 14, 2);
const pageOutline = 'M6 3h6l4 4v8a2 2 0 0 1-2 2H6a2 2 0 0 1-2-2V5a2 2 0 0 1 2-2z';
const text = line(rows(5.5, 7.5, 2, [9, 9, 7]), 1);

export const miniElementIcons = {
  ...mini(
    'board',
    '#FFF',
    rect(2, 2, 16, 16, 4),
    solid(rect(3, 3, 14, 14, 3), '#5882F8'),
    ...boardSquares(6.5, 3, 1, []),
  ),
  ...mini('card', TEXT, cardOutline, ...card, text),
  ...mini(
    'color-swatch',
    TEXT,
    'M3 2h10v4h4v12H7v-4H3z',
    ...chip(7, 6, '#1E7D9F', '#16A0E5'),
    ...chip(3, 2, '#D6223E', '#F02848'),
  ),
  ...mini(
    'column',
    TEXT,
    rect(3, 2, 14, 16, 1),
    ...framed(3, 2, 14, 16),
    solid(rect(5, 6, 10, 4.5) + rect(5, 11.5, 10, 4.5), '#D1D3D6'),
    line('M6.5 4.5h7', 1),
  ),
  ...mini('comment-thread', '#5882F8', bubble(1, 3, 18, 13, 2.75), solid(bubble(2, 4, 16, 11, 2.4), '#D5DFFD'), text),
  ...mini('document', TEXT, pageOutline, ...page(4, 3), line(rows(7.5, 10.5, 2, [5, 5]), 1)),
  ...mini('file', TEXT, pageOutline, ...page(4, 3)),
  ...mini(
    'image',
    '#4EB85A',
    squareOutline,
    ...square,
    solid(rect(3, 3, 14, 10, [1, 0]), '#68C0E0'),
    solid(rect(4, 4, 12, 9), '#8AE0FF'),
    solid('M4 11l3.5-3.5 3.75 3.75L13.5 9l2.5 2.5V13H4z'),
    solid(circle(13.5, 6.5, 1.5), '#FFFCE6'),
  ),
  ...mini('link', '#5F6672', squareOutline, ...square, place(line(glyphs.link, 1), 10, 10, 0.58)),
  ...mini('sketch', TEXT, cardOutline, ...card, place(line(glyphs.scribble, 1), 10, 10, 0.68)),
  ...mini('table', TEXT, cardOutline, ...table(2, 4)),
  ...mini('task-list', TEXT, cardOutline, ...card, tasks(2, 4)),
};
