import { NativeTypes } from 'react-dnd-html5-backend';
import type { MaybeElement } from '#common/elements/elementModel.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import { getShowTitle } from '#common/elements/utils/elementPropertyUtils.ts';
import {
  validateElementTypeEditPermission,
  validateElementTypeSavePermission,
} from '#common/elements/utils/elementTypePermissionsUtils.ts';
import { isAnnotation, isBoard, isLine, isTask, isTaskList } from '#common/elements/utils/elementTypeUtils.ts';
import type { PermissionValue } from '#common/permissions/permissionUtil.ts';
import { DragSnapMode } from './dndConstants.ts';
import type { DropMonitor } from './dndTypes.ts';
import { dragAndDropState } from './dragAndDropStateSingleton.ts';

type DropPredicate<Props = unknown> = (drag: { props: Props; monitor: DropMonitor }) => boolean;

/** An element or a bare element type. */
type Dragged = MaybeElement | string;
type TypeTest = (dragged: Dragged) => boolean;

type DropPermissions = {
  /** The rights on the board in view, and on the element that takes the drop. */
  permissions: PermissionValue;
  elementPermissions: PermissionValue;
  /** The rights on the board that an alias links to, for which it takes drops. */
  linkedElementPermissions?: PermissionValue;
};

/** What comes from outside the page is judged as the element that it would become. */
const SUBSTITUTE_TYPES = new Map<unknown, ElementType>([
  [NativeTypes.FILE, ElementType.FILE_TYPE],
  [NativeTypes.TEXT, ElementType.CARD_TYPE],
  [NativeTypes.HTML, ElementType.CARD_TYPE],
  [NativeTypes.URL, ElementType.LINK_TYPE],
]);

function getDragged(monitor: DropMonitor): Dragged[] | undefined {
  const substituteType = SUBSTITUTE_TYPES.get(monitor.getItemType());
  return substituteType ? [substituteType] : monitor.getItem().draggedElements;
}

const areAllElements = (monitor: DropMonitor, test: (element: MaybeElement) => boolean) =>
  monitor.getItem().draggedElements?.every(test) ?? false;

const passesNone = (tests: TypeTest[]) => (dragged: Dragged) => !tests.some((test) => test(dragged));

/** Whether files, a text or an address are being dragged. */
export const isNativeDrag = (monitor: Pick<DropMonitor, 'getItemType'>) => SUBSTITUTE_TYPES.has(monitor.getItemType());

export const isFileDrag = (monitor: DropMonitor) => monitor.getItemType() === NativeTypes.FILE;

export const areDraggedItemsTaskListsWithoutHeadings = (monitor: DropMonitor) =>
  areAllElements(monitor, (element) => isTaskList(element) && !getShowTitle(element));

export function isDraggedItemATask(monitor: DropMonitor) {
  const { element, draggedElementIds = [] } = monitor.getItem();
  return draggedElementIds.length <= 1 && isTask(element);
}

/** Board and target must agree about saving, or a drop would carry an unsaved element into a saved place or back. */
export function hasValidDropPermissions(props: DropPermissions, dragged: Dragged) {
  const { permissions: onBoard, elementPermissions, linkedElementPermissions } = props;
  const onTarget = linkedElementPermissions ?? elementPermissions;
  return (
    validateElementTypeEditPermission(onBoard, dragged) &&
    validateElementTypeEditPermission(onTarget, dragged) &&
    validateElementTypeSavePermission(onBoard, dragged) === validateElementTypeSavePermission(onTarget, dragged)
  );
}

export const makeCanDropFn =
  <Props>(predicates: DropPredicate<Props>[] = []) =>
  (props: Props, monitor: DropMonitor) =>
    predicates.every((predicate) => predicate({ props, monitor }));

/** Refuses a drag that holds nothing but these kinds. */
export const preventAllElementPredicate =
  (tests: TypeTest[]): DropPredicate =>
  ({ monitor }) =>
    getDragged(monitor)?.some(passesNone(tests)) ?? false;

/** Refuses a drag that holds even one of these kinds. */
export const preventAnyElementPredicate =
  (tests: TypeTest[]): DropPredicate =>
  ({ monitor }) =>
    getDragged(monitor)?.every(passesNone(tests)) ?? false;

/** Refuses elements that are all of this kind, and lets every other sort of drag pass. */
export const preventElementTypePredicate =
  (test: TypeTest): DropPredicate =>
  ({ monitor }) =>
    !areAllElements(monitor, test);

export const preventLinePredicate = preventElementTypePredicate(isLine);
export const preventAnnotationPredicate = preventElementTypePredicate(isAnnotation);

export const onlyTaskPredicate: DropPredicate = ({ monitor }) =>
  areAllElements(monitor, isTask) || areDraggedItemsTaskListsWithoutHeadings(monitor);

export const onlyAllowBoardPredicate: DropPredicate = ({ monitor }) => areAllElements(monitor, isBoard);

export const preventSnappedDragDrop: DropPredicate = () => dragAndDropState.snapMode === DragSnapMode.NONE;

export const preventDropOnCurrentBoardPredicate: DropPredicate<{ currentBoardId: string; elementId: string }> = ({
  props,
}) => props.currentBoardId !== props.elementId;

export const validElementPermissionsPredicate: DropPredicate<DropPermissions> = ({ props, monitor }) =>
  getDragged(monitor)?.every((dragged) => hasValidDropPermissions(props, dragged)) ?? false;

/** `targetBranchIds` holds the target and all that it lies in: none of those can go into it. */
export const dontDropOnSelfPredicate: DropPredicate<{ targetBranchIds: readonly string[] }> = ({ props, monitor }) =>
  !monitor.getItem().draggedElementIds?.some((id) => props.targetBranchIds.includes(id));
