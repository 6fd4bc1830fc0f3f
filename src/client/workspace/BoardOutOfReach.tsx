import { LinkButton } from '../components/buttons/LinkButton.tsx';
import { refreshBoard } from '../element/board/boardService.ts';
import { useAppDispatch } from '../store/storeHooks.ts';
import { ignoreFetchFailure } from '../utils/services/http/asyncResource/asyncResource.ts';
import './BoardOutOfReach.scss';

/** In the place of a board that this device has never loaded. The next connection brings it. */
export function BoardOutOfReach({ currentBoardId }: { currentBoardId: string }) {
  const dispatch = useAppDispatch();
  const tryAgain = () =>
    dispatch(refreshBoard({ boardId: currentBoardId, loadAncestors: true })).catch(ignoreFetchFailure);

  return (
    <div className="BoardOutOfReach WorkspacePositioner" role="alert">
      <p>This board isn't on this device yet. It opens as soon as there is a connection.</p>
      <LinkButton onClick={tryAgain}>Try again</LinkButton>
    </div>
  );
}
