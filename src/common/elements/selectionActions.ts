import { getCurrentTime } from '../utils/timeUtil.ts';
import { ELEMENTS_DESELECT_ALL } from './selectionConstants.ts';

export const deselectAll = ({ userId, sync = true }: { userId: string; sync?: boolean }) =>
  ({ type: ELEMENTS_DESELECT_ALL, timestamp: getCurrentTime(), user: { _id: userId }, sync }) as const;
