import { useEffect } from 'react';
import { cancelOperation } from '../../analytics/timing/analyticsTimingService.ts';
import { useAppDispatch } from '../../store/storeHooks.ts';
import { BoardPasswordProtectedFormUI } from './BoardPasswordProtectedFormUI.tsx';
import { unlockBoard } from './boardPasswordActions.ts';

export function BoardPasswordProtectedForm({ boardId }: { boardId: string }) {
  useEffect(() => cancelOperation('boardNavigation'), []);
  const dispatch = useAppDispatch();
  return <BoardPasswordProtectedFormUI onSubmit={(password) => dispatch(unlockBoard({ boardId, password }))} />;
}
