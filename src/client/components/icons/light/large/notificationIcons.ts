import { drawing, INK, line, place, solid } from '../../drawing.ts';
import { glyphs } from '../../glyphs.ts';
import { bubble, circle, rect, rows } from '../../paths.ts';

import { boardSquares } from './elementIcons.ts';
import { chip, framed, page, table, tasks } from './miniElementIcons.ts';

const TEXT = '#767C86';

const rim = (fill = '#FFF') => solid(circle(8, 8, 8), fill);
const badgeDisc = (fill: string) => solid(circle(8, 8, 7), fill);
const smallGlyph = (glyph: string, scale: number) => place(line(glyph, 1.25), 8, 8, scale);

/** A glyph that keeps clear of the avatar behind it. */
const haloed = (halo: string, glyph: string) => drawing(16, TEXT, solid(halo, '#FFF'), smallGlyph(glyph, 0.76));

/** Two sheets, the purple one in front. */
export const templateSheets = (start: number, side: number, shift: number, fill: string, stroke: string) => [
  solid(rect(start, start, side, side, 2), fill, { stroke }),
  solid(rect(start + shift, start + shift, side, side, 2), '#B57FE5', { stroke: '#000', strokeOpacity: 0.2 }),
];

const taskBadge = drawing(
  16,
  '#FFF',
  solid(rect(0, 0, 16, 16, 3), '#FFF'),
  solid(rect(1, 1, 14, 14, 2), '#A3A7AE'),
  place(line(glyphs.tick), 8, 8, 0.6),
);

export const notificationIcons = {
  'notification-board': drawing(
    16,
    '#FFF',
    solid(rect(0, 0, 16, 16, 4), '#FFF'),
    solid(rect(1, 1, 14, 14, 3), '#5882F8'),
    ...boardSquares(4.5, 3, 1),
  ),
  'notification-card': drawing(16, TEXT, ...framed(0, 2, 16, 12), line(rows(3.5, 5.5, 2, [9, 9, 7]), 1)),
  'notification-color_swatch': drawing(
    16,
    undefined,
    ...chip(5, 4, '#276E7F', '#318295'),
    ...chip(1, 0, '#C54867', '#E15678'),
  ),
  'notification-column': drawing(
    16,
    TEXT,
    ...framed(1, 0, 14, 16),
    solid(rect(3, 4, 10, 4.5) + rect(3, 9.5, 10, 4.5), '#D1D3D6'),
    line('M4.5 2.5h7', 1),
  ),
  'notification-comment': drawing(
    16,
    '#5882F8',
    solid(bubble(0.5, 1.5, 15, 11, 2.5), '#EAEFFE', { stroke: '#C1D0FC' }),
    line(rows(3.5, 4.5, 2, [9, 9, 7]), 1),
  ),
  'notification-document': drawing(16, TEXT, ...page(2, 1), line(rows(5.5, 8.5, 2, [5, 5]), 1)),
  'notification-file': haloed('M4 0h6l5 5v8a3 3 0 0 1-3 3H4a3 3 0 0 1-3-3V3a3 3 0 0 1 3-3z', glyphs.page),
  'notification-image': haloed(rect(0, 0, 16, 16, 3), glyphs.image),
  'notification-line': haloed(rect(0, 0, 16, 16, 3), 'M4 16 16 4M8.5 4H16v7.5'),
  'notification-link': haloed(circle(8, 8, 8), glyphs.link),
  'notification-live': drawing(14, '#2F63F7', solid(circle(7, 7, 6), INK, { stroke: '#FFF', strokeWidth: 2 })),
  'notification-mention': drawing(
    16,
    '#2F63F7',
    rim('#C1D0FC'),
    badgeDisc('#EAEFFE'),
    line(`${circle(8, 8, 1.9)}M9.9 6v2.75a1.3 1.3 0 0 0 2.6 0V8a4.5 4.5 0 1 0-2 3.75`, 1),
  ),
  'notification-new-template': drawing(18, undefined, ...templateSheets(0.5, 12, 5, '#D5D5D5', '#B8B8B8')),
  'notification-reaction': drawing(16, TEXT, rim(), smallGlyph(glyphs.smile, 0.86)),
  'notification-reminder-clock': drawing(16, TEXT, rim(), smallGlyph(glyphs.clock, 0.86)),
  'notification-share': drawing(
    16,
    '#FFF',
    rim(),
    badgeDisc('#5F6672'),
    solid(`${circle(8, 5.75, 1.9)}M4.25 11.5c0-2 1.5-3 3.75-3s3.75 1 3.75 3z`),
  ),
  'notification-sketch': drawing(16, TEXT, ...framed(0, 2, 16, 12), place(line(glyphs.scribble, 1), 8, 8, 0.68)),
  'notification-table': { ...drawing(16, undefined, ...table(0, 0)), viewBox: '0 0 16 12' },
  'notification-task': drawing(16, TEXT, ...framed(0, 2, 16, 12), tasks(0, 2)),
  'notification-task-checked': taskBadge,
  'notification-task-update': taskBadge,
  'notification-template': drawing(16, undefined, ...templateSheets(1.5, 10, 3, '#BFBFBF', '#9C9C9C')),
  'notification-unshare': drawing(16, '#E50C0C', rim(), line(`${circle(8, 8, 7)}M3.25 3.25l9.5 9.5`, 2)),
  'notification-unshare-board': drawing(
    34,
    '#FFF',
    solid(rect(8, 8, 8, 18, 1.5) + rect(18, 8, 8, 8, 1.5) + rect(18, 18, 8, 8, 1.5)),
  ),
  'notification-viewed': drawing(16, '#FFF', rim(), badgeDisc('#4EB85A'), place(line(glyphs.tick), 8, 8, 0.55)),
  'old-notification-template': drawing(
    50,
    undefined,
    solid(rect(0.5, 0.5, 49, 49, 5), '#FFF', { stroke: '#C6C6C6' }),
    ...templateSheets(11.5, 18, 9, '#D5D5D5', '#C6C6C6'),
  ),
};
