import type { ElementChanges } from '#common/elements/elementActionTypes.ts';
import type { ElementLike } from '#common/elements/elementModel.ts';
import { getElementIds } from '#common/elements/utils/elementPropertyUtils.ts';
import { startOperation } from '../../analytics/timing/analyticsTimingService.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { getGestureTransactionId } from '../../utils/undoRedo/undoRedoSelector.ts';
import { startEditingElement } from '../editing/currentlyEditingActions.ts';
import { getMainEditorId, getMainEditorKey, getSpecificEditorId } from '../editing/elementEditorUtils.ts';
import { handleSingleSelectElement } from '../selection/elementSelectionActions.ts';
import { getRenderedElements, getSelectedElements } from '../selection/selectedElementsSelector.ts';
import { getElements } from '../selectors/elementSelector.ts';
import type { ChangeOptions } from './changeFlags.ts';
import { createNewElement, type NewElement } from './elementCreateActions.ts';
import { updateMultipleElements } from './elementUpdateActions.ts';

type EditorChoice = {
  /** The editor to open, where it is not the element's main one. */
  editorKey?: string;
  transactionId?: number;
};

/** Starts to edit an element where it stands on the board. */
export const editElement =
  ({ id, editorKey, transactionId }: EditorChoice & { id: string }): AppThunk =>
  (dispatch, getState) => {
    const element = getRenderedElements([id], getElements(getState())).first();
    if (!element) return;

    const editorId = editorKey ? getSpecificEditorId(id, editorKey) : getMainEditorId({ element });
    dispatch(startEditingElement({ id, editorId, editorKey: getMainEditorKey({ element, editorKey }), transactionId }));
  };

type ElementCreation = NewElement & EditorChoice & { id?: string; select?: boolean; edit?: boolean };

/** Creates an element and, unless told otherwise, selects and edits it, all in one undo step. Answers its id. */
export const createAndEditElement =
  ({ select = true, edit = true, editorKey, ...element }: ElementCreation): AppThunk<string> =>
  (dispatch, getState) => {
    if (edit) startOperation('elementCreation');
    const transactionId = element.transactionId ?? getGestureTransactionId(getState());
    const id = dispatch(createNewElement({ ...element, transactionId }));
    if (select) dispatch(handleSingleSelectElement(id, transactionId));
    if (edit) dispatch(editElement({ id, editorKey, transactionId }));
    return id;
  };

type SelectionUpdate = ChangeOptions & { changes: ElementChanges; selectedElements?: Iterable<ElementLike> };

export const updateSelectedElements =
  ({ changes, selectedElements, ...options }: SelectionUpdate): AppThunk =>
  (dispatch, getState) => {
    const ids = getElementIds(selectedElements ?? getSelectedElements(getState()));
    if (ids.length > 0) dispatch(updateMultipleElements({ updates: ids.map((id) => ({ id, changes })), ...options }));
  };
