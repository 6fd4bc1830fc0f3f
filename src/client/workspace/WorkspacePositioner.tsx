import type { ReactNode } from 'react';
import { isScaledSelector } from '../canvas/store/canvasScaleSelector.ts';
import { PageLoaderMain } from '../components/loaders/PageLoader.tsx';
import { getCurrentBoardHasPasswordProtectedError } from '../element/board/boardPasswordProtectedSelector.ts';
import { isCurrentBoardError, isCurrentBoardFetched } from '../element/board/boardSelector.ts';
import { getDuplicateLoadingForCurrentBoard } from '../element/duplicate/elementDuplicateSelector.ts';
import { useAppSelector } from '../store/storeHooks.ts';
import { classNames } from '../utils/classNames.ts';
import { BoardHierarchyError } from './BoardHierarchyError.tsx';
import { BoardOutOfReach } from './BoardOutOfReach.tsx';
import { BoardPasswordProtectedContainer } from './passwordProtected/BoardPasswordProtectedContainer.tsx';
import { hasHierarchicalBoardErrorSelector, isCurrentBoardOutOfReach } from './workspaceSelector.ts';

/** Shows the board area only with the board's contents: a board that is merely known would look empty. */
export function WorkspacePositioner({ currentBoardId, children }: { currentBoardId: string; children: ReactNode }) {
  const isHierarchicalBoardError = useAppSelector(hasHierarchicalBoardErrorSelector);
  const isOutOfReach = useAppSelector(isCurrentBoardOutOfReach);
  const isDuplicating = useAppSelector(getDuplicateLoadingForCurrentBoard);
  const isFetched = useAppSelector(isCurrentBoardFetched);
  const isError = useAppSelector(isCurrentBoardError);
  // Holds on while the board is asked for again, as at each connection: somebody may be typing the password.
  const isLocked = useAppSelector(getCurrentBoardHasPasswordProtectedError);
  const isScaled = useAppSelector(isScaledSelector);

  if (isOutOfReach) return <BoardOutOfReach currentBoardId={currentBoardId} />;
  if (isHierarchicalBoardError) return <BoardHierarchyError currentBoardId={currentBoardId} />;
  if (isDuplicating || !(isFetched || isError || isLocked)) return <PageLoaderMain />;
  return (
    <BoardPasswordProtectedContainer boardId={currentBoardId}>
      <div className={classNames('WorkspacePositioner', { scaled: isScaled })}>{isFetched && children}</div>
    </BoardPasswordProtectedContainer>
  );
}
