import { useEffect } from 'react';
import { PageLoaderMain } from '../components/loaders/PageLoader.tsx';
import { fetchBoard } from '../element/board/boardService.ts';
import { useAppDispatch } from '../store/storeHooks.ts';
import { ignoreFetchFailure } from '../utils/services/http/asyncResource/asyncResource.ts';

export function BoardHierarchyError({ currentBoardId }: { currentBoardId: string }) {
  const dispatch = useAppDispatch();

  useEffect(() => {
    dispatch(fetchBoard({ boardId: currentBoardId, loadAncestors: true, force: true })).catch(ignoreFetchFailure);
  }, [dispatch, currentBoardId]);

  return <PageLoaderMain />;
}
