import { useEffect } from 'react';
import { SECOND } from '#common/utils/timeUtil.ts';
import { getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import { refreshBoard } from '../../element/board/boardService.ts';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import { ignoreFetchFailure } from '../../utils/services/http/asyncResource/asyncResource.ts';

const REFRESH_INTERVAL = 20 * SECOND;

/** A guest has no socket. Asking now and then brings the board's changes, and the refusal once its link is closed. */
export function GuestBoardRefresher() {
  const dispatch = useAppDispatch();
  const boardId = useAppSelector(getCurrentBoardId);

  useEffect(() => {
    function refresh() {
      if (!boardId || document.hidden) return;
      dispatch(refreshBoard({ boardId, loadAncestors: true })).catch(ignoreFetchFailure);
    }
    const timer = setInterval(refresh, REFRESH_INTERVAL);
    document.addEventListener('visibilitychange', refresh);

    return () => {
      clearInterval(timer);
      document.removeEventListener('visibilitychange', refresh);
    };
  }, [dispatch, boardId]);

  return null;
}
