import { getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import { isCurrentBoardError, isCurrentBoardFetched } from '../../element/board/boardSelector.ts';
import { useAppSelector } from '../../store/storeHooks.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { getCurrentUserIsGuest, isCurrentUserAvailable } from '../../user/currentUserSelector.ts';
import { useBooleanRatchet } from '../../utils/react/useBooleanRatchet.ts';

/** A signed-in user gets the frame while the board is on its way. Nobody waits for the socket: edits are buffered. */
const isFrameReady = (state: RootState) =>
  getCurrentUserIsGuest(state)
    ? isCurrentBoardFetched(state) || isCurrentBoardError(state)
    : isCurrentUserAvailable(state) && Boolean(getCurrentBoardId(state));

/** True until the workspace can be shown for the first time. */
export const useShowLoader = () => !useBooleanRatchet(useAppSelector(isFrameReady));
