import { ElementUpdateType } from '#common/elements/elementConstants.ts';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { getIsTaskComplete } from '#common/tasks/taskContent.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { editElement } from '../actions/elementEditActions.ts';
import { updateElement } from '../actions/elementUpdateActions.ts';
import { getElements } from '../selectors/elementSelector.ts';

type Completion = { id: string; isComplete: boolean; transactionId?: number };

export const setTaskCompletion = ({ id, isComplete, transactionId }: Completion) =>
  updateElement({ id, changes: { isComplete }, updateType: ElementUpdateType.TOGGLE_COMPLETION, transactionId });

export const toggleTaskCompletion =
  (id: string): AppThunk =>
  (dispatch, getState) => {
    dispatch(setTaskCompletion({ id, isComplete: !getIsTaskComplete(getElements(getState()).get(id)) }));
  };

/** A caret is a number of characters from the start, or a point of the window, which counts for the nearest line. */
export type TaskCaret = number | Point;

let nextCaret: { id: string; caret?: TaskCaret } | undefined;

/** Starts to edit a to-do; without a caret, at the end of its text. */
export const editTask =
  ({ id, caret, transactionId }: { id: string; caret?: TaskCaret; transactionId?: number }): AppThunk =>
  (dispatch) => {
    nextCaret = { id, caret };
    dispatch(editElement({ id, transactionId }));
  };

/** Where the editor that has just opened is to put its caret. Answers once. */
export function takeTaskCaret(id: string) {
  const caret = nextCaret?.id === id ? nextCaret.caret : undefined;
  nextCaret = undefined;
  return caret;
}
