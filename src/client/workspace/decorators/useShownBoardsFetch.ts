import { compact, uniq } from 'es-toolkit';
import { useEffect } from 'react';
import { shallowEqual } from 'react-redux';
import { isBoardLike } from '#common/elements/utils/elementTypeUtils.ts';
import { createShallowSelector } from '#common/utils/selectorFactories.ts';
import { getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import { isTransientBoardFetchError } from '../../element/board/boardErrorUtils.ts';
import { getBoardResource } from '../../element/board/boardSelector.ts';
import { fetchBoards } from '../../element/board/boardService.ts';
import { getDuplicateLoading } from '../../element/duplicate/elementDuplicateSelector.ts';
import { getCurrentBoardShownIds } from '../../element/selectors/currentBoardSelector.ts';
import { getElementSummariesSelector } from '../../reducers/cache/cacheSelector.ts';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import type { AppThunk, RootState } from '../../store/storeTypes.ts';
import { ignoreFetchFailure } from '../../utils/services/http/asyncResource/asyncResource.ts';
import { AsyncResourceStatus } from '../../utils/services/http/asyncResource/asyncResourceConstants.ts';
import { selectIsSocketConnected } from '../../utils/socket/socketConnectionSelector.ts';
import { getRootListShownIds } from '../rootList/rootListSelector.ts';

/** A long list, such as an archive, is asked for in portions of this size, and no further once it is closed. */
const PORTION = 30;

/** The boards that the tiles on the current board, and in the open lists beside it, stand for. */
const getShownBoardIds = createShallowSelector(
  getCurrentBoardShownIds,
  getRootListShownIds,
  getElementSummariesSelector,
  (ids = [], listedIds, summaries) => {
    const tiles = compact([...ids, ...listedIds].map((id) => summaries.get(id))).filter(({ elementType }) =>
      isBoardLike(elementType),
    );
    return uniq(tiles.map(({ _id, content }) => content?.linkTo ?? _id));
  },
);

function getUnaskedBoardIds(state: RootState) {
  // The answer for the current board brings most of the others, so nothing is asked for before it.
  const current = getBoardResource(state, getCurrentBoardId(state));
  const isSettled = current?.meta?.completeTime || current?.meta?.createdTime;
  if (!isSettled || current.fetching) return [];

  const shownIds = getShownBoardIds(state);
  if (shownIds.some((id) => getBoardResource(state, id)?.fetching)) return [];

  const { NOT_FETCHED } = AsyncResourceStatus;
  return shownIds
    .filter(
      (elementId) =>
        (getBoardResource(state, elementId)?.status ?? NOT_FETCHED) === NOT_FETCHED &&
        !getDuplicateLoading(state, { elementId }),
    )
    .slice(0, PORTION);
}

/** Asks again for boards that failed to load: their aliases show a spinner for as long as the error stands. */
const retryFailedBoards = (): AppThunk => (dispatch, getState) => {
  const state = getState();
  const boardIds = getShownBoardIds(state).filter((id) =>
    isTransientBoardFetchError(getBoardResource(state, id)?.error),
  );
  if (boardIds.length > 0) dispatch(fetchBoards({ boardIds, force: true })).catch(ignoreFetchFailure);
};

/** A tile that somebody else puts on the board arrives without its contents, and a closed one without the reason. */
export function useShownBoardsFetch() {
  const dispatch = useAppDispatch();
  const boardIds = useAppSelector(getUnaskedBoardIds, shallowEqual);
  const currentBoardId = useAppSelector(getCurrentBoardId);
  const isConnected = useAppSelector(selectIsSocketConnected);

  useEffect(() => {
    if (boardIds.length > 0) dispatch(fetchBoards({ boardIds })).catch(ignoreFetchFailure);
  }, [dispatch, boardIds]);

  useEffect(() => {
    if (currentBoardId && isConnected) dispatch(retryFailedBoards());
  }, [dispatch, currentBoardId, isConnected]);
}
