import { getCurrentTime } from '../utils/timeUtil.ts';
import { USER_NAVIGATE } from './userConstants.ts';

type BoardChange = {
  userId: string;
  newBoardId: string;
  previousBoardId: string | null;
  /** Whether the board becomes the user's last viewed one. */
  persist: boolean;
};

export const userNavigate = (navigation: BoardChange) =>
  ({ type: USER_NAVIGATE, ...navigation, timestamp: getCurrentTime(), sync: true }) as const;

export type UserNavigateAction = ReturnType<typeof userNavigate>;
