import type { ImQVElement } from '#common/elements/elementModel.ts';
import { getOutermostIds } from '#common/elements/utils/elementBranchUtils.ts';
import { isElementOnCanvas } from '#common/elements/utils/elementLocationUtils.ts';
import { getContent, getElementIds, getElementType, getLocation } from '#common/elements/utils/elementPropertyUtils.ts';
import { canvasElementSorter, sortBy2dPosition } from '#common/elements/utils/elementSortUtils.ts';
import { isCommentThread, isLine, isTask } from '#common/elements/utils/elementTypeUtils.ts';
import { round } from '#common/maths/geometry/point.ts';
import { getBoundingRect } from '#common/maths/geometry/rect/rectComparisonUtils.ts';
import { asRect } from '#common/maths/geometry/rect/rectPropertyUtils.ts';
import { DataTransferType } from '#common/media/mimeTypeConstants.ts';
import { randomString } from '#common/uid/randomString.ts';
import { getElementBox } from '../../canvas/layout/elementBoxes.ts';
import { getCopySource } from '../../element/actions/elementCopyActions.ts';
import { canMoveElement, getLinesBetween } from '../../element/dnd/draggedElements.ts';
import { getSelectedElements } from '../../element/selection/selectedElementsSelector.ts';
import { releaseElements } from '../../element/selection/selectionActions.ts';
import { getElements } from '../../element/selectors/elementSelector.ts';
import { getPageIdSelector } from '../../session/sessionSelector.ts';
import type { AppThunk, RootState } from '../../store/storeTypes.ts';
import { trySetLocalStorageItem } from '../../utils/services/localStorage/localStorage.ts';
import { getPermissionsAround } from '../rootList/rootListSelector.ts';
import {
  type ClipboardElement,
  type ClipboardElementsPayload,
  type ClipboardOperation,
  saveToClipboard,
} from './clipboardActions.ts';
import { LAST_SAVE_KEY, MAX_LAST_SAVE_LENGTH, PENDING_CUT_KEY } from './clipboardConstants.ts';
import { renderForClipboard } from './renderForClipboard.ts';

/** The selection with the lines that run within it, from the back to the front. Only what may be moved can be cut. */
export function getElementsToSave(state: RootState, operation: ClipboardOperation): ImQVElement[] {
  const selected = getSelectedElements(state).toArray();
  if (selected.length === 1 && isCommentThread(selected[0])) return [];

  const chosen = selected.filter(
    (each) => !isTask(each) && (operation === 'copy' || canMoveElement(each, getPermissionsAround(state, each))),
  );
  const ids = new Set(getElementIds(chosen));
  for (const id of getElementIds(getLinesBetween(state, ids))) ids.add(id);

  const elements = getElements(state);
  return getOutermostIds(elements, ids)
    .flatMap((id) => elements.get(id) ?? [])
    .sort(canvasElementSorter);
}

function toClipboardElement(state: RootState, id: string): ClipboardElement | [] {
  const source = getCopySource(state, id);
  const elementType = getElementType(source);
  return elementType ? { id, elementType, location: getLocation(source), content: getContent(source) } : [];
}

/** A line's position is only the origin of its ends, so it counts only where there is nothing else. */
function getCoveredRect(elements: ImQVElement[]) {
  const onCanvas = elements.filter(isElementOnCanvas);
  const counted = onCanvas.every(isLine) ? onCanvas : onCanvas.filter((element) => !isLine(element));
  const { left, top, right, bottom } = getBoundingRect(counted.map((element) => asRect(getElementBox(element))));
  return asRect(round({ left, top, right, bottom }));
}

/** Saves the selection in the store and, given its data, on the system's clipboard. Answers whether there was any. */
export const saveSelectionToClipboard =
  (operation: ClipboardOperation, clipboardData?: Pick<DataTransfer, 'setData'> | null): AppThunk<boolean> =>
  (dispatch, getState) => {
    const state = getState();
    const saved = getElementsToSave(state, operation);
    if (saved.length === 0) return false;

    const payload: ClipboardElementsPayload = {
      saveId: randomString(16),
      operation,
      sessionId: getPageIdSelector(state),
      elements: getElementIds(saved).flatMap((id) => toClipboardElement(state, id)),
      elementsBoundingRect: getCoveredRect(saved),
    };
    const { html, text } = renderForClipboard(state, getElementIds(saved.toSorted(sortBy2dPosition)), payload.saveId);
    const json = JSON.stringify(payload);
    clipboardData?.setData(DataTransferType.ELEMENTS, json);
    clipboardData?.setData(DataTransferType.HTML, html);
    if (text) clipboardData?.setData(DataTransferType.PLAIN_TEXT, text);

    if (operation === 'cut') dispatch(releaseElements(getElementIds(getSelectedElements(state).toArray())));
    const { sessionId, ...save } = payload;
    dispatch(saveToClipboard({ ...save, systemText: clipboardData ? text : undefined }, operation === 'cut' ? -1 : 0));
    trySetLocalStorageItem(PENDING_CUT_KEY, operation === 'cut' ? save.saveId : '');
    const lastSave = JSON.stringify({ saveId: save.saveId, payload: json, text });
    trySetLocalStorageItem(LAST_SAVE_KEY, lastSave.length <= MAX_LAST_SAVE_LENGTH ? lastSave : '');
    return true;
  };
