import { LinkButton } from '../../components/buttons/LinkButton.tsx';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import { markEventAsHandled } from '../../utils/react/handledEvents.ts';
import { getRestorableId, restoreElement } from '../actions/elementRestoreActions.ts';

type RestoreBoardButtonProps = { boardId: string; view?: typeof LinkButton };

/** Takes a board, or the one that it lies in, out of the trash. There is no button for those who may not. */
export function RestoreBoardButton({ boardId, view: View = LinkButton }: RestoreBoardButtonProps) {
  const dispatch = useAppDispatch();
  const trashedId = useAppSelector((state) => getRestorableId(state, boardId));
  if (!trashedId) return null;

  return (
    <View
      className="restore-board-button"
      onMouseDown={markEventAsHandled}
      onClick={() => dispatch(restoreElement(trashedId))}
    >
      Restore
    </View>
  );
}
