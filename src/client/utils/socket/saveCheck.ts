import { isAction } from '#common/actionUtils.ts';
import { randomString } from '#common/uid/randomString.ts';
import type { AppMiddleware, AppThunk } from '../../store/storeTypes.ts';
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

export const saveCheckMiddleware: AppMiddleware = () => (next) => (action) => {
  if (isAction<SaveCheckAction>(action, SOCKET_SAVE_CHECK_PASSED)) waiting.get(action.checkId)?.();
  return next(action);
};
