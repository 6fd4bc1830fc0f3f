import { useEffect, useRef } from 'react';
import { prop } from '#common/utils/immutableHelper.ts';
import { getCurrentTime, MINUTE, SECOND } from '#common/utils/timeUtil.ts';
import { manuallyReportError, ROLLBAR_LEVELS } from '../../analytics/errorReporting.ts';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import { AsyncResourceType } from '../../utils/services/http/asyncResource/asyncResourceConstants.ts';
import { getAsyncResourceEntityState } from '../../utils/services/http/asyncResource/asyncResourceSelector.ts';
import { isAsyncEntityError } from '../../utils/services/http/asyncResource/asyncResourceUtils.ts';
import { fetchUsersById } from '../userService.ts';

const RETRY_DELAY = 30 * SECOND + 10;
const MAX_FAILURES_WHILE_SHOWN = 3;
const NEW_VIEW_RETRY_DELAY = 5 * MINUTE;
const MAX_FAILURES = 10;

/** How long to wait before the next try; undefined when there is to be none. */
function getRetryDelay(errorCount: number, elapsed: number, isNewView: boolean): number | undefined {
  if (errorCount <= 1) return 0;
  if (errorCount <= MAX_FAILURES_WHILE_SHOWN) return Math.max(0, RETRY_DELAY - elapsed);
  return isNewView && errorCount <= MAX_FAILURES && elapsed > NEW_VIEW_RETRY_DELAY ? 0 : undefined;
}

/** For a view that shows one user: fetches the user again, ever more rarely, while the fetch keeps failing. */
export function useUserRefetch(userId: string | undefined) {
  const dispatch = useAppDispatch();
  const failure = useAppSelector((state) => {
    const resource = userId ? getAsyncResourceEntityState(state, AsyncResourceType.users, userId) : undefined;
    return isAsyncEntityError(resource) ? resource : undefined;
  });
  const failureAtMount = useRef(failure);

  useEffect(() => {
    if (!userId || !failure) return;

    const { errorCount, errorTime = getCurrentTime(), error } = failure;
    const delay = getRetryDelay(errorCount, getCurrentTime() - errorTime, failure === failureAtMount.current);
    if (delay !== undefined) {
      const timer = setTimeout(() => dispatch(fetchUsersById([userId])), delay);
      return () => clearTimeout(timer);
    }

    if (errorCount === MAX_FAILURES_WHILE_SHOWN + 1) {
      manuallyReportError({
        errorMessage: 'User failed to fetch 4 times',
        level: ROLLBAR_LEVELS.WARNING,
        error: prop('data', error),
        custom: { userId },
      });
    }
  }, [dispatch, userId, failure]);
}
