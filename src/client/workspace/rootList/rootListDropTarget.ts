import { DropHoverType } from '#common/elements/elementConstants.ts';
import type { ElementLike } from '#common/elements/elementModel.ts';
import { getElementIds } from '#common/elements/utils/elementPropertyUtils.ts';
import { fitsInList, inboxDropResultFn } from '../../element/dnd/boardDropResults.ts';
import type { DropMonitor } from '../../element/dnd/dndTypes.ts';
import { isNativeDrag } from '../../element/dnd/dropPredicates.ts';
import type { DropTargetConfig } from '../../element/dnd/useElementDropTarget.ts';

export type RootListDropTarget = DropTargetConfig<{ rootId: string }>;

/** The target of a button that stands for a root board's list. What it does not accept of a drag stays where it was. */
export function makeRootListDropTarget(accepts: (element: ElementLike) => boolean): RootListDropTarget {
  function getAcceptedIds(monitor: DropMonitor) {
    const { draggedElements } = monitor.getItem();
    return (
      draggedElements && getElementIds(draggedElements.filter((element) => fitsInList(element) && accepts(element)))
    );
  }

  return {
    hoverType: DropHoverType.BOARD,
    takesFiles: true,
    showsCanDrop: true,
    canDrop: (_props, monitor) => isNativeDrag(monitor) || Boolean(getAcceptedIds(monitor)?.length),
    drop({ rootId }, monitor, node) {
      const result = inboxDropResultFn({ element: { id: rootId } }, monitor, node);
      return result && { ...result, acceptedElementIds: getAcceptedIds(monitor) };
    },
  };
}
