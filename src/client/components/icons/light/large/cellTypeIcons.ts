/*
 * Draws the icons of the table cell types in 32 px boxes, as line glyphs or, for the progress bar,
 * as an outline with a filled part.
 */
import { drawing, line, lineIcon, solid } from '../../drawing.ts';
import { glyphs } from '../../glyphs.ts';
import { circle, rect } from '../../paths.ts';

/**
 * The glyph is drawn on a 20 px box and moved by 16 - 10 = 6 px to the middle. Paths can be joined
 * as text because each added part starts with its own "M".
 */
const cellType = (glyph: string, ink = '#48505E') => lineIcon(32, ink, glyph);

/**
 * The dark set finds these by the prefix "cell-type-", so a new name needs it to be repainted.
 */
export const cellTypeIcons = {
  'cell-type-auto': cellType(`${glyphs.square}M7 13.25l3-7 3 7M8 11.25h4`),
  'cell-type-checkbox': cellType(`${glyphs.square}M6.75 10.25l2.5 2.5 4-5.25`),
  'cell-type-currency': cellType(
    'M13.5 6.75c-.4-1.3-1.6-2-3.5-2s-3.4 1-3.4 2.5c0 3.6 7 1.6 7 5.4 0 1.6-1.5 2.6-3.6 2.6s-3.3-.8-3.7-2.1M10 2.75V4.5M10 15.5v1.75',
    '#4C596E',
  ),
  'cell-type-datetime': cellType(glyphs.calendar, '#323B4A'),
  'cell-type-number': cellType(
    'M1.5 7.75l1.75-1v6.5M6.75 8.25c.4-2.2 4-2 4 .25 0 1.5-2 2.6-4 4.75H11M14.25 6.75H18l-2.25 2.5c3.2-.2 3.2 4.1.25 4.1-.9 0-1.6-.35-2-1',
  ),
  'cell-type-percentage': cellType(`${circle(6, 6, 2)}${circle(14, 14, 2)}M4.5 15.5l11-11`),
  'cell-type-progress': drawing(32, '#48505E', line(rect(6.75, 12.75, 18.5, 6.5, 2.25)), solid(rect(7, 13, 11, 6, 1))),
  'cell-type-rating': cellType('M10 2l2.45 5.15 5.55.75-4.05 3.9 1 5.55L10 14.65l-4.95 2.7 1-5.55L2 7.9l5.55-.75z'),
  'cell-type-text': cellType(
    'M0 13.25l2.5-6.5 2.5 6.5M1 11.5h3M7.75 6.75v6.5h2.5a1.7 1.7 0 0 0 0-3.4H8h2a1.55 1.55 0 0 0 0-3.1zM19.75 7.6a3 3.3 0 1 0 0 4.8',
  ),
};
