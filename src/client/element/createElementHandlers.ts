import type { MouseEvent, RefObject } from 'react';
import { getParentId } from '#common/elements/utils/elementPropertyUtils.ts';
import { isBoard, isTaskList } from '#common/elements/utils/elementTypeUtils.ts';
import { isInDocumentModeList } from '#common/inList/inListUtils.ts';
import { isReadOnly } from '#common/permissions/permissionUtil.ts';
import { returnFocusToElement } from '../canvas/keyboard/stepThroughElements.ts';
import type { AppMiddlewareApi } from '../store/storeTypes.ts';
import { showGuestAppRegistrationForm } from '../user/guestNavigationActions.ts';
import { showHolder } from '../user/userActivity/ElementUserTag.tsx';
import { stopEventPropagation } from '../utils/dom/domUtil.ts';
import { isEventHandled, markEventAsHandled } from '../utils/react/handledEvents.ts';
import { finishCurrentEditing, startEditingElement } from './editing/currentlyEditingActions.ts';
import { getCurrentlyEditingId } from './editing/currentlyEditingSelector.ts';
import type {
  ElementHandlers,
  ElementInteractionState,
  ElementViewProps,
  StartEditingOptions,
} from './elementViewTypes.ts';
import { handleSelectionModeSelectElement } from './selection/elementSelectionActions.ts';
import { getSelectedElementIds, isSelectionAdditive } from './selection/selectedElementsSelector.ts';
import { deselectAllElements } from './selection/selectionActions.ts';
import { getEventSelectionMode, SelectionMode } from './selection/selectionUtils.ts';

/** What a phone's keyboard leaves of the screen, in pixels. A tap beside the text then only puts the keyboard away. */
const SMALL_VIEWPORT_HEIGHT = 400;

const isViewportSmall = () => (window.visualViewport?.height ?? Infinity) <= SMALL_VIEWPORT_HEIGHT;

/** Turns the pointer's events on one drawn element into selecting and editing. */
export function createElementHandlers(
  latest: RefObject<ElementViewProps & ElementInteractionState>,
  { dispatch, getState }: AppMiddlewareApi,
): ElementHandlers {
  // A click counts only after a mouse down that was meant for this element.
  let isMouseDown = false;

  function takeMouseDown() {
    const wasMouseDown = isMouseDown;
    isMouseDown = false;
    return wasMouseDown;
  }

  function startEditing(options: StartEditingOptions) {
    const { elementId, isEditable, isRemotelyActive } = latest.current;
    if (isEditable && !isRemotelyActive) dispatch(startEditingElement({ ...options, id: elementId }));
  }

  function stopEditing(options?: { keepSelection?: boolean }) {
    const { isEditing, isEditingChild } = latest.current;
    if (isEditing || isEditingChild) dispatch(finishCurrentEditing());
    if (options?.keepSelection) dispatch(returnFocusToElement());
  }

  function selectThisElement(event?: MouseEvent) {
    const { elementId, element, permissions } = latest.current;
    if (isReadOnly(permissions) && !isBoard(element)) {
      dispatch(showGuestAppRegistrationForm());
      return;
    }

    event?.stopPropagation();
    const mode = isSelectionAdditive(getState()) ? SelectionMode.MULTIPLE : getEventSelectionMode(event);
    if (!latest.current.isRemotelyActive) dispatch(handleSelectionModeSelectElement(elementId, mode));
    // Whoever adds to a selection goes on with that, so its keys stay with the board.
    else if (mode === SelectionMode.SINGLE) showHolder(event?.currentTarget.closest('.Element'));
  }

  function onMouseDown(event: MouseEvent) {
    isMouseDown = !isEventHandled(event);
    if (!isMouseDown) return;

    window.getSelection()?.removeAllRanges();
    markEventAsHandled(event);

    const { element, inList, isLocked, isSelected, isEditing } = latest.current;
    if (isInDocumentModeList(inList) || (isLocked && !isSelected)) return;
    if (isEditing || isTaskList(element)) stopEditing();
  }

  function onClick(event: MouseEvent) {
    if (!takeMouseDown()) return;

    const editedId = getCurrentlyEditingId(getState());
    if (editedId && editedId !== latest.current.elementId && isViewportSmall()) dispatch(deselectAllElements());
    else selectThisElement(event);
  }

  function onContextMenu(event: MouseEvent) {
    const { element, isEditing, isEditable, isSelected, isLocked } = latest.current;
    if (!takeMouseDown() || isEditing || !isEditable || isSelected || isLocked) return;

    event.preventDefault();
    const isInSelectedContainer = getSelectedElementIds(getState()).includes(getParentId(element) ?? '');
    if (!isInSelectedContainer) selectThisElement();
  }

  return {
    // A double click is stopped here: on the canvas it would create a note.
    elementEvents: { onMouseDown, onClick, onContextMenu, onDoubleClick: stopEventPropagation },
    selectThisElement,
    startEditing,
    stopEditing,
  };
}
