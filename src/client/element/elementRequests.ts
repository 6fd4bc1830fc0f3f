import { chunk, compact, omit } from 'es-toolkit';
import {
  type BoardsQuery,
  type BoardsResponse,
  ELEMENTS_REQUEST_TIMEOUT,
  MAX_IDS_PER_REQUEST,
} from '#common/api/elementsApi.ts';
import type { HttpResponse } from '#common/utils/http/httpTypes.ts';
import type { AppThunk } from '../store/storeTypes.ts';
import { associatePermissionIdToBoard } from '../utils/permissions/permissionsActions.ts';
import {
  groupElementIdsByPermissionToken,
  type TokenGroup,
  type TokenGroupRequest,
} from '../utils/permissions/permissionTokenActions.ts';
import { http } from '../utils/services/http/http.ts';
import { getDataExpiryTimestamp, getDataFetchedTimestamp } from '../utils/services/http/httpResponseUtils.ts';
import { withRepeats } from '../utils/services/http/withRepeats.ts';

type BatchBody = Partial<BoardsResponse> | null;

export type MergedAnswer = Omit<BoardsResponse, 'elementCount' | 'ids'> & { expiry?: number; fetchedTime?: number };

const getTokenElementBatches = (groups: TokenGroup[]): TokenGroup[] =>
  groups.flatMap(({ token, elementIds }) =>
    chunk(elementIds, MAX_IDS_PER_REQUEST).map((batchIds) => ({ token, elementIds: batchIds })),
  );

const getEarliest = (times: (number | undefined)[]) => compact(times).sort((a, b) => a - b)[0];

function mergeResponses(responses: HttpResponse<BatchBody>[]): MergedAnswer {
  function merge<Key extends 'elements' | 'comments' | 'errors' | 'canvasOrder'>(key: Key): BoardsResponse[Key] {
    const [first, ...others] = responses.map(({ data }) => data?.[key]);
    // A single answer is not copied: most come alone, and to copy a large board would be felt.
    return first && others.length === 0 ? first : Object.assign({}, first, ...others);
  }

  return {
    elements: merge('elements'),
    comments: merge('comments'),
    removedCommentIds: responses.flatMap(({ data }) => data?.removedCommentIds ?? []),
    errors: merge('errors'),
    canvasOrder: merge('canvasOrder'),
    removedIds: responses.flatMap(({ data }) => data?.removedIds ?? []),
    expiry: getEarliest(responses.map(getDataExpiryTimestamp)),
    fetchedTime: getEarliest(responses.map(getDataFetchedTimestamp)),
  };
}

type Query = Omit<BoardsQuery, 'ids' | 'tokens'>;

const requestBatches =
  (url: string, request: TokenGroupRequest, query: Query): AppThunk<Promise<HttpResponse<BatchBody>[]>> =>
  async (dispatch) => {
    const batches = getTokenElementBatches(await dispatch(groupElementIdsByPermissionToken(request)));
    const responses = batches.map(({ token, elementIds }) => {
      const params: BoardsQuery = { ...query, tokens: token, ids: elementIds.join(',') };
      return withRepeats(() => http<BatchBody>({ url, params, timeout: ELEMENTS_REQUEST_TIMEOUT }));
    });
    return Promise.all(responses);
  };

/** Asks one of the element routes for any number of ids, each with the token that opens it. One failure fails all. */
export const requestElements =
  (url: string, request: TokenGroupRequest, query: Query = {}): AppThunk<Promise<MergedAnswer>> =>
  async (dispatch) => {
    const responses = await dispatch(requestBatches(url, request, query));
    const answer = mergeResponses(responses);
    const links = Object.values(answer.errors).flatMap(({ id, permissionId }) =>
      permissionId ? [{ id, permissionId }] : [],
    );
    if (links.length === 0) return answer;

    for (const { id, permissionId } of links) dispatch(associatePermissionIdToBoard({ boardId: id, permissionId }));
    const elementIds = links.map(({ id }) => id);
    const reopened = await dispatch(requestBatches(url, { elementIds }, query));
    const errors = Object.assign(omit(answer.errors, elementIds), ...reopened.map(({ data }) => data?.errors));
    return { ...mergeResponses([...responses, ...reopened]), errors };
  };
