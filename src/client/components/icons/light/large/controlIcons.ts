import { drawing, line, lineIcon, place, type Size, solid } from '../../drawing.ts';
import { glyphs } from '../../glyphs.ts';
import { circle, rect, rows } from '../../paths.ts';

const assistant = (size: number, glyph: string, scale = 0.8) => lineIcon(size, '#2F63F7', glyph, scale, 1);
/** A star with four points, `reach` from its centre. */
const spark = (x: number, y: number, reach: number) =>
  `M${x} ${y - reach}q0 ${reach} ${reach} ${reach}q${-reach} 0 ${-reach} ${reach}q0 ${-reach} ${-reach} ${-reach}q${reach} 0 ${reach} ${-reach}z`;
const stepper = (arrow: string) => drawing([11, 10], '#323B4A', solid(rect(0, 0, 11, 10, 2), '#D8D8D8'), solid(arrow));

const checkboxTile = solid(rect(0, 0, 16, 16, 2), '#CBCED2');
const checkboxTick = line('M4 8l3 3 5-5', 2);
const checkboxBorder = line(rect(0.5, 0.5, 15, 15, 2), 1, { stroke: '#333D4E' });

/** A tick that keeps clear of what lies behind it. */
export const haloedTick = (size: Size, d: string) =>
  drawing(
    size,
    '#B5B5B5',
    line(d, 6, { stroke: '#FFF', className: 'checkbox-tick-border' }),
    line(d, 2, { className: 'checkbox-tick-path' }),
  );

const HUES = [
  '#C7ED03',
  '#FFFB06',
  '#FEB800',
  '#FF7E02',
  '#FE0101',
  '#B7123B',
  '#D521C2',
  '#9B28B4',
  '#491FA9',
  '#0246FF',
  '#0098D0',
  '#15B42A',
];
const hueSegments = HUES.map((hue, index) =>
  solid('M12 1a11 11 0 0 1 5.5 1.47l-2 3.47A7 7 0 0 0 12 5z', hue, { transform: `rotate(${index * 30} 12 12)` }),
);

const chevronRight = line('M7.5 5l3 3-3 3');

export const controlIcons = {
  'ai-advance': assistant(16, 'M7.25 4l6 6-6 6'),
  'ai-assistant': drawing(32, '#2F63F7', solid(spark(13.5, 17.5, 9)), solid(spark(23.5, 8.5, 5))),
  'ai-auto': assistant(16, 'M11.5 1.5 3.75 11.25h5.5L8.5 18.5l7.75-9.75h-5.5z'),
  'ai-back': assistant(24, 'M12 4.5 6.5 10l5.5 5.5'),
  'ai-history': assistant(24, `${glyphs.turnLeft}M10 6v4l3 2`),
  'ai-refresh': assistant(16, glyphs.refresh),
  'ai-submit': assistant(16, glyphs.arrowRight),
  'block-style-tick': lineIcon(16, '#323B4A', glyphs.tick, 0.85, 1.75),
  'button-toggle-down': stepper('M3 3h5L5.5 7z'),
  'button-toggle-top': stepper('M3 7h5L5.5 3z'),
  'checkbox-animated': drawing(
    16,
    '#FFF',
    { ...checkboxTile, className: 'fill' },
    { ...checkboxTick, className: 'tick' },
    { ...checkboxBorder, className: 'border' },
  ),
  'checkbox-checked': drawing(16, '#FFF', checkboxTile, checkboxTick),
  'checkbox-tick': haloedTick([22, 18], 'M4 10l4 4L18 4'),
  'checkbox-unchecked': drawing(16, undefined, { ...checkboxBorder, fill: '#FFF' }),
  'chevron-left': drawing([6, 10], '#777', line('M4.75 1l-4 4 4 4', 1.25)),
  'chevron-left-large': drawing([9.551, 16.963], '#000', line('M8.7.8 1 8.48l7.7 7.68', 1.5, { opacity: 0.85 })),
  'chevron-right': drawing(16, '#323B4A', chevronRight),
  'chevron-right-large': drawing(24, '#FFF', line('M8.75 5l7 7-7 7')),
  'chevron-right-orange': drawing(16, '#F4511C', chevronRight),
  clock: lineIcon(24, '#A3A7AE', glyphs.clock),
  'close-x': lineIcon(11, '#777', glyphs.cross, 0.9),
  'close-x-small': lineIcon(9, '#FFF', glyphs.cross, 0.65),
  'color-wheel': drawing(24, undefined, ...hueSegments),
  'column-collapse': drawing(16, '#1B2536', line('M4.5 8.5h7', 1, { opacity: 0.3 })),
  'column-expand': drawing(16, '#A3A7AE', solid('M8 4l3 3H5zM5 9h6l-3 3z')),
  'drawing-editor-redo': lineIcon(16, '#48505E', glyphs.redo),
  'drawing-editor-tool-erase': lineIcon([19, 18], '#48505E', glyphs.eraser),
  'drawing-editor-tool-select': drawing(
    [12, 18],
    '#48505E',
    line('M1 1.25V14l3.25-2.75 2.25 5.5 2.25-1-2.25-5.25H11z'),
  ),
  'drawing-editor-undo': lineIcon(16, '#48505E', glyphs.undo),
  'drawing-input-apple-pencil': lineIcon(24, '#48505E', glyphs.pencil),
  'dropdown-arrow': drawing(24, '#A3A7AE', line('M9 10.75l3 3 3-3')),
  minus: drawing(16, '#323B4A', line('M3 8h10')),
  plus: drawing(16, '#323B4A', line('M3 8h10M8 3v10')),
  'quick-line-arrow': drawing(10, '#323B4A', line('M2 8l6-6M3.25 1.75h5v5')),
  'quick-line-circle': drawing(16, '#FFF', solid(circle(8, 8, 8))),
  'reaction-add': lineIcon(16, '#A3A7AE', glyphs.smileAdd, 0.85, 1.25),
  'reminder-bell': lineIcon(24, '#A3A7AE', glyphs.bell),
  'reminder-bell-mini': lineIcon(12, '#45971D', glyphs.bell, 0.68, 1),
  'search-clear': drawing(20, '#FFF', solid(circle(10, 10, 10), '#6F6F72'), place(line(glyphs.cross), 10, 10, 0.65)),
  'search-magnifying-glass': lineIcon(24, '#BBBEC3', glyphs.search, 0.9),
  'task-drag': drawing(16, '#A3A7AE', line(rows(3.5, 4.5, 3, [9, 9, 9]), 1)),
  'task-trash': lineIcon(16, '#A3A7AE', glyphs.bin, 0.8, 1),
  'toast-dismiss': lineIcon(20, '#1A1A1A', glyphs.cross, 0.85),
};
