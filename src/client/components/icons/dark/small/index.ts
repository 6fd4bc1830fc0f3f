/*
 * Builds the small dark set, the first one asked in a dark chain of that size, mainly by
 * repainting small light drawings. Names it lacks are looked up in the medium and then the large
 * dark set.
 */
import { type Repaint, repainted, repaintedFrom } from '../../drawing.ts';
import { PLAY_DISC } from '../../light/large/elementIcons.ts';
import { lightLargeIcons } from '../../light/large/index.ts';
import { lightSmallIcons as light } from '../../light/small/index.ts';
import { BIN, COMMENT, MEDIA_CARD, PAPER, SOFT_TOOL, TABLE } from '../darkPaints.ts';

const dark = (paints: Repaint, ...names: (keyof typeof light)[]) => repaintedFrom(light, paints, names);

/**
 * "add-title" borrows a large light drawing and keeps its ink; "#1B253614" is "#1B2536" at 20/255,
 * about 8 % opacity. "element-comment" is the column picture, with "#4D4D4D" in place of the
 * "#333" that PAPER has for "#F3F3F4".
 */
export const darkSmallIcons = {
  'add-title': repainted(lightLargeIcons['toolbar-title'], { '#1B2536': '#1B253614' }),
  'element-board': light['element-board'],
  'element-comment': repainted(light['element-column'], { ...PAPER, '#F3F3F4': '#4D4D4D' }),
  ...dark(
    PAPER,
    'element-card',
    'element-color-swatch',
    'element-column',
    'element-document',
    'element-header',
    'element-line',
    'element-link',
    'element-sketch',
    'element-task-list',
  ),
  ...dark(TABLE, 'element-table'),
  ...dark(COMMENT, 'element-comment-thread'),
  ...dark({ ...MEDIA_CARD, [PLAY_DISC]: '#1B25364D' }, 'element-audio', 'element-map', 'element-video'),
  ...dark({ ink: '#B3B3B3' }, 'reaction-add'),
  ...dark({ ink: '#999' }, 'task-drag', 'task-trash'),
  ...dark(SOFT_TOOL, 'toolbar-image', 'toolbar-upload'),
  ...dark(BIN, 'toolbar-trash', 'toolbar-trash-empty'),
};
