import { drawing, INK, line, place, rounded, type Shape, solid } from '../../drawing.ts';
import { glyphs } from '../../glyphs.ts';
import { bubble, circle, rect, rows, soundWave } from '../../paths.ts';

export const TILE_SHADOW = '#323B4A26';
export const PLAY_DISC = '#0006';

const paperCard = (width: number, height: number, ...content: Shape[]) =>
  drawing([width, height], '#48505E', solid(rect(0, 0, width, height, 2), '#FFF'), ...content);

/** The flat pictures. They are drawn for each size, not scaled, so that their lines stay on the pixels. */
export function cardPictures(width: number, height: number) {
  const middle = height / 2;
  const length = width - 11.5;
  const third = Math.floor(width / 3);
  const withGlyph = (glyph: string, scale: number) =>
    paperCard(width, height, place(line(glyph), width / 2, middle, scale));
  const task = (y: number) => `M5.5 ${y}l1.75 1.75 3-3.5M14.25 ${y}H${width - 5.75}`;
  const gridLines = `M${third + 0.5} 0V${height}M${width - third - 0.5} 0V${height}${rows(0, middle - 1.5, middle - 5, [width, width])}`;

  return {
    'element-card': paperCard(width, height, line(rows(5.75, middle - 4.75, 5, [length, length, length - 6]))),
    'element-header': withGlyph(glyphs.heading, 0.84),
    'element-link': withGlyph(glyphs.link, 0.9),
    'element-sketch': withGlyph(glyphs.scribble, width / 28),
    'element-table': drawing(
      [width, height],
      '#1B2536',
      solid(rect(0, 0, width, height, 2), '#FFF'),
      solid(rect(0, 0, width, 5, [2, 0]), '#D1D3D6'),
      line(gridLines, 1, { opacity: 0.1 }),
    ),
    'element-task-list': paperCard(width, height, line(task(middle - 3.75) + task(middle + 3.25))),
  };
}

export const commentPicture = (width: number, height: number, gap: number) =>
  drawing(
    [width, height],
    '#6D92F9',
    solid(bubble(0, 0, width, height - 4, 4), '#F4F7FE', { shadow: TILE_SHADOW }),
    line(rows(5.75, height / 2 - 2.25 - gap, gap, [width - 11.5, width - 11.5, width - 16])),
  );

/** The four squares of a board, from the top left corner of the first; the faintest is round. */
export function boardSquares(start: number, side: number, gap: number, opacities = [1, 0.75, 0.25, 0.5]) {
  const next = start + side + gap;
  const radius = side / 3.5;
  return [
    rect(start, start, side, side, radius),
    rect(start, next, side, side, radius),
    rect(next, start, side, side, side / 2),
    rect(next, next, side, side, radius),
  ].map((d, index) => solid(d, INK, { fillOpacity: opacities[index] }));
}

const tile = solid(rect(0, 0, 32, 32, 2), '#FFF', { shadow: TILE_SHADOW });

const mediaCard = (ground: string, ...picture: Shape[]) =>
  drawing(32, '#FFF', tile, solid(rect(0, 0, 32, 24, [2, 0]), ground), ...picture);

const image = drawing(
  32,
  undefined,
  solid(rect(0, 0, 32, 32, 4), '#FFF'),
  solid(rect(6, 6, 20, 20), '#C3E5FB'),
  solid('M6 19.7 12 13l11.7 13H6z', '#7FB961'),
  solid('M12.1 26 22 15l4 4.4V26z', '#9ED084'),
);

