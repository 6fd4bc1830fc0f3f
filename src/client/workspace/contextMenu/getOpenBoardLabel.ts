import { isHashHistoryPlatform } from '../../platform/platformDetailsUtils.ts';
import { platformSingleton } from '../../platform/platformSingleton.ts';

/** For the menu entry that opens a board. The packaged applications have one window and no tabs. */
export const getOpenBoardLabel = () => (isHashHistoryPlatform(platformSingleton) ? 'Open' : 'Open in new tab');
