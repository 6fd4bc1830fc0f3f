import type { AppAction } from '#common/actions/actionTypes.ts';
import { isAction } from '#common/actionUtils.ts';
import { randomString } from '#common/uid/randomString.ts';
import type { AppMiddleware, AppThunk, RootState } from '../../store/storeTypes.ts';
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

type GetState = () => RootState;

/** For each store with edits that the service has not answered yet: its state before the first of them. */
const statesBeforeEdits = new WeakMap<GetState, RootState>();

/** What the service is sure to have of the present state. */
export function getSavedState(getState: GetState): RootState {
  const state = getState();
  const saved = statesBeforeEdits.get(getState);
  return saved && getCurrentUserId(saved) === getCurrentUserId(state) ? saved : state;
}

const isOwnEdit = (action: AppAction) => !action.remote && shouldSyncAction(action) && isElementEdit(action);

export const saveCheckMiddleware: AppMiddleware =
  ({ dispatch, getState }) =>
  (next) =>
  (action) => {
    if (isAction<SaveCheckAction>(action, SOCKET_SAVE_CHECK_PASSED)) waiting.get(action.checkId)?.();
    if (statesBeforeEdits.has(getState) || !isOwnEdit(action)) return next(action);

    statesBeforeEdits.set(getState, getState());
    const result = next(action);
    const checkId = randomString(16);
    waiting.set(checkId, () => {
      waiting.delete(checkId);
      statesBeforeEdits.delete(getState);
    });
    dispatch(saveCheckAsked(checkId));
    return result;
  };
