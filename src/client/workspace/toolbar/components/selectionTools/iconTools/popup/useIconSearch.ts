import { useEffect } from 'react';
import { popupSelector } from '#client/components/popupPanel/popupOpenSelector.ts';
import { useAppStore } from '#client/store/storeHooks.ts';
import { findIcons } from './iconsPopupActions.ts';

/** An empty answer may have been a failure, so it is asked for again whenever it comes into view. */
export function useIconSearch(query: string | undefined) {
  const { dispatch, getState } = useAppStore();

  useEffect(() => {
    if (query === undefined) return;
    const found = popupSelector('icons')(getState()).get('searchResults').get(query);
    if (found !== null && !found?.length) void dispatch(findIcons({ query }));
  }, [dispatch, getState, query]);
}
