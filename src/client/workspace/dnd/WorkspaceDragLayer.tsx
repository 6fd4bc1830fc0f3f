import { useEffect, useEffectEvent } from 'react';
import { useDragDropManager } from 'react-dnd';
import { ELEMENT_DND_TYPE } from '#common/elements/elementConstants.ts';
import type { PermissionValue } from '#common/permissions/permissionUtil.ts';
import type { DragItem, ElementDragItem } from '../../element/dnd/dndTypes.ts';
import { prepareElementsForDrag, uncoverHolders } from '../../element/dnd/elementDragUtils.ts';
import { useAppSelector } from '../../store/storeHooks.ts';
import { areDnd3dEffectsEnabledSelector } from '../../user/account/interfaceSettings/interfaceSettingsSelector.ts';
import type { DragType } from '../../utils/dnd/dragTypes.ts';
import { getIsCopyDrag } from '../../utils/dnd/modifierKeys/modifierKeySelector.ts';
import { DragLayerBoundary } from './DragLayerBoundary.tsx';
import { ElementDragLayer } from './elementDragLayer/ElementDragLayer.tsx';
import { useCurrentDrag } from './useCurrentDrag.ts';

type WorkspaceDragLayerProps = {
  currentBoardId: string;
  permissions: PermissionValue;
  /** Hears of the start and the end of every drag, whatever is dragged. */
  setIsDragging?: (isDragging: boolean, itemType: DragType) => void;
};

const isElementDragItem = (item: DragItem | null, itemType: DragType): item is ElementDragItem =>
  item !== null && itemType === ELEMENT_DND_TYPE;

export function WorkspaceDragLayer({ setIsDragging, ...boardProps }: WorkspaceDragLayerProps) {
  const monitor = useDragDropManager().getMonitor();
  const { item, itemType } = useCurrentDrag();
  const isCopy = useAppSelector(getIsCopyDrag);
  const areDnd3dEffectsEnabled = useAppSelector(areDnd3dEffectsEnabledSelector);

  const report = useEffectEvent((type: DragType) => setIsDragging?.(type !== null, type));
  useEffect(() => report(itemType), [itemType]);
  useEffect(() => (item ? prepareElementsForDrag(item, isCopy) : undefined), [item, isCopy]);
  useEffect(() => (item ? uncoverHolders(monitor) : undefined), [item, monitor]);

  if (!isElementDragItem(item, itemType)) return null;
  return (
    <DragLayerBoundary className="WorkspaceDragLayer">
      <ElementDragLayer item={item} isCopy={isCopy} areDnd3dEffectsEnabled={areDnd3dEffectsEnabled} {...boardProps} />
    </DragLayerBoundary>
  );
}
