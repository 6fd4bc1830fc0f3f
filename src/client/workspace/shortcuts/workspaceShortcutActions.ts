import { isTask } from '#common/elements/utils/elementTypeUtils.ts';
import { findEditedText, returnFocusToSelection } from '../../canvas/keyboard/stepThroughElements.ts';
import { modalOpened } from '../../components/modal/modalActions.ts';
import { ModalName } from '../../components/modal/modalConstants.ts';
import { getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import { isCurrentlyEditing } from '../../element/editing/currentlyEditingSelector.ts';
import { getSingleSelectedElementId } from '../../element/selection/selectedElementsSelector.ts';
import { getElements } from '../../element/selectors/elementSelector.ts';
import { editTask } from '../../element/task/taskActions.ts';
import { closeInbox, openInbox } from '../../inbox/inboxActions.ts';
import { getIsInboxOpen } from '../../inbox/inboxSelector.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { focusFirstOf, getTabbableElements } from '../../utils/dom/tabbableElements.ts';

const LOADING_FRAMES = 60;

export const openShortcutsModal = () => modalOpened(ModalName.SHORTCUTS);

export const toggleInbox = (): AppThunk => (dispatch, getState) => {
  const boardId = getCurrentBoardId(getState());
  if (boardId) dispatch(getIsInboxOpen(getState()) ? closeInbox(boardId) : openInbox(boardId));
};

/** Leads from an open document's text to its tools, on to the buttons above it, and back. */
export const switchToDocumentTools = (): AppThunk => () => {
  const [text, tools, header] = ['.document-modal-body .content', '.DocumentModalTools', '.header-right'].map((part) =>
    document.querySelector<HTMLElement>(`.DocumentModal ${part}`),
  );
  const stops = [
    [text?.querySelector<HTMLElement>('[contenteditable="true"]'), text],
    getTabbableElements(tools),
    getTabbableElements(header),
  ];
  const place = [tools, header].findIndex((part) => part?.contains(document.activeElement)) + 1;
  focusFirstOf([...stops.slice(place + 1), ...stops.slice(0, place + 1)].flat());
};

/** The editor may still be on its way, and takes the focus when it comes. */
const switchOnceEditing =
  (framesLeft = LOADING_FRAMES): AppThunk =>
  (dispatch, getState) => {
    const text = findEditedText(getState());
    if (text && text === document.activeElement) dispatch(switchToTools());
    else if (framesLeft > 0) requestAnimationFrame(() => dispatch(switchOnceEditing(framesLeft - 1)));
  };

/** Leads from an element, or its text, to its tools, and from there back: Tab would take the selection along. */
export const switchToTools = (): AppThunk => (dispatch, getState) => {
  const toolbar = document.getElementById('toolbar');
  if (toolbar?.contains(document.activeElement)) return dispatch(returnFocusToSelection());

  const id = isCurrentlyEditing(getState()) ? undefined : getSingleSelectedElementId(getState());
  // A to-do has its tools only while its text is open.
  if (id && isTask(getElements(getState()).get(id))) {
    dispatch(editTask({ id }));
    return dispatch(switchOnceEditing());
  }
  const [first, ...others] = getTabbableElements(toolbar?.querySelector('.toolbar-window'));
  // With a selection, the first tool only lets go of it.
  focusFirstOf(first?.matches('.ToolbarDismissTool') ? [...others, first] : [first, ...others]);
};
