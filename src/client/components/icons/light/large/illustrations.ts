import { drawing, line, lineIcon, place, solid } from '../../drawing.ts';
import { glyphs } from '../../glyphs.ts';
import { circle, rect, rows } from '../../paths.ts';

const PALE = '#BBBEC3';
const GESTURE = '#F37221';

const cloudUpload = 'M6.25 14.25H5a3.75 3.75 0 0 1-.5-7.47 5.5 5.5 0 0 1 10.75-.5 4 4 0 0 1-.25 7.97h-1.25';
const cloudArrow = 'M10 17V9.25M7.5 11.5 10 9l2.5 2.5';

export const illustrations = {
  'content-empty': drawing(
    48,
    PALE,
    line('M7 8c3 0 5 1 5 4v24c0 3-2 4-5 4M17 8c-3 0-5 1-5 4v24c0 3 2 4 5 4M9 24h6M22 18v-4h18v4M31 14v20M27 34h8', 2),
  ),
  'drawing-empty-placeholder': lineIcon(48, PALE, glyphs.pencilLine, 2.2, 2),
  'error-alert': drawing(
    [58, 53],
    '#F4511C',
    line('M25.55 3.95a4 4 0 0 1 6.9 0l23.1 41.1a4 4 0 0 1-3.45 6H5.9a4 4 0 0 1-3.45-6z', 2),
    line('M29 18v15', 3),
    solid(circle(29, 41, 2)),
  ),
  'file-form-upload': drawing([38, 48], '#B5B5B5', line('M12 14.25H1.25v33h35.5v-33H26M19 30V1.5M12 8l7-7 7 7')),
  'gesture-cut': drawing(
    [55, 60],
    '#323B4A',
    line(
      'M24 58c-1-5-8-9-13-16-1.7-2.7 1.3-5.2 3.8-3.2L21 44l-4-22c-.5-3.5 4.3-4.5 5.3-1L26 34l3-16c.8-3.5 5.6-2.7 5.3.8L33.5 35c2-2.5 5.5-1.5 5.5 1.5 2.5-1.5 5.5 0 5 3.5-.7 6-2.5 11-4.5 18',
    ),
    line(
      'M1.5 32l5 4M7 32.5l-.25 3.75-3.75.25M14 7l3 8M18.75 12l-1.5 3.5-3.5-1.5M35 3l-1.75 8.5M36.25 9.25l-3 2.5-2-3.25',
      1.5,
      { stroke: GESTURE },
    ),
    line('M41.5 20l4 5M45.5 20l-4 5M48.5 19.5c.5-2.5 4.5-2.25 4.5.25 0 1.75-2.25 3-4.5 5.25h4.75', 1.5, {
      stroke: GESTURE,
    }),
  ),
  'help-center': drawing(
    [59, 53],
    '#979797',
    line('M6 6H1v46h34v-5', 2),
    line(rect(6, 1, 34, 46), 2, { fill: '#FFF' }),
    line(`${circle(40, 24, 11)}M48 32l9 9`, 2),
  ),
  'image-form-upload': drawing([50, 38], PALE, place(line(cloudUpload + cloudArrow, 2), 25, 19.75, 2.4)),
  'image-hover-replace': lineIcon(32, '#FFF', glyphs.upload, 1.4, 2),
  'image-missing': lineIcon(48, PALE, `${glyphs.image}M1.5 1.5l17 17`, 2.2, 2),
  'image-popup-upload': drawing(
    [24, 21],
    '#929292',
    place(line(cloudUpload, 1), 12, 11, 1.25),
    place(line(cloudArrow, 1, { stroke: '#979797' }), 12, 11, 1.25),
  ),
  'inbox-empty': {
    viewBox: '0 0 123 23',
    ink: '#D7D7D7',
    shapes: [
      line(`M46.5 13.5v8.75h30V13.5H66a4.5 4.5 0 0 1-9 0zM50.5 13.5V.75h22V13.5${rows(54.5, 4, 3, [14, 9, 14])}`, 1),
    ],
  },
  'preview-image': drawing(
    [78, 62],
    undefined,
    solid(rect(1, 1, 76, 60, 3), '#DADADA'),
    solid('M2 52l24-28 20 23 11-11 19 19v5H2z', '#CACACA'),
    line(rect(1, 1, 76, 60, 3), 2, { stroke: '#C9C9C9' }),
    solid(circle(58, 17, 7), '#F8F8F8'),
  ),
};