export const elementIcons = {
  ...cardPictures(32, 24),
  'element-audio': mediaCard('#4EB85A', line(soundWave(7.25, 12, [1.5, 4.5, 10.5, 1.5, 4.5, 10.5, 4.5, 1.5]))),
  'element-board': drawing(32, '#FFF', solid(rect(0, 0, 32, 32, 8), '#5882F8'), ...boardSquares(8, 7, 2)),
  'element-clone': drawing(16, '#1B2536', place(line(glyphs.copies, 1, { opacity: 0.3 }), 8, 8, 0.9)),
  'element-color-swatch': drawing(
    32,
    '#48505E',
    tile,
    solid('M2 0h9v22H0V2a2 2 0 0 1 2-2z', '#E78358'),
    solid(rect(11, 0, 10, 22), '#F2BE2C'),
    solid('M21 0h9a2 2 0 0 1 2 2v20H21z', '#147A70'),
    line('M4.75 26.75h12'),
  ),
  'element-column': drawing(
    32,
    '#323B4A',
    tile,
    solid(rect(3, 9, 26, 9, 1) + rect(3, 20, 26, 9, 1), '#F3F3F4'),
    line('M7.75 4.75h16.5'),
  ),
  'element-comment-thread': commentPicture(32, 26, 4),
  'element-document': drawing(
    32,
    '#48505E',
    solid('M5 0h15l9 9v21a2 2 0 0 1-2 2H5a2 2 0 0 1-2-2V2a2 2 0 0 1 2-2z', '#FFF', { shadow: TILE_SHADOW }),
    solid('M20 0l9 9h-7a2 2 0 0 1-2-2z', '#D1D3D6'),
    line(rows(8.75, 14.75, 5, [14.5, 14.5, 9])),
  ),
  'element-file': drawing(
    32,
    '#BBBEC3',
    solid(rect(0, 0, 32, 32, 4), '#DBDCDE'),
    solid('M10 6h8l6 6v12a2 2 0 0 1-2 2H10a2 2 0 0 1-2-2V8a2 2 0 0 1 2-2z'),
    solid('M18 6l6 6h-6z', '#FFF'),
  ),
  'element-folder': drawing(
    [32, 28],
    '#6CC7FF',
    solid('M4 0h6.7c2.5 0 3 3 6 3H28a4 4 0 0 1 4 4v17a4 4 0 0 1-4 4H4a4 4 0 0 1-4-4V4a4 4 0 0 1 4-4z'),
    solid('M4 0h6.7c2.5 0 3 3 6 3H4a4 4 0 0 0-4 4V4a4 4 0 0 1 4-4z', '#000', { fillOpacity: 0.18 }),
  ),
  'element-image': image,
  'element-image-mobile': image,
  'element-line': drawing([32, 28], '#323B4A', line('M4 26 24 6', 2), rounded('M28.5 1.5l-2.5 7.25-4.75-4.75z', 1)),
  'element-link-mobile': drawing(32, '#323B4A', solid(rect(0, 0, 32, 32, 2), '#FFF'), place(line(glyphs.link), 16, 16)),
  'element-map': mediaCard(
    '#6FC562',
    solid('M2 0h16l3 11-10 6-1.5 7H0V2a2 2 0 0 1 2-2z', '#D8D8D8'),
    solid('M19 0h11a2 2 0 0 1 2 2v22h-7z', '#7FB6F3'),
    solid('M20 10c-6 1.5-10.5 6-11.5 14h4.1c.9-5.5 4-8.7 8.4-10z', '#F3F3F4'),
    solid('M16.5 0h4l7 24h-4z', '#ECC934'),
    solid('M8 14c-2.7-2.3-4-4.2-4-6a4 4 0 0 1 8 0c0 1.8-1.3 3.7-4 6z', '#E84C4C'),
    solid(circle(8, 8, 1.5)),
  ),
  // The white strokes show on a ground that has the colour of the others.
  'element-resize-handle': drawing(
    16,
    '#1B2536',
    line('M14 8.25l-5.75 5.75M14 12.75l-1.25 1.25', 1.2, { stroke: '#FFF', opacity: 0.8 }),
    line('M14 6l-8 8M14 10.5l-3.5 3.5', 1.4),
  ),
  'element-video': mediaCard(
    '#70ADD3',
    solid('M2 0h11.9A8 8 0 0 1 0 7.9V2a2 2 0 0 1 2-2z', '#00FFBA59'),
    solid('M6.2 24a12 12 0 0 1 23.6 0z', '#C54DE9AF'),
    solid('M32 18.5a6 6 0 1 1 0-9z', '#FFFFFF4F'),
    solid(circle(16, 12, 7), PLAY_DISC),
    rounded('M14.5 9.75 18.5 12l-4 2.25z', 1),
  ),
};
