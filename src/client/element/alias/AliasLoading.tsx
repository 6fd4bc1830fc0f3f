/*
 * Draws a board's frame with a fetching icon and a blank title while the linked board is loading.
 */
import { BoardFrame, type BoardFrameProps, getBoardIconSize } from '../board/BoardFrame.tsx';
import { BoardIconView } from '../board/boardIcon/BoardIconView.tsx';

const ICON_DATA = { fetching: true };

export const AliasLoading = (props: BoardFrameProps) => (
  <BoardFrame
    {...props}
    iconElement={<BoardIconView icon={ICON_DATA} size={getBoardIconSize(props)} />}
    titleElement={<>&nbsp;</>}
  />
);
