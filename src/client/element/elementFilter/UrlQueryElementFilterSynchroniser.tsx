import { isEqual } from 'es-toolkit';
import { useEffect, useRef } from 'react';
import { clearUrlFilterParams } from '../../routing/navigationActions.ts';
import { getLocation, getLocationQuery } from '../../routing/routingSelector.ts';
import { useAppSelector, useAppStore } from '../../store/storeHooks.ts';
import { useUpdateEffect } from '../../utils/react/useUpdateEffect.ts';
import { clearElementFilter, setElementFilter } from './elementFilterActions.ts';
import { getIsElementFilterActive, getPlainElementFilter } from './elementFilterSelector.ts';
import { getQueryElementFilter } from './elementFilterUrlUtils.ts';
import { scrollToFocusedElements } from './scrollToFocusedElements.ts';

/** The store's filter follows the address; only its clearing goes the other way. */
export function UrlQueryElementFilterSynchroniser() {
  const store = useAppStore();
  const urlFilter = useAppSelector((state) => getQueryElementFilter(getLocationQuery(state)), isEqual);
  const isActive = useAppSelector(getIsElementFilterActive);
  const location = useAppSelector(getLocation);
  const shownIds = useRef(urlFilter.ids);

  useEffect(() => {
    if (isEqual(urlFilter, getPlainElementFilter(store.getState()))) return;
    store.dispatch(Object.keys(urlFilter).length > 0 ? setElementFilter(urlFilter) : clearElementFilter());
  }, [store, urlFilter]);

  useUpdateEffect(() => {
    // The state is read anew: the address may have brought the next filter in this very render.
    if (!getIsElementFilterActive(store.getState())) store.dispatch(clearUrlFilterParams());
  }, [store, isActive]);

  // A link to what is in focus already changes nothing, and still leads back whoever has scrolled on from there.
  useUpdateEffect(() => {
    const isFollowedAgain = isEqual(urlFilter.ids, shownIds.current) && !location?.state?.isCorrection;
    shownIds.current = urlFilter.ids;
    if (urlFilter.ids && isFollowedAgain) scrollToFocusedElements(store.getState(), urlFilter.ids);
  }, [store, location]);

  return null;
}
