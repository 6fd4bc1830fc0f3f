import { manuallyReportError } from '#client/analytics/errorReporting.ts';
import { logger } from '#client/logger/logger.ts';
import { LoggerChannel } from '#client/logger/loggerConstants.ts';
import type { AppThunk } from '#client/store/storeTypes.ts';
import { extractErrorDetailsForAction } from '#client/utils/errorUtil.ts';
import { prop } from '#common/utils/immutableHelper.ts';
import { getCurrentTime } from '#common/utils/timeUtil.ts';
import { getHttpErrorCode } from '../httpErrorDetail.ts';
import { getDataExpiryTimestamp, getDataFetchedTimestamp, isHttpResponse } from '../httpResponseUtils.ts';
import {
  asyncResourceFetchError,
  cachedAsyncResource,
  fetchedAsyncResource,
  fetchingAsyncResource,
} from './asyncResourceActions.ts';
import { type AsyncResourceType, DEFAULT_ASYNC_RESOURCE_EXPIRY, FALLBACK_ENTITY_ID } from './asyncResourceConstants.ts';
import { getAsyncResourceEntityState } from './asyncResourceSelector.ts';
import type { AsyncResourceError } from './asyncResourceTypes.ts';
import { shouldFetchAsyncResource } from './asyncResourceUtils.ts';

/** What a result that is no HTTP response may say about itself, under the key `asyncResource`. */
type AsyncResourceResultDetails = { errors?: Record<string, AsyncResourceError>; expiry?: number };

/**
 * Receives the ids that need fetching. Its result, or the body of an HTTP response, becomes the `data` of the fetched
 * action. `isAbandoned` turns true when the user signs out or in meanwhile: the answer must then stay out of the store.
 */
export type FetchFn = (ids: string[], isAbandoned: () => boolean) => Promise<unknown>;

type ResultParts = AsyncResourceResultDetails & { data: unknown; fetchedTime?: number };

const log = logger.createChannel(LoggerChannel.ASYNC_RESOURCE);

const readResult = (result: unknown): ResultParts =>
  isHttpResponse(result)
    ? { data: result.data, fetchedTime: getDataFetchedTimestamp(result), expiry: getDataExpiryTimestamp(result) }
    : { data: result, ...prop<AsyncResourceResultDetails>('asyncResource', result) };

function toResourceError(failure: unknown): AsyncResourceError {
  const details = extractErrorDetailsForAction(failure);
  return { ...details, code: getHttpErrorCode(failure) ?? details.code };
}

const toIdList = (ids?: string | readonly string[] | null) =>
  typeof ids === 'object' && ids ? [...new Set(ids)] : [ids || FALLBACK_ENTITY_ID];

/**
 * Runs a request and keeps the fetch state of its ids. Ids that are fresh or in flight are left out unless forced,
 * so a resolved promise does not mean that their data have arrived.
 */
export const asyncResource =
  (resourceName: AsyncResourceType, ids?: string | readonly string[] | null, forceFetch = false, cached = false) =>
  (fetchFn: FetchFn): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const getEntity = (id: string) => getAsyncResourceEntityState(getState(), resourceName, id);
    const dueIds = toIdList(ids).filter((id) => forceFetch || shouldFetchAsyncResource(getEntity(id)));
    if (dueIds.length === 0) {
      log.info('Ignoring async resource request', { resourceName, ids, forceFetch });
      return;
    }

    const isAbandoned = () => !dueIds.some(getEntity);

    function recordErrors(failedIds: string[], getError: (id: string) => AsyncResourceError | undefined) {
      const errors = failedIds.map((id) => ({ ...getError(id), id }));
      if (errors.length > 0) dispatch(asyncResourceFetchError(resourceName, errors, getCurrentTime(), failedIds));
    }

    function recordResult({ data, fetchedTime, expiry, errors = {} }: ResultParts) {
      const fetchedIds = dueIds.filter((id) => !errors[id]);
      const outcome = {
        data,
        fetchedTime: fetchedTime || startTime,
        expiry: expiry || getCurrentTime() + DEFAULT_ASYNC_RESOURCE_EXPIRY,
      };
      const createAction = cached ? cachedAsyncResource : fetchedAsyncResource;
      if (fetchedIds.length > 0) dispatch(createAction(resourceName, fetchedIds, outcome));
      recordErrors(Object.keys(errors), (id) => errors[id]);
    }

    const startTime = getCurrentTime();
    dispatch(fetchingAsyncResource(resourceName, dueIds));
    try {
      const result = await fetchFn(dueIds, isAbandoned);
      if (!isAbandoned()) recordResult(readResult(result));
    } catch (error) {
      if (!isAbandoned()) recordErrors(dueIds, () => toResourceError(error));
      manuallyReportError({ errorMessage: `${resourceName} resource fetching error: ${error}`, error });
      throw error;
    }
  };

/** For a fetch that nobody waits for: its failure is already reported and stands in the fetch state. */
export function ignoreFetchFailure() {}
