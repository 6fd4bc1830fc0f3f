import type { ElementLike } from '#common/elements/elementModel.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import { DEFAULT_INCREMENT } from '#common/elements/listOrderScores/scoreCalculator.ts';
import { toCloneContent } from '#common/elements/utils/elementCopyUtils.ts';
import { isElementOnCanvas } from '#common/elements/utils/elementLocationUtils.ts';
import { getContent, getLinkedElementId, getParentId, getScore } from '#common/elements/utils/elementPropertyUtils.ts';
import { canvasElementSorter } from '#common/elements/utils/elementSortUtils.ts';
import { createAndEditElement } from '../../element/actions/elementEditActions.ts';
import { getNewElementId } from '../../element/actions/elementIdActions.ts';
import { moveElements } from '../../element/actions/elementMoveActions.ts';
import { getLocationNextTo } from '../../element/actions/elementNeighbourActions.ts';
import { buildRestacking } from '../../element/actions/elementStacking.ts';
import { getChildElements } from '../../element/dnd/draggedElements.ts';
import { duplicateByCommand } from '../../element/duplicate/elementDuplicateService.ts';
import { selectOnlyElements } from '../../element/selection/selectionActions.ts';
import { getElements } from '../../element/selectors/elementSelector.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { getGestureTransactionId } from '../../utils/undoRedo/undoRedoSelector.ts';
import type { ClipboardOperation } from '../clipboard/clipboardActions.ts';
import { getClipboardSave } from '../clipboard/clipboardSelectors.ts';
import { saveSelectionToClipboard } from '../clipboard/clipboardUtils.ts';
import { getCopyOffset } from '../shortcuts/elementShortcutActions.ts';

/** Only the browser's own command reaches the system's clipboard. Where it is refused, the store still has the save. */
export const saveFromMenu =
  (operation: ClipboardOperation): AppThunk =>
  (dispatch, getState) => {
    const before = getClipboardSave(getState());
    document.execCommand?.(operation);
    if (getClipboardSave(getState()) === before) dispatch(saveSelectionToClipboard(operation));
  };

/** Puts elements in front of, or behind, everything else on their canvas. Among themselves they keep their order. */
export const stackAtEnd =
  (elements: ElementLike[], end: 'front' | 'back'): AppThunk =>
  (dispatch, getState) => {
    const direction = end === 'front' ? 1 : -1;
    const outermost = getChildElements(getState(), getParentId(elements[0]))
      .filter(isElementOnCanvas)
      .reduce((found, element) => Math.max(found, direction * (getScore(element) ?? 0)), -Infinity);

    const moves = elements
      .toSorted((a, b) => direction * canvasElementSorter(a, b))
      .flatMap((element, order) => buildRestacking(element, direction * (outermost + (order + 1) * DEFAULT_INCREMENT)));
    dispatch(moveElements({ moves }));
  };

/** Puts a second instance of a note beside it. That of a clone belongs to the same original. */
export const cloneElement =
  (id: string): AppThunk =>
  (dispatch, getState) => {
    const element = getElements(getState()).get(id);
    const location = element && getLocationNextTo(getState(), element, getCopyOffset(getState(), [element]));
    if (!location) return;

    const content = { ...toCloneContent(getContent(element), getLinkedElementId(element) ?? id), locked: false };
    dispatch(createAndEditElement({ elementType: ElementType.CLONE_TYPE, location, content, edit: false }));
  };

/** Copies the board that a shortcut leads to, and puts the copy beside the shortcut. */
export const duplicateAliasToBoard =
  (id: string): AppThunk =>
  (dispatch, getState) => {
    const state = getState();
    const alias = getElements(state).get(id);
    const originalElementId = getLinkedElementId(alias);
    const newElementLocation = alias && getLocationNextTo(state, alias, getCopyOffset(state, [alias]));
    if (!originalElementId || !newElementLocation) return;

    const transactionId = getGestureTransactionId(state);
    const newElementId = dispatch(getNewElementId());
    const request = { originalElementId, newElementId, newElementLocation };
    const ids = dispatch(duplicateByCommand([request], transactionId));
    if (ids.length > 0) dispatch(selectOnlyElements({ ids, transactionId }));
  };
