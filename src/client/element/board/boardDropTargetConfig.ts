import { getFullPath } from '#common/dataStructures/treeUtils.ts';
import { DropHoverType, ELEMENT_DND_TYPE } from '#common/elements/elementConstants.ts';
import type { ElementLike } from '#common/elements/elementModel.ts';
import { getElementId, getLinkedElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import { isAnnotation, isLine } from '#common/elements/utils/elementTypeUtils.ts';
import { getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import type { GetState, RootState } from '../../store/storeTypes.ts';
import { getGridSize } from '../../utils/grid/gridSizeSelector.ts';
import { getUsablePermissions } from '../../utils/permissions/permissionsSelector.ts';
import { getPermissionsAround } from '../../workspace/rootList/rootListSelector.ts';
import { canvasDropResultFn, inboxDropResultFn } from '../dnd/boardDropResults.ts';
import {
  dontDropOnSelfPredicate,
  makeCanDropFn,
  preventAllElementPredicate,
  preventDropOnCurrentBoardPredicate,
  preventSnappedDragDrop,
  validElementPermissionsPredicate,
} from '../dnd/dropPredicates.ts';
import type { DropTargetConfig } from '../dnd/useElementDropTarget.ts';
import { elementGraphSelector, parentIdMapSelector } from '../selectors/elementGraphSelector.ts';
import { areBoardContentsHeld } from './boardSelector.ts';

type TargetProps = { element: ElementLike; getState: GetState };

function describeTarget(state: RootState, element: ElementLike) {
  const boardId = getLinkedElementId(element) ?? '';
  return {
    elementId: boardId,
    currentBoardId: getCurrentBoardId(state) ?? '',
    permissions: getPermissionsAround(state, element),
    elementPermissions: getUsablePermissions(state, { elementId: boardId }),
    targetBranchIds: [getElementId(element) ?? '', ...getFullPath(parentIdMapSelector(state), boardId)],
  };
}

const canDropOnBoard = makeCanDropFn<ReturnType<typeof describeTarget>>([
  preventSnappedDragDrop,
  preventDropOnCurrentBoardPredicate,
  preventAllElementPredicate([isLine, isAnnotation]),
  validElementPermissionsPredicate,
  dontDropOnSelfPredicate,
]);

/** Whether a board is empty for certain: one whose contents are not at hand may be full. */
const isKnownToBeEmpty = (state: RootState, boardId: string) =>
  areBoardContentsHeld(state, boardId) && !elementGraphSelector(state)[boardId];

export const boardDropTargetConfig: DropTargetConfig<TargetProps> = {
  hoverType: DropHoverType.BOARD,
  takesFiles: true,

  canDrop: ({ element, getState }, monitor) => canDropOnBoard(describeTarget(getState(), element), monitor),

  drop({ element, getState }, monitor, node) {
    const state = getState();
    const isElementDrag = monitor.getItemType() === ELEMENT_DND_TYPE;
    const startsBoard = isElementDrag && isKnownToBeEmpty(state, getLinkedElementId(element) ?? '');
    const getResult = startsBoard ? canvasDropResultFn : inboxDropResultFn;
    return getResult({ element, gridSize: getGridSize(state) }, monitor, node);
  },
};
