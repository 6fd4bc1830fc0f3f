import { drawing, line, lineIcon, place, type Shape, solid } from '../../drawing.ts';
import { glyphs } from '../../glyphs.ts';
import { bubble, circle, rect, rows } from '../../paths.ts';

const disc = (size: number, fill: string, ...glyph: Shape[]) =>
  drawing(size, '#FFF', solid(circle(size / 2, size / 2, size / 2), fill), ...glyph);

const errorCross = (size: number) =>
  disc(size, '#E60B0B', place(line(glyphs.cross, size / 10), size / 2, size / 2, size / 28));

const padlock = (ink: string) =>
  drawing(16, ink, solid(rect(3, 6, 10, 8, 1.5)), line('M5.25 6.5V4.75a2.75 2.75 0 0 1 5.5 0V6.5'));

const boardMark = (glyph: string) => lineIcon(16, '#333', glyph, 0.8);

const shortcutArrow = 'M13 3v7l-2.2-2.2C8 10 6.3 12 6 15c-2.3-3.8-.8-7.3 2.2-9.8L6 3z';

export const statusIcons = {
  'board-access-denied': boardMark(`${circle(10, 10, 8)}M4.4 4.4l11.2 11.2`),
  'board-link': drawing([13, 10], '#FFF', solid('M8 0l5 4.9-5 4.9V7C4.5 7 2 7.8 0 10c.6-4 3-6.7 8-7.2z')),
  'board-password-protected': boardMark(glyphs.lock),
  'board-published': boardMark(glyphs.eye),
  'board-shared-users': boardMark(
    `${circle(7.5, 6.5, 3)}M2 17c0-3.2 2.2-4.8 5.5-4.8S13 13.8 13 17M13 3.7a3 3 0 0 1 0 5.6M15.2 12.6c1.8.7 2.8 2.1 2.8 4.4`,
  ),
  'board-shortcut': drawing(16, '#333', line(shortcutArrow, 2, { stroke: '#FFF' }), solid(shortcutArrow)),
  'board-status-feedback': drawing(
    20,
    '#F4F7FE',
    solid(bubble(2.5, 4, 15, 11, 2.5), '#2F63F7'),
    line(rows(6, 7.6, 3.25, [8, 6]), 1.25),
  ),
  'board-status-read-only': padlock('#5F6672'),
  'board-template': drawing([10, 9], '#FFF', solid(rect(0, 0, 10, 9, 1) + rect(1, 3, 8, 5))),
  clone: lineIcon(16, '#1B2536', glyphs.copies, 0.9, 1),
  'clone-outlined': disc(16, '#1B2536', solid(rect(6.5, 6.5, 5.5, 5.5, 1)), line('M4.6 9V5.6a1 1 0 0 1 1-1H9', 1.25)),
  'cross-large': errorCross(40),
  'cross-small': errorCross(20),
  'error-alert-round': disc(16, '#FF8D22', line('M8 4.5v4M8 11.75h0', 2)),
  // This tick has no ink of its own: it takes the colour of the text that it stands in.
  'feature-tick': drawing([16, 12], undefined, line('M1.5 6.5l4 4 9-9', 2)),
  graph: drawing(16, '#A3A7AE', solid(rect(2, 4, 3, 9, 0.5) + rect(6, 6, 3, 7, 0.5) + rect(10, 2, 3, 11, 0.5))),
  'green-tick': disc(16, '#4EB85A', place(line(glyphs.tick), 8, 8, 0.6)),
  'green-tick-empty': drawing(16, '#999', line(circle(8, 8, 7), 1)),
  lock: padlock('#323B4A'),
  'payment-person': lineIcon(16, '#333', glyphs.person, 0.85),
  present: drawing(
    16,
    '#777',
    line(
      `${rect(1.5, 5.5, 13, 3, 0.5)}M2.5 8.5v6h11v-6M8 5.5v9M8 5.5C7 1 3.5 1 3.75 3.5 3.9 5 6 5.5 8 5.5c2 0 4.1-.5 4.25-2C12.5 1 9 1 8 5.5`,
      1,
    ),
  ),
  tick: drawing([22, 19], '#B5B5B5', line('M2.5 10.5 8 16 19.5 3', 2, { className: 'tick-line' })),
  'tick-green': lineIcon(16, '#4EB85A', glyphs.tick, 0.85, 1.75),
};
