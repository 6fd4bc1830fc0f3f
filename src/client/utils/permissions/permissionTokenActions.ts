import { getCurrentBoardIdFromState } from '../../currentBoard/currentBoardIdSelector.ts';
import { getElementByIdSelector } from '../../element/selectors/elementSelector.ts';
import type { AppThunk, RootState } from '../../store/storeTypes.ts';
import { getPermissionToken, getReachingPermissionIds } from './permissionsSelector.ts';

export type TokenGroup = { token?: string; elementIds: string[] };

type TokenGroupRequest = {
  elementIds: readonly string[];
  permissionIdsOverride?: readonly (string | null | undefined)[];
};

const getTokensOf = (state: RootState, permissionIds: readonly (string | null | undefined)[]) =>
  permissionIds.flatMap((permissionId) => getPermissionToken(state, { permissionId }) ?? []);

function getTokensForElement(state: RootState, elementId: string) {
  const tokens = getTokensOf(state, getReachingPermissionIds(state, { elementId }));
  if (tokens.length > 0 || getElementByIdSelector(state, { elementId })) return tokens;

  // Where an element lies is unknown until it is loaded; most are asked for from the board in view.
  return getTokensOf(state, getReachingPermissionIds(state, { elementId: getCurrentBoardIdFromState(state) }));
}

export const getElementPermissionTokens =
  ({ elementId }: { elementId: string }): AppThunk<Promise<string[]>> =>
  async (_dispatch, getState) =>
    getTokensForElement(getState(), elementId);

/** Every id stands in one group. With an override, `token` holds all of its tokens, joined as the service reads them. */
export const groupElementIdsByPermissionToken =
  ({ elementIds, permissionIdsOverride = [] }: TokenGroupRequest): AppThunk<Promise<TokenGroup[]>> =>
  async (_dispatch, getState) => {
    const state = getState();
    const overrideToken = getTokensOf(state, permissionIdsOverride).join(',');
    const groups = new Map<string | undefined, TokenGroup>();

    for (const elementId of elementIds) {
      const token = overrideToken || getTokensForElement(state, elementId)[0];
      const group = groups.get(token) ?? { token, elementIds: [] };
      group.elementIds.push(elementId);
      groups.set(token, group);
    }
    return [...groups.values()];
  };
