import { useEffect, useMemo, useState } from 'react';
import { useDragDropManager } from 'react-dnd';
import { BoardSection } from '#common/boards/boardConstants.ts';
import type { MaybeElement } from '#common/elements/elementModel.ts';
import {
  isAnnotation,
  isBoardLike,
  isCard,
  isColumn,
  isCommentThread,
  isDocument,
  isLine,
  isTask,
  isTaskList,
} from '#common/elements/utils/elementTypeUtils.ts';
import { canWrite } from '#common/permissions/permissionUtil.ts';
import { sendFeatureEvent } from '../../analytics/analyticsGateway.ts';
import { useAppSelector, useAppStore } from '../../store/storeHooks.ts';
import { useAttachModeHoverWatcher } from '../../utils/dnd/attachMode/useAttachModeHoverWatcher.ts';
import { attachModeHoveredElementIdSelector } from '../../utils/dnd/draggingSelector.ts';
import { getElementPermissions } from '../../utils/permissions/permissionsSelector.ts';
import type { DragItem, LocationFn } from '../dnd/dndTypes.ts';
import { dragAndDropState } from '../dnd/dragAndDropStateSingleton.ts';
import { getCommentThreadDropPosition, NO_DRAG_OFFSET } from '../dnd/dragPositionUtils.ts';
import { type DropTargetConfig, useElementDropTarget } from '../dnd/useElementDropTarget.ts';
import { getElements } from '../selectors/elementSelector.ts';
import { getSnapCoordinate } from '../utils/elementSnapUtils.ts';
import './AttachedCommentsDropTarget.scss';

const ELEMENT_SELECTOR = '.Element[data-element-id]';

/** With `isRelative`, a pin keeps its share of the host's size, rather than its distance from the corner. */
type Host = { elementId: string; node: HTMLElement; isRelative: boolean };
type TargetProps = { gridSize: number; attachAtOnce: boolean };
type HostProps = Host & TargetProps & { isAttaching: boolean };

/** Whether an element takes pins. In place of a to-do, the list around it does. */
const canHost = (element: MaybeElement) =>
  ![isCommentThread, isLine, isAnnotation, isTask].some((isKind) => isKind(element));

/** Whether the contents stay where they are as the element grows. */
const growsFromCorner = (element: MaybeElement) =>
  [isCard, isDocument, isColumn, isTaskList].some((isKind) => isKind(element));

const getDropLocation: LocationFn<HostProps> = ({ elementId, gridSize, isRelative }, monitor, node) => {
  const { element = {}, scaledCustomDragOffset } = monitor.getItem();
  const source = monitor.getSourceClientOffset() ?? NO_DRAG_OFFSET;
  const tip = getCommentThreadDropPosition(element, source, dragAndDropState.scaledGrabOffset, scaledCustomDragOffset);

  const box = node.getBoundingClientRect();
  const zoom = box.width / node.offsetWidth;
  const snap = (offset: number, size: number) =>
    getSnapCoordinate({ val: offset / zoom, min: 0, max: size / zoom, gridSize, isRelative });
  const position = { x: snap(tip.x - box.left, box.width), y: snap(tip.y - box.top, box.height) };
  return { parentId: elementId, section: BoardSection.ATTACHED, position };
};

const DROP_TARGET: DropTargetConfig<HostProps> = {
  hover(props, monitor, node) {
    monitor.getItem().pinLocation = getDropLocation(props, monitor, node);
  },
  // A column's own list has taken the drop before this, and with it the pointer's place. The last answer counts.
  drop(_props, monitor) {
    const { pinLocation, draggedElementIds } = monitor.getItem();
    sendFeatureEvent('Attached comment thread', 'ATTACHED_COMMENT_THREAD');
    return { location: pinLocation, acceptedElementIds: draggedElementIds };
  },
  canDrop: ({ isAttaching }) => isAttaching,
  isHovered: (monitor) => monitor.isOver(),
};

function HostDropTarget(props: Host & TargetProps) {
  const { elementId, node, attachAtOnce } = props;
  const nodeRef = useMemo(() => ({ current: node }), [node]);
  const isAttaching = useAppSelector((state) => attachModeHoveredElementIdSelector(state) === elementId);
  const { isHovered } = useElementDropTarget(DROP_TARGET, { ...props, isAttaching }, nodeRef);
  useAttachModeHoverWatcher({
    elementId,
    isHovered,
    isHoveredShallow: isHovered,
    immediatelyEnterAttachMode: attachAtOnce,
  });
  return null;
}

/** Makes the element under a dragged thread take it. Mounted only for the drag, so the others pay nothing for it. */
export function AttachedCommentsDropTarget(props: TargetProps) {
  const { attachAtOnce } = props;
  const monitor = useDragDropManager().getMonitor();
  const { getState } = useAppStore();
  const [host, setHost] = useState<Host>();

  useEffect(() => {
    /** Whether a column has a place in its list: not for a pin, and not for whoever may only comment. */
    const offersPlaces = (elementId: string) =>
      !attachAtOnce && canWrite(getElementPermissions(getState(), { elementId }));

    function findHost(inner: Element | null | undefined, isOnHeader: boolean): Host | undefined {
      const node = inner?.closest<HTMLElement>(ELEMENT_SELECTOR);
      const elementId = node?.dataset.elementId;
      if (!node || !elementId) return undefined;
      const element = getElements(getState()).get(elementId);
      // A drag that rests on a board opens it, in a column too.
      if (isBoardLike(element)) return undefined;
      if (isColumn(element) && !isOnHeader && offersPlaces(elementId)) return undefined;
      if (canHost(element)) return { elementId, node, isRelative: !growsFromCorner(element) };
      return findHost(node.parentElement, isOnHeader);
    }

    function follow() {
      const pointer = monitor.getClientOffset();
      const item: DragItem | null = monitor.getItem();
      if (!pointer || item?.draggedElementIds?.length !== 1) return;
      const hits = document.elementsFromPoint(pointer.x, pointer.y);
      // A column's list reaches over its header.
      const isOnHeader = hits.some((hit) => hit.matches('.column-header'));
      const found = findHost(hits[0], isOnHeader);
      setHost((known) => (known?.node === found?.node ? known : found));
    }

    follow();
    return monitor.subscribeToOffsetChange(follow);
  }, [monitor, getState, attachAtOnce]);

  return host && <HostDropTarget key={host.elementId} {...host} {...props} />;
}
