import { shallowEqual } from 'react-redux';
import { getCurrentBoardId } from '#client/currentBoard/currentBoardIdSelector.ts';
import { ELEMENT_FILTER_CONTEXTS } from '#client/element/elementFilter/elementFilterConstants.ts';
import { withQuery } from '#client/routing/locationUtils.ts';
import { ROUTE_QUERY_KEYS } from '#client/routing/routingConstants.ts';
import { getUrlPermissionId } from '#client/routing/routingSelector.ts';
import { useAppSelector } from '#client/store/storeHooks.ts';
import type { RootState } from '#client/store/storeTypes.ts';
import { getClosestPermissionId } from '#client/utils/permissions/permissionsSelector.ts';

/** The link to a board with the query's matches marked and the given elements in view. */
export function getBoardResultLink(state: RootState, boardId: string, query: string, ids: readonly string[] = []) {
  const isInView = boardId === getCurrentBoardId(state);
  const to = withQuery(`/${boardId}`, {
    [ROUTE_QUERY_KEYS.FILTER_QUERY]: query || undefined,
    [ROUTE_QUERY_KEYS.FILTER_IDS]: ids.join(',') || undefined,
    [ROUTE_QUERY_KEYS.PERMISSION]: isInView
      ? getUrlPermissionId(state)
      : getClosestPermissionId(state, { elementId: boardId }),
    [ROUTE_QUERY_KEYS.FILTER_CONTEXT]: query ? ELEMENT_FILTER_CONTEXTS.SEARCH : undefined,
  });
  return { to, replaceUrl: isInView };
}

export const useBoardResultLink = (boardId: string, query: string, ids?: readonly string[]) =>
  useAppSelector((state) => getBoardResultLink(state, boardId, query, ids), shallowEqual);
