import { compact } from 'es-toolkit';
import { getCurrentBoardIdFromState } from '../../currentBoard/currentBoardIdSelector.ts';
import { getElementByIdSelector } from '../../element/selectors/elementSelector.ts';
import type { AppThunk, RootState } from '../../store/storeTypes.ts';
import { getResponseStatusCode } from '../errorUtil.ts';
import { associatePermissionIdToBoard, loadBoardPermissions, setPermissionToken } from './permissionsActions.ts';
import { getPermissionToken, getReachingPermissionIds } from './permissionsSelector.ts';
import {
  fetchBoardPermissions,
  fetchMultiplePermissionIdTokens,
  fetchPermissionIdToken,
  type PermissionIdsRequest,
} from './permissionsService.ts';

export type TokenGroup = { token?: string; elementIds: string[] };

export type TokenGroupRequest = {
  elementIds: readonly string[];
  permissionIdsOverride?: readonly (string | null | undefined)[];
};

const getTokensOf = (state: RootState, permissionIds: readonly string[]) =>
  permissionIds.flatMap((permissionId) => getPermissionToken(state, { permissionId }) ?? []);

function getPermissionIdsForElement(state: RootState, elementId: string) {
  const permissionIds = getReachingPermissionIds(state, { elementId });
  if (permissionIds.length > 0 || getElementByIdSelector(state, { elementId })) return permissionIds;

  // Where an element lies is unknown until it is loaded; most are asked for from the board in view.
  return getReachingPermissionIds(state, { elementId: getCurrentBoardIdFromState(state) });
}

const getTokensForElement = (state: RootState, elementId: string) =>
  getTokensOf(state, getPermissionIdsForElement(state, elementId));

function isRefusal(error: unknown) {
  const status = getResponseStatusCode(error);
  return status !== undefined && status >= 400 && status < 500;
}

/**
 * A dead link is passed over: the user's own rights may do, and otherwise the board's fetch says what is wrong.
 * Any other failure rejects, or a moment without network would be shown as a lack of access.
 */
const exchangePermissionId =
  (permissionId: string, elementId: string): AppThunk<Promise<void>> =>
  async (dispatch) => {
    try {
      dispatch(setPermissionToken(await fetchPermissionIdToken({ permissionId, elementId })));
    } catch (error) {
      if (!isRefusal(error)) throw error;
    }
  };

/**
 * The permission ids that the elements need and for which no token is held, each with an element that it opens. A locked
 * one is exchanged anew: the password may have been taken away since.
 */
function findUnexchangedIds(state: RootState, { elementIds, permissionIdsOverride = [] }: TokenGroupRequest) {
  const permissions = state.get('permissions');
  const boardPermissionIds = permissions.get('boardPermissionIds');
  const unexchanged = new Map<string, string>();

  for (const elementId of elementIds) {
    for (const permissionId of [...compact(permissionIdsOverride), ...getPermissionIdsForElement(state, elementId)]) {
      const isOpen = permissions.get('tokens').get(permissionId)?.get('isLocked') === false;
      if (isOpen || unexchanged.has(permissionId)) continue;
      unexchanged.set(permissionId, boardPermissionIds.keyOf(permissionId) ?? elementId);
    }
  }
  return [...unexchanged];
}

/** Every id stands in one group. With an override, `token` holds all its tokens, joined as the service reads them. */
export const groupElementIdsByPermissionToken =
  (request: TokenGroupRequest): AppThunk<Promise<TokenGroup[]>> =>
  async (dispatch, getState) => {
    const unexchanged = findUnexchangedIds(getState(), request);
    await Promise.all(unexchanged.map(([permissionId, id]) => dispatch(exchangePermissionId(permissionId, id))));

    const state = getState();
    const overrideToken = getTokensOf(state, compact(request.permissionIdsOverride ?? [])).join(',');
    const groups = new Map<string | undefined, TokenGroup>();

    for (const elementId of request.elementIds) {
      const token = overrideToken || getTokensForElement(state, elementId)[0];
      const group = groups.get(token) ?? { token, elementIds: [] };
      group.elementIds.push(elementId);
      groups.set(token, group);
    }
    return [...groups.values()];
  };

export const getElementPermissionTokens =
  ({ elementId }: { elementId: string }): AppThunk<Promise<string[]>> =>
  async (dispatch, getState) => {
    await dispatch(groupElementIdsByPermissionToken({ elementIds: [elementId] }));
    return getTokensForElement(getState(), elementId);
  };

/** Exchanges many ids at once, as search results and notifications bring them, and notes which elements each opens. */
export const fetchPermissions =
  (request: PermissionIdsRequest): AppThunk<Promise<void>> =>
  async (dispatch) => {
    const response = await fetchMultiplePermissionIdTokens(request);
    for (const { permissionId, elementIds, ...grant } of response?.tokens ?? []) {
      dispatch(setPermissionToken(grant));
      for (const boardId of elementIds) dispatch(associatePermissionIdToBoard({ permissionId, boardId }));
    }
  };

export const getPermissionsForBoard =
  ({ boardId }: { boardId: string }): AppThunk<Promise<void>> =>
  async (dispatch) => {
    dispatch(loadBoardPermissions(await fetchBoardPermissions(boardId)));
  };
