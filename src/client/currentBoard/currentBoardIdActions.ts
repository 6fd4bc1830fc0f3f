import { CURRENT_BOARD_ID_SET, VISIBLE_BOARD_ID_SET } from './currentBoardIdConstants.ts';

export const currentBoardIdSet = ({ boardId, restored }: { boardId: string | null; restored?: boolean }) =>
  ({ type: CURRENT_BOARD_ID_SET, boardId, restored }) as const;

export const visibleBoardIdSet = ({ boardId }: { boardId: string | null }) =>
  ({ type: VISIBLE_BOARD_ID_SET, boardId }) as const;

export type CurrentBoardIdSetAction = ReturnType<typeof currentBoardIdSet>;
export type CurrentBoardIdAction = CurrentBoardIdSetAction | ReturnType<typeof visibleBoardIdSet>;
