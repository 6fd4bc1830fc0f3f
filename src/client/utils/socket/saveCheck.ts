import type { AppAction } from '#common/actions/actionTypes.ts';
import { isAction } from '#common/actionUtils.ts';
import { randomString } from '#common/uid/randomString.ts';
import { isUserChange } from '../../offline/userChange.ts';
import type { AppMiddleware, AppThunk, GetState, RootState } from '../../store/storeTypes.ts';
import { getCurrentUserId } from '../../user/currentUserSelector.ts';
import { isElementEdit } from './editedElementIds.ts';
import { shouldSyncAction } from './prepareActionForServer.ts';
import { type SaveCheckAction, saveCheckAsked } from './socketActions.ts';
import { SOCKET_SAVE_CHECK_PASSED } from './socketConstants.ts';

const waiting = new Map<string, () => void>();

/**
 * Resolves once the service has answered every edit, so that a request over HTTP cannot overtake one; with false when
 * the time is up before that. Question and answer are actions, because the send buffer may be the shell's.
 */
export const waitForEditsSaved =
  (timeLimit?: number): AppThunk<Promise<boolean>> =>
  (dispatch) =>
    new Promise((resolve) => {
      const checkId = randomString(16);
      const timer = timeLimit ? setTimeout(() => end(false), timeLimit) : undefined;

      function end(areSaved: boolean) {
        clearTimeout(timer);
        waiting.delete(checkId);
        resolve(areSaved);
      }

      waiting.set(checkId, () => end(true));
      dispatch(saveCheckAsked(checkId));
    });

/** Edits that the service has not answered yet, and the state before the first of them. */
type UnsavedSeries = { stateBefore: RootState; hasEditsSinceCheck: boolean };

/** The series that is open in each store. */
const unsavedSeries = new WeakMap<GetState, UnsavedSeries>();

/** What another user has left unsaved is not part of the present state. */
function getUnsavedSeries(getState: GetState) {
  const series = unsavedSeries.get(getState);
  return series && getCurrentUserId(series.stateBefore) === getCurrentUserId(getState()) ? series : undefined;
}

/** What the service is sure to have of the present state. */
export const getSavedState = (getState: GetState): RootState => getUnsavedSeries(getState)?.stateBefore ?? getState();

const followSeries =
  (series: UnsavedSeries): AppThunk =>
  (dispatch, getState) => {
    const checkId = randomString(16);
    const checkedState = getState();
    series.hasEditsSinceCheck = false;
    waiting.set(checkId, () => {
      waiting.delete(checkId);
      if (series.hasEditsSinceCheck) {
        // The edits since the check may have crossed the answer on its way from the shell.
        series.stateBefore = checkedState;
        dispatch(followSeries(series));
      } else if (unsavedSeries.get(getState) === series) {
        unsavedSeries.delete(getState);
      }
    });
    dispatch(saveCheckAsked(checkId, { isThisTabOnly: true }));
  };

const isOwnEdit = (action: AppAction) => !action.remote && shouldSyncAction(action) && isElementEdit(action);

export const saveCheckMiddleware: AppMiddleware =
  ({ dispatch, getState }) =>
  (next) =>
  (action) => {
    if (isAction<SaveCheckAction>(action, SOCKET_SAVE_CHECK_PASSED)) waiting.get(action.checkId)?.();
    // With a new user the store starts anew: against the old state, all that is read next would look deleted meanwhile.
    if (isUserChange(action)) unsavedSeries.delete(getState);
    if (!isOwnEdit(action)) return next(action);

    const current = getUnsavedSeries(getState);
    if (current) {
      current.hasEditsSinceCheck = true;
      return next(action);
    }
    const series = { stateBefore: getState(), hasEditsSinceCheck: false };
    unsavedSeries.set(getState, series);
    const result = next(action);
    dispatch(followSeries(series));
    return result;
  };
