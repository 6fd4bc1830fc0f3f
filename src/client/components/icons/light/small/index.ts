import { type Drawing, drawing, line, lineIcon, repainted, resized, solid } from '../../drawing.ts';
import { glyphs } from '../../glyphs.ts';
import { rect, rows } from '../../paths.ts';
import { haloedTick } from '../large/controlIcons.ts';
import { boardSquares, cardPictures, commentPicture } from '../large/elementIcons.ts';
import { lightLargeIcons as large } from '../large/index.ts';
import { templateSheets } from '../large/notificationIcons.ts';

const smallTile = (source: Drawing) => resized(source, 28, 28 / 32);

export const lightSmallIcons = {
  ...cardPictures(28, 22),
  'checkbox-tick': haloedTick([19, 17], 'M3.5 9.5 7 13l8.5-9'),
  'close-x': lineIcon(8, '#929292', glyphs.cross, 0.65, 1.2),
  'element-audio': smallTile(large['element-audio']),
  'element-board': drawing(28, '#FFF', solid(rect(0, 0, 28, 28, 7), '#5882F8'), ...boardSquares(7, 6, 2)),
  'element-color-swatch': smallTile(large['element-color-swatch']),
  'element-column': repainted(smallTile(large['element-column']), { ink: '#48505E' }),
  'element-comment-thread': commentPicture(28, 22, 4),
  'element-document': smallTile(large['element-document']),
  'element-line': repainted(resized(large['element-line'], [28, 26], 0.9), { ink: '#48505E' }),
  'element-map': smallTile(large['element-map']),
  'element-video': smallTile(large['element-video']),
  'feature-tick': large['feature-tick'],
  'header-editable-link': lineIcon(14, '#8D929A', glyphs.globe, 0.75, 1),
  'notification-template': drawing(
    40,
    undefined,
    solid(rect(0.5, 0.5, 39, 39, 4), '#FFF', { stroke: '#C6C6C6' }),
    ...templateSheets(9.5, 14, 7, '#D5D5D5', '#C6C6C6'),
  ),
  'reaction-add': lineIcon(16, '#A3A7AE', glyphs.smileAdd, 0.75, 1),
  'search-current-board': lineIcon(16, '#767C86', glyphs.search, 0.8),
  'task-drag': drawing([8, 7], '#A3A7AE', line(rows(0.5, 0.5, 3, [7, 7, 7]), 1)),
  'task-trash': lineIcon(10, '#A3A7AE', glyphs.bin, 0.62, 1),
  'toolbar-image': smallTile(large['toolbar-image']),
  'toolbar-trash': smallTile(large['toolbar-trash']),
  'toolbar-trash-empty': smallTile(large['toolbar-trash-empty']),
  'toolbar-upload': repainted(smallTile(large['toolbar-upload']), { ink: '#48505E' }),
  'user-guest': lineIcon([16, 18], '#6F6F72', glyphs.person),
};
