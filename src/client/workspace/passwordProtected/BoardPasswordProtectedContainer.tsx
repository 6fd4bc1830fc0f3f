import { lazy, type ReactNode, Suspense } from 'react';
import { getCurrentBoardHasPasswordProtectedError } from '../../element/board/boardPasswordProtectedSelector.ts';
import { useAppSelector } from '../../store/storeHooks.ts';

const BoardPasswordProtectedForm = lazy(async () => ({
  default: (await import('./BoardPasswordProtectedForm.tsx')).BoardPasswordProtectedForm,
}));

/** Asks for the board's password in place of its children. What was typed for one board does not go on to the next. */
export function BoardPasswordProtectedContainer({ boardId, children }: { boardId: string; children: ReactNode }) {
  const isLocked = useAppSelector(getCurrentBoardHasPasswordProtectedError);
  if (!isLocked) return children;

  return (
    <Suspense>
      <BoardPasswordProtectedForm key={boardId} boardId={boardId} />
    </Suspense>
  );
}
