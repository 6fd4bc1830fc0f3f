import { createBrowserHistory, createHashHistory, createMemoryHistory, type History } from 'history';
import { getPageWindow } from '../platform/environment.ts';
import { isHashHistoryPlatform } from '../platform/platformDetailsUtils.ts';
import { platformSingleton } from '../platform/platformSingleton.ts';
import { followStepsBefore } from '../routing/backLayers.ts';
import { bindHistoryToStore, createHistoryMiddleware, type RoutedStore } from '../routing/historyBinding.ts';

function createPlatformHistory(): { history: History; getIndex: () => number } {
  if (!getPageWindow()) {
    const history = createMemoryHistory();
    return { history, getIndex: () => history.index };
  }
  followStepsBefore(() => history);
  return {
    history: isHashHistoryPlatform(platformSingleton) ? createHashHistory() : createBrowserHistory(),
    // The history library numbers the entries that it makes; an address typed into the fragment has no number.
    getIndex: () => window.history.state?.idx ?? Number.NaN,
  };
}

const { history, getIndex } = createPlatformHistory();

export { history };

/** Binds the window's history to the store for the life of the page. */
export function createStoreHistory(store: RoutedStore): History {
  bindHistoryToStore(history, store, getIndex);
  return history;
}

export const historyMiddleware = () => createHistoryMiddleware(history, Boolean(getPageWindow()));
