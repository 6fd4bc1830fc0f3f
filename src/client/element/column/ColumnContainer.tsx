import { type RefObject, useEffect, useLayoutEffect, useRef } from 'react';
import { useDragLayer } from 'react-dnd';
import { ElementCreationSource } from '#common/elements/elementConstants.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import { buildListLocation } from '#common/elements/utils/elementLocationUtils.ts';
import { getCollapsed } from '#common/elements/utils/elementPropertyUtils.ts';
import { requestMeasuring } from '../../components/measurementsStore/measuringObserver.ts';
import type { ListProps } from '../../list/listTypes.ts';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import { isDraggingSelector } from '../../utils/dnd/draggingSelector.ts';
import { createAndEditElement } from '../actions/elementEditActions.ts';
import { unlessRefused } from '../actions/RefusedEditError.ts';
import { isNativeDrag } from '../dnd/dropPredicates.ts';
import type { ElementContainerProps } from '../elementViewTypes.ts';
import { ElementResizeHandle, shouldShowResizeHandle } from '../resizing/ElementResizeHandle.tsx';
import { releaseWithContents } from '../selection/selectionActions.ts';
import { Column } from './Column.tsx';
import { ColumnBottomDropArea } from './ColumnBottomDropArea.tsx';
import { ColumnCollapseButton } from './ColumnCollapseButton.tsx';
import { ColumnCollapsedActivityIndicator } from './ColumnCollapsedActivityIndicator.tsx';
import { ColumnOrchestratedList } from './ColumnOrchestratedList.tsx';
import { ColumnTitle } from './ColumnTitle.tsx';
import { useColumnChildIds } from './useColumnChildIds.ts';
import { useColumnResizing } from './useColumnResizing.ts';

/** Measures the column when its children change places, or fill a drop place exactly: its size may stay the same. */
function useMeasureOnNewOrder(nodeRef: RefObject<HTMLElement | null>, childElementIds: readonly string[]) {
  useLayoutEffect(() => {
    const node = nodeRef.current?.closest('.Element');
    if (node) requestMeasuring(node);
  }, [nodeRef, childElementIds]);
}

export function ColumnContainer(props: ElementContainerProps) {
  const { elementId, element, isEditable } = props;
  const dispatch = useAppDispatch();
  const nodeRef = useRef<HTMLDivElement>(null);
  const childElementIds = useColumnChildIds(elementId);
  // The store hears only of what is dragged within the window.
  const isDraggedFromOutside = useDragLayer(isNativeDrag);
  const awaitsDrop = useAppSelector(isDraggingSelector) || isDraggedFromOutside;
  const { tempSize, handleProps } = useColumnResizing(props);
  const isCollapsed = Boolean(getCollapsed(element));

  useMeasureOnNewOrder(nodeRef, childElementIds);

  // What lies in a column that anybody collapses is let go of: the next key must not act on what is out of sight.
  useEffect(() => {
    if (isCollapsed) dispatch(releaseWithContents(childElementIds));
  }, [dispatch, isCollapsed, childElementIds]);

  const createShortcutCard: NonNullable<ListProps['createShortcutCard']> = (card) =>
    unlessRefused(() => dispatch(createAndEditElement({ ...card, elementType: ElementType.CARD_TYPE })));

  const createCardAtEnd = () =>
    createShortcutCard({
      location: buildListLocation({ listId: elementId }),
      creationSource: ElementCreationSource.DOUBLE_CLICK,
    });

  return (
    <Column
      {...props}
      ref={nodeRef}
      tempSize={tempSize}
      awaitsDrop={awaitsDrop}
      titleElement={<ColumnTitle {...props} />}
      controlsElement={<ColumnCollapseButton {...{ elementId, isCollapsed, isEditable }} />}
      listElement={<ColumnOrchestratedList {...props} {...{ childElementIds, tempSize, createShortcutCard }} />}
    >
      <ColumnBottomDropArea
        {...{ elementId, element, childElementIds, isCollapsed, isEditable }}
        onDoubleClick={createCardAtEnd}
      />
      {isCollapsed && <ColumnCollapsedActivityIndicator childElementIds={childElementIds} />}
      {shouldShowResizeHandle(props) && <ElementResizeHandle {...handleProps} />}
    </Column>
  );
}
