/*
 * Repaints three medium light drawings; other names fall through to the large dark set.
 */
import { repaintedFrom } from '../../drawing.ts';
import { lightMediumIcons as light } from '../../light/medium/index.ts';

export const darkMediumIcons = {
  ...repaintedFrom(light, { ink: '#B3B3B3' }, ['reaction-add']),
  ...repaintedFrom(light, { ink: '#999' }, ['task-drag', 'task-trash']),
};
