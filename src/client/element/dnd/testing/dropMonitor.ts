import { ELEMENT_DND_TYPE } from '#common/elements/elementConstants.ts';
import type { DragItem, DropMonitor } from '../dndTypes.ts';
import { NO_DRAG_OFFSET } from '../dragPositionUtils.ts';

/** What a drop target is told about a drag of this item. */
export const buildDropMonitor = (item: DragItem, answers: Partial<DropMonitor> = {}) =>
  ({
    getItem: () => item,
    getItemType: () => ELEMENT_DND_TYPE,
    getClientOffset: () => NO_DRAG_OFFSET,
    getDifferenceFromInitialOffset: () => NO_DRAG_OFFSET,
    didDrop: () => false,
    ...answers,
  }) as DropMonitor;
