import type { AppAction } from '#common/actions/actionTypes.ts';
import { isAction } from '#common/actionUtils.ts';
import { DOCUMENT_MODAL_EDITOR_KEY, DOCUMENT_MODAL_TITLE_EDITOR_KEY } from '#common/documents/documentConstants.ts';
import {
  ELEMENT_EDIT_COMPLETE,
  ELEMENT_EDIT_START,
  ELEMENTS_DESELECT_ALL,
  ELEMENTS_DESELECTED,
} from '#common/elements/selectionConstants.ts';
import { isElementInList } from '#common/elements/utils/elementLocationUtils.ts';
import { POPUP_CLOSE } from '../components/popupPanel/popupConstants.ts';
import { getCurrentBoardId } from '../currentBoard/currentBoardIdSelector.ts';
import type { ElementEditStartAction } from '../element/editing/currentlyEditingActions.ts';
import { getCurrentlyEditingEditorKey } from '../element/editing/currentlyEditingSelector.ts';
import { ELEMENT_FILTER_CONTEXTS } from '../element/elementFilter/elementFilterConstants.ts';
import { getElements } from '../element/selectors/elementSelector.ts';
import { clearUrlFilterParams } from '../routing/navigationActions.ts';
import { matchPath } from '../routing/pathPattern.ts';
import { ROUTE_PATHS } from '../routing/routePaths.ts';
import { ELEMENT_QUERY_PARAMS_ARRAY, ROUTE_QUERY_KEYS } from '../routing/routingConstants.ts';
import { getLocation, getLocationPathname, getLocationQuery } from '../routing/routingSelector.ts';
import type { DragStartAction } from '../utils/dnd/draggingActions.ts';
import { DRAG_END, DRAG_START } from '../utils/dnd/draggingConstants.ts';
import { IGNORE_UNDO_REDO_TRANSACTION_ID } from '../utils/undoRedo/undoRedoConstants.ts';
import type { AppMiddleware, RootState } from './storeTypes.ts';

/** A filter holds the inbox open, which must not close under an element that is being dragged out of it. */
const shouldClearFilterOnDragStart = (state: RootState, { ids = [] }: DragStartAction) =>
  !ids.some((id) => isElementInList(getElements(state).get(id)));

/** When a board is left, the address changes first, and then what was selected or written on it is released. */
const isLeavingBoard = (state: RootState) =>
  matchPath(ROUTE_PATHS.BOARD, getLocationPathname(state))?.currentBoardId !== getCurrentBoardId(state);

/** A deselection outside the undo history is not the user's, but the filter's own as it selects what it names. */
const shouldClearFilterOnDeselect = (state: RootState, { transactionId }: AppAction) =>
  getLocationQuery(state)[ROUTE_QUERY_KEYS.FILTER_CONTEXT] !== ELEMENT_FILTER_CONTEXTS.SEARCH &&
  !isLeavingBoard(state) &&
  transactionId !== IGNORE_UNDO_REDO_TRANSACTION_ID;

/** Who looks into what a search has found, and writes there, goes on with the search afterwards. */
function isWritingInOpenDocument(state: RootState, action: AppAction) {
  const editorKey = isAction<ElementEditStartAction>(action, ELEMENT_EDIT_START)
    ? action.editorKey
    : getCurrentlyEditingEditorKey(state);
  return editorKey === DOCUMENT_MODAL_EDITOR_KEY || editorKey === DOCUMENT_MODAL_TITLE_EDITOR_KEY;
}

function getEndedParams(state: RootState, action: AppAction): readonly string[] {
  if (isAction<DragStartAction>(action, DRAG_START))
    return shouldClearFilterOnDragStart(state, action) ? ELEMENT_QUERY_PARAMS_ARRAY : [];

  switch (action.type) {
    case ELEMENT_EDIT_START:
    case ELEMENT_EDIT_COMPLETE:
      return isWritingInOpenDocument(state, action) || isLeavingBoard(state) ? [] : ELEMENT_QUERY_PARAMS_ARRAY;
    case DRAG_END:
      return ELEMENT_QUERY_PARAMS_ARRAY;
    case ELEMENTS_DESELECTED:
    case ELEMENTS_DESELECT_ALL:
      return shouldClearFilterOnDeselect(state, action) ? [ROUTE_QUERY_KEYS.FILTER_IDS] : [];
    case POPUP_CLOSE:
      return [ROUTE_QUERY_KEYS.FILTER_CONTEXT];
    default:
      return [];
  }
}

/** Takes the element filter out of the address once the user goes back to work. */
export const filterStateRoutingMiddleware: AppMiddleware =
  ({ dispatch, getState }) =>
  (next) =>
  (action) => {
    const names = !action.remote && getLocation(getState())?.search ? getEndedParams(getState(), action) : [];
    if (names.length > 0) dispatch(clearUrlFilterParams(names));
    return next(action);
  };
