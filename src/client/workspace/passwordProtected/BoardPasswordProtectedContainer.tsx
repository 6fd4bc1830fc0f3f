import type { ReactNode } from 'react';
import { getCurrentBoardHasPasswordProtectedError } from '../../element/board/boardPasswordProtectedSelector.ts';
import { lazyView } from '../../routing/lazyView.tsx';
import { useAppSelector } from '../../store/storeHooks.ts';
import { getLockedPreviewBoard } from './lockedPreviewSelector.ts';

const BoardPasswordProtectedForm = lazyView(
  () => import('./BoardPasswordProtectedForm.tsx'),
  'BoardPasswordProtectedForm',
);
const BoardPreviewPasswordProtectedForm = lazyView(
  () => import('./BoardPreviewPasswordProtectedForm.tsx'),
  'BoardPreviewPasswordProtectedForm',
);

/** Asks for the board's password in place of its children. What was typed for one board does not go on to the next. */
export function BoardPasswordProtectedContainer({ boardId, children }: { boardId: string; children: ReactNode }) {
  const isLocked = useAppSelector(getCurrentBoardHasPasswordProtectedError);
  const lockedPreviewBoard = useAppSelector(getLockedPreviewBoard);

  if (isLocked) return <BoardPasswordProtectedForm key={boardId} boardId={boardId} />;
  return lockedPreviewBoard ? <BoardPreviewPasswordProtectedForm key={boardId} board={lockedPreviewBoard} /> : children;
}
