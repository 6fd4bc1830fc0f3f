import { isEqual } from 'es-toolkit';
import type { History, Location, Update } from 'history';
import type { AppMiddleware, RootState } from '../store/storeTypes.ts';
import { getLayerDepth, noteOpenedPage, setLayerDepth } from './backLayers.ts';
import { getLocationUrl, type NavigationState, parseQuery, type RouteLocation } from './locationUtils.ts';
import { type HistoryRequest, isHistoryRequest, type LocationChangeAction, locationChanged } from './routingActions.ts';
import { getLocation } from './routingSelector.ts';

export type RoutedStore = {
  getState: () => RootState;
  dispatch: (action: LocationChangeAction) => unknown;
  subscribe: (listener: () => void) => () => void;
};

/** What the history keeps with an entry, also while the page is loaded anew. */
type EntryState = NavigationState & Pick<RouteLocation, 'behind'>;

const readEntryState = ({ state }: Location) => (state ?? {}) as EntryState;

function toRouteLocation({ action, location }: Update): RouteLocation {
  const { pathname, search, hash } = location;
  // The state speaks of the navigation that made the entry, not of a later return to it.
  const { behind, ...navigation } = readEntryState(location);
  const state = action === 'POP' || isEqual(navigation, {}) ? undefined : navigation;
  return { pathname, search, hash, query: parseQuery(search), action, state, behind };
}

/**
 * Keeps the address and the store in step, with the store as the master: a change of address counts only
 * once the store has taken it, and a location that reaches the store otherwise (undo, redo) moves the address.
 * `getIndex` gives the position of the present history entry, NaN when it is unknown.
 */
export function bindHistoryToStore(history: History, store: RoutedStore, getIndex: () => number): () => void {
  let acceptedIndex = getIndex();
  let storeLocation = getLocation(store.getState());
  let offersUnderWay = 0;
  let isFollowingStore = false;

  const isAddressOf = (location: RouteLocation) => getLocationUrl(location) === getLocationUrl(history.location);

  function followStore(method: 'push' | 'replace', location: RouteLocation) {
    isFollowingStore = true;
    try {
      history[method](getLocationUrl(location));
    } finally {
      isFollowingStore = false;
    }
    acceptedIndex = getIndex();
  }

  function putAddressBack(location: RouteLocation) {
    const distance = acceptedIndex - getIndex();
    if (distance) history.go(distance);
    else followStore('replace', location);
  }

  function offerToStore(update: Update) {
    offersUnderWay += 1;
    try {
      store.dispatch(locationChanged(toRouteLocation(update)));
    } finally {
      offersUnderWay -= 1;
    }
    storeLocation = getLocation(store.getState());
    if (!storeLocation || isAddressOf(storeLocation)) acceptedIndex = getIndex();
    else putAddressBack(storeLocation);
  }

  function handleAddressChange(update: Update) {
    const isBackAfterRefusal =
      update.action === 'POP' && getIndex() === acceptedIndex && storeLocation && isAddressOf(storeLocation);
    if (!isFollowingStore && !isBackAfterRefusal) offerToStore(update);
  }

  function handleStoreChange() {
    const location = getLocation(store.getState());
    if (offersUnderWay > 0 || location === storeLocation) return;
    storeLocation = location;
    if (location && !isAddressOf(location)) followStore('push', location);
  }

  const stopListening = history.listen(handleAddressChange);
  const unsubscribe = store.subscribe(handleStoreChange);
  offerToStore({ action: history.action, location: history.location });

  return () => {
    stopListening();
    unsubscribe();
  };
}

/** Somebody who has come a long way opens modals at its end. */
const MAX_BEHIND = 10;

/** Carries out history requests. They go no further: the store hears of the location change that follows. */
export function createHistoryMiddleware(history: History, hasLayers = false): AppMiddleware {
  let isLeaving = false;
  history.listen(() => {
    isLeaving = false;
  });

  function carryOut(request: HistoryRequest) {
    const depth = hasLayers ? getLayerDepth() : 0;
    const { pathname } = history.location;
    const { behind = [] } = readEntryState(history.location);
    if (request.method === 'push') {
      const state: EntryState = { ...request.state, behind: [pathname, ...behind].slice(0, MAX_BEHIND) };
      if (depth > 0) noteOpenedPage();
      history[depth > 0 ? 'replace' : 'push'](request.url, state);
    } else if (request.method === 'replace') {
      history.replace(request.url, { ...request.state, behind });
      if (depth > 0) setLayerDepth(depth);
    } else if (request.method === 'go') {
      history.go(request.steps);
    } else if (!isLeaving) {
      // The browser takes a moment to go back. A second press meanwhile would lead out of the page behind, too.
      isLeaving = true;
      history.go(-request.pages - depth);
    }
  }

  return () => (next) => (action) => {
    if (!isHistoryRequest(action)) return next(action);
    carryOut(action.payload);
    return action;
  };
}
