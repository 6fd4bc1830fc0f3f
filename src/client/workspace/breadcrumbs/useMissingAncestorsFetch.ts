import { useEffect } from 'react';
import type { Breadcrumb } from '../../element/board/boardBreadcrumbUtils.ts';
import { isCurrentBoardFetched } from '../../element/board/boardSelector.ts';
import { fetchBoards } from '../../element/board/boardService.ts';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import { ignoreFetchFailure } from '../../utils/services/http/asyncResource/asyncResource.ts';

/** Fetches the boards that the breadcrumb lacks once the current board, which brings most of them, has arrived. */
export function useMissingAncestorsFetch({ missingElementIds }: Breadcrumb) {
  const dispatch = useAppDispatch();
  const isBoardFetched = useAppSelector(isCurrentBoardFetched);

  useEffect(() => {
    if (!isBoardFetched || !missingElementIds) return;
    dispatch(fetchBoards({ boardIds: missingElementIds, loadAncestors: true })).catch(ignoreFetchFailure);
  }, [dispatch, isBoardFetched, missingElementIds]);
}
