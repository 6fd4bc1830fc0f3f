import { useEffect, useRef } from 'react';
import { closePopup } from '../../components/popupPanel/popupActions.ts';
import { fetchBoard } from '../../element/board/boardService.ts';
import { useAppDispatch } from '../../store/storeHooks.ts';
import { ignoreFetchFailure } from '../../utils/services/http/asyncResource/asyncResource.ts';

export function useRootBoardFetch(boardId: string) {
  const dispatch = useAppDispatch();
  useEffect(() => {
    dispatch(fetchBoard({ boardId, loadAncestors: false })).catch(ignoreFetchFailure);
  }, [dispatch, boardId]);
}

export function useClosePopupWhenEmptied(popupId: string, count: number) {
  const dispatch = useAppDispatch();
  const lastCount = useRef(count);
  useEffect(() => {
    if (lastCount.current > 0 && count === 0) dispatch(closePopup(popupId, false));
    lastCount.current = count;
  }, [dispatch, popupId, count]);
}
