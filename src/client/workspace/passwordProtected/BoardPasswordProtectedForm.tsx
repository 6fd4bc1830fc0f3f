import { useAppDispatch } from '../../store/storeHooks.ts';
import { BoardPasswordProtectedFormUI } from './BoardPasswordProtectedFormUI.tsx';
import { unlockBoard } from './boardPasswordActions.ts';

export function BoardPasswordProtectedForm({ boardId }: { boardId: string }) {
  const dispatch = useAppDispatch();
  return <BoardPasswordProtectedFormUI onSubmit={(password) => dispatch(unlockBoard({ boardId, password }))} />;
}
