import { useLayoutEffect } from 'react';
import { ROUTE_QUERY_KEYS } from '../../routing/routingConstants.ts';
import { getLocationQuery } from '../../routing/routingSelector.ts';
import { useAppStore } from '../../store/storeHooks.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { setPermissionToken } from './permissionsActions.ts';

const getUrlPermissionToken = (state: RootState) => getLocationQuery(state)[ROUTE_QUERY_KEYS.PERMISSION_TOKENS];

/** Hands over a token that stands ready in the address, before any effect fetches the board. */
export function UrlPermissionTokenSynchroniser() {
  const store = useAppStore();

  useLayoutEffect(() => {
    const token = getUrlPermissionToken(store.getState());
    if (token) store.dispatch(setPermissionToken({ token }));
  }, [store]);

  return null;
}
