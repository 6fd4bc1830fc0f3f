import { useEffect } from 'react';
import { useAppDispatch, useAppSelector } from '../store/storeHooks.ts';
import { ignoreFetchFailure } from '../utils/services/http/asyncResource/asyncResource.ts';
import { fetchBoard } from './board/boardService.ts';
import { getElement, getElements } from './selectors/elementSelector.ts';

/** The board's record for a view that may open before its board has; nothing until the fetch has brought it. */
export function useFetchedBoard(boardId: string | null | undefined) {
  const dispatch = useAppDispatch();
  const board = useAppSelector((state) => getElement(getElements(state), boardId));
  const missingId = board ? undefined : boardId;

  useEffect(() => {
    if (missingId) dispatch(fetchBoard({ boardId: missingId, loadAncestors: false })).catch(ignoreFetchFailure);
  }, [dispatch, missingId]);

  return board;
}
