import type { ReactNode } from 'react';
import { getIsPublishedPasswordProtected } from '#common/permissions/boardSharing.ts';
import { getCurrentBoardHasPasswordProtectedError } from '../../element/board/boardPasswordProtectedSelector.ts';
import { lazyView } from '../../routing/lazyView.tsx';
import { useAppSelector } from '../../store/storeHooks.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { getPublishingBoard } from '../header/currentBoardHeader/sharing/boardSharingSelector.ts';
import { getPublishPreviewPasswordValidated, isPublishPreviewModeEnabledSelector } from '../preview/previewSelector.ts';

const BoardPasswordProtectedForm = lazyView(
  async () => (await import('./BoardPasswordProtectedForm.tsx')).BoardPasswordProtectedForm,
);
const BoardPreviewPasswordProtectedForm = lazyView(
  async () => (await import('./BoardPreviewPasswordProtectedForm.tsx')).BoardPreviewPasswordProtectedForm,
);

/** In the publish preview: the board whose link would ask a visitor for its password. */
function getLockedPreviewBoard(state: RootState) {
  if (!isPublishPreviewModeEnabledSelector(state) || getPublishPreviewPasswordValidated(state)) return undefined;
  const board = getPublishingBoard(state);
  return getIsPublishedPasswordProtected(board) ? board : undefined;
}

/** Asks for the board's password in place of its children. What was typed for one board does not go on to the next. */
export function BoardPasswordProtectedContainer({ boardId, children }: { boardId: string; children: ReactNode }) {
  const isLocked = useAppSelector(getCurrentBoardHasPasswordProtectedError);
  const lockedPreviewBoard = useAppSelector(getLockedPreviewBoard);

  if (isLocked) return <BoardPasswordProtectedForm key={boardId} boardId={boardId} />;
  return lockedPreviewBoard ? <BoardPreviewPasswordProtectedForm key={boardId} board={lockedPreviewBoard} /> : children;
}
