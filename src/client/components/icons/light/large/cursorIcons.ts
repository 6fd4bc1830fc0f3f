import { drawing, INK, line, type Shape, type Size, solid } from '../../drawing.ts';

const SHADOW = '#323B4A4D';

const remoteCursor = (size: Size, outline: string, ...details: Shape[]) =>
  drawing(size, '#2F63F7', line(outline, 1.5, { fill: '#FFF', shadow: SHADOW }), ...details);

export const cursorIcons = {
  'comment-pin': drawing(
    [30, 35],
    '#2F63F7',
    solid('M15 29.55l-7.78-7.77a11 11 0 1 1 15.56 0z', INK, { stroke: '#FFF', strokeWidth: 2, shadow: SHADOW }),
  ),
  'cursor-remote-eraser': remoteCursor(
    24,
    'M8 20.25l-3.8-3.8a1.5 1.5 0 0 1 0-2.1L14.35 4.2a1.5 1.5 0 0 1 2.1 0l4.1 4.1a1.5 1.5 0 0 1 0 2.1l-9.85 9.85z',
    line('M8 10.75 14 16.75'),
  ),
  'cursor-remote-pen': remoteCursor(
    24,
    'M4 20.25l1.2-5L16.1 4.4a2.65 2.65 0 0 1 3.75 3.75L9 19.05z',
    line('M14.25 6.5l3.5 3.5'),
    solid('M4 20.25l1.2-5L9 19.05z'),
  ),
  // The pointer's tip is at 10, 12: the rest of the box is room for the shadow.
  'cursor-remote-select': remoteCursor([37, 43], 'M11 13l3.5 13 2.75-4.75 5.5-1.5z'),
  'icon-arrow': {
    ...drawing(
      37,
      '#F4511C',
      solid('M17 4l11.75 11.75h-7v15h-9.5v-15h-7z', INK, { stroke: '#FFF', strokeWidth: 1.5, shadow: SHADOW }),
    ),
    viewBox: '0 0 34 37',
  },
  pointer: drawing(
    24,
    '#000',
    solid('M7.5 3v14.5l3.4-3.1 2.5 5.9 3-1.3-2.4-5.6h4.4z', INK, { stroke: '#FFF', shadow: '#0003' }),
  ),
};
