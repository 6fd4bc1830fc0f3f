import { type MouseEvent, useMemo, useRef, useState } from 'react';
import { getFullPath } from '#common/dataStructures/treeUtils.ts';
import { ElementCreationSource } from '#common/elements/elementConstants.ts';
import { buildListLocation } from '#common/elements/utils/elementLocationUtils.ts';
import { useZoomContext } from '../canvas/zoom/zoomContext.ts';
import { getCurrentlyEditingId } from '../element/editing/currentlyEditingSelector.ts';
import { getSingleSelectedElementId } from '../element/selection/selectedElementsSelector.ts';
import { parentIdMapSelector } from '../element/selectors/elementGraphSelector.ts';
import { useAppSelector } from '../store/storeHooks.ts';
import type { RootState } from '../store/storeTypes.ts';
import { classNames } from '../utils/classNames.ts';
import { multiRef } from '../utils/multiRef.ts';
import { useStalledBoolean } from '../utils/react/useStalledBoolean.ts';
import { createListElementManager, getRangeIndex } from './dnd/listElementManager.ts';
import { useListDropTarget } from './dnd/useListDropTarget.ts';
import { EmptyListPlaceholder } from './EmptyListPlaceholder.tsx';
import { ListDropPreview } from './ListDropPreview.tsx';
import { ListElement } from './ListElement.tsx';
import type { ListProps } from './listTypes.ts';
import { useMakeRoom } from './useMakeRoom.ts';

/** The time until the new order has been laid out. */
const DROP_SETTLE_MS = 200;

/** The child that is being worked on, or that holds the element which is. */
function getChildIdInHand(state: RootState, listId: string) {
  const id = getCurrentlyEditingId(state) ?? getSingleSelectedElementId(state);
  const parentIds = parentIdMapSelector(state);
  return id ? getFullPath(parentIds, id).find((each) => parentIds[each] === listId) : undefined;
}

/** The list that takes drops and double clicks. */
export function ListContainer(props: ListProps) {
  const { listId, childElementIds, listContainerRef, placeholders, createShortcutCard } = props;
  const nodeRef = useRef<HTMLDivElement>(null);
  const ref = useMemo(() => multiRef([nodeRef, listContainerRef]), [listContainerRef]);
  const previewRef = useRef<HTMLDivElement>(null);
  const [manager] = useState(() => createListElementManager(previewRef));
  const { getContextZoomScale } = useZoomContext();
  const { isHovered, hoveredIndex } = useListDropTarget(props, manager, nodeRef);
  const isTakingDrop = useStalledBoolean(isHovered, 0, DROP_SETTLE_MS);
  const idInHand = useAppSelector((state) => placeholders && getChildIdInHand(state, listId));
  useMakeRoom(nodeRef, previewRef, childElementIds, hoveredIndex);

  const handleDoubleClick = (event: MouseEvent) => {
    if (!props.isEditable || !createShortcutCard) return;
    event.preventDefault();
    event.stopPropagation();

    const y = event.clientY - event.currentTarget.getBoundingClientRect().top;
    const index = getRangeIndex(y, manager.getRangeArray(), getContextZoomScale());
    const location = buildListLocation({ listId, index });
    createShortcutCard({ location, creationSource: ElementCreationSource.DOUBLE_CLICK });
  };

  const rows = childElementIds.map((id, index) => (
    <ListElement
      key={id}
      {...props.listElementProps}
      elementId={id}
      currentBoardId={props.currentBoardId}
      inList={props.inListClass}
      registerListElement={manager.registerListElement}
      placeholders={placeholders}
      startsVisible={placeholders?.isInitiallyVisible(childElementIds, index)}
      isInHand={id === idInHand}
    />
  ));
  const isEmpty = rows.length === 0;
  if (hoveredIndex !== undefined && !isEmpty)
    rows.splice(hoveredIndex, 0, <ListDropPreview key="drop-preview" ref={previewRef} />);

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the keyboard has a shortcut of its own for a new note
    <div ref={ref} className={classNames('List', { 'taking-drop': isTakingDrop })} onDoubleClick={handleDoubleClick}>
      {props.listStartChild}
      {isEmpty && <EmptyListPlaceholder isHovered={isHovered}>{props.placeholderComponent}</EmptyListPlaceholder>}
      {rows}
    </div>
  );
}
