import { drawing, line, lineIcon } from '../../drawing.ts';
import { glyphs } from '../../glyphs.ts';
import { rows } from '../../paths.ts';

export const lightMediumIcons = {
  'reaction-add': lineIcon(16, '#A3A7AE', glyphs.smileAdd, 0.8, 1.25),
  'task-drag': drawing([9, 8], '#A3A7AE', line(rows(0.5, 0.5, 3, [8, 8, 8]), 1)),
  'task-trash': lineIcon([11, 12], '#A3A7AE', glyphs.bin, 0.69, 1),
};
