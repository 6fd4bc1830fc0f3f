import type { AppAction } from '#common/actions/actionTypes.ts';
import { initialisationReducer } from '../app/initialisation/initialisationReducer.ts';
import { currentBoardIdReducer } from '../currentBoard/currentBoardIdReducer.ts';
import { boardHierarchyReducer } from '../element/board/hierarchy/boardHierarchyReducer.ts';
import { boardSummariesReducer } from '../element/board/summary/boardSummariesReducer.ts';
import { elementDuplicateReducer } from '../element/duplicate/elementDuplicateReducer.ts';
import { focusReducer } from '../focus/focusReducer.ts';
import { isDesktopApp } from '../platform/platformDetailsUtils.ts';
import { platformSingleton } from '../platform/platformSingleton.ts';
import { sessionReducer } from '../session/sessionReducer.ts';
import { combineSlices, type StateOf } from '../store/combineSlices.ts';
import { themeReducer } from '../theme/themeReducer.ts';
import { clientDataReducer } from '../user/clientDataReducer.ts';
import { currentUserReducer } from '../user/currentUserReducer.ts';
import { navigationHistoryReducer } from '../user/navigationHistory/navigationHistoryReducer.ts';
import { gridReducer } from '../utils/grid/gridReducer.ts';
import { socketConnectionReducer } from '../utils/socket/socketConnectionReducer.ts';
import { versionReducer } from '../version/versionReducer.ts';
import { reachesAppSlices } from './remoteActionFilter.ts';

/** The slices that hold what this user is doing. Other people's actions do not reach them. */
export const reducersMap = {
  initialised: initialisationReducer,
  currentBoardId: currentBoardIdReducer,
  currentFocus: focusReducer,
  duplications: elementDuplicateReducer,
  gridSize: gridReducer,
  theme: themeReducer,
  currentUser: currentUserReducer,
  clientData: clientDataReducer,
  boardSummaries: boardSummariesReducer,
  boardHierarchies: boardHierarchyReducer,
  socketConnection: socketConnectionReducer,
  session: sessionReducer,
  navigationHistory: navigationHistoryReducer,
  ...(isDesktopApp(platformSingleton) ? {} : { version: versionReducer }),
};

export type AppState = StateOf<typeof reducersMap>;

export const appReducer = combineSlices(reducersMap);

export function clientAppReducer(state: AppState | undefined, action: AppAction): AppState {
  return state && !reachesAppSlices(action, state) ? state : appReducer(state, action);
}
