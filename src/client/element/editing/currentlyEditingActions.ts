import { ELEMENT_EDIT_COMPLETE, ELEMENT_EDIT_START } from '#common/elements/selectionConstants.ts';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { setElementLocalData } from '../local/elementLocalDataActions.ts';
import { getCurrentlyEditingId, getCurrentlyEditingState, getTakenId } from './currentlyEditingSelector.ts';

type EditingStart = {
  id: string;
  editorId?: string;
  editorKey?: string;
  inputType?: string;
  /** Where in the window the editor is to put its caret. */
  editorFocusClientCoords?: Point;
  transactionId?: number;
  canUndo?: boolean;
};

/** Starts the editing. Select the element first: a selection of anything else ends the editing. */
export const startEditingElement = (start: EditingStart) => ({ type: ELEMENT_EDIT_START, ...start }) as const;
export type ElementEditStartAction = ReturnType<typeof startEditingElement>;

/**
 * Ends the editing. `takenBy` is the user, maybe this one in another window, who has taken the element over. Null: nobody
 * knows who.
 */
export const editingComplete = (id: string, takenBy?: string | null) =>
  ({ type: ELEMENT_EDIT_COMPLETE, id, takenBy }) as const;
export type ElementEditCompleteAction = ReturnType<typeof editingComplete>;

/** Ends the editing of this element only: an editor may report its end after the next one has started. */
export const finishEditingElement =
  (id: string): AppThunk =>
  (dispatch, getState) => {
    if (getCurrentlyEditingId(getState()) === id) dispatch(editingComplete(id));
  };

export const finishCurrentEditing = (): AppThunk => (dispatch, getState) => {
  const state = getCurrentlyEditingState(getState());
  const id = state.get('id') ?? state.get('takenId');
  if (id) dispatch(editingComplete(id));
};

/** Forgets who took the element over. The user has seen it, and turns to something else. */
export const forgetTaking =
  (id: string): AppThunk =>
  (dispatch, getState) => {
    if (getTakenId(getState()) === id) dispatch(editingComplete(id));
  };

export const setElementTemporaryEditorState =
  ({ editorState }: { editorState: unknown }): AppThunk =>
  (dispatch, getState) => {
    const id = getCurrentlyEditingId(getState());
    if (id) dispatch(setElementLocalData({ id, data: { editorState } }));
  };
