import { useLayoutEffect } from 'react';
import { ROUTE_QUERY_KEYS } from '../../routing/routingConstants.ts';
import { getLocationQuery } from '../../routing/routingSelector.ts';
import { useAppStore } from '../../store/storeHooks.ts';
import { setPermissionToken } from '../../utils/permissions/permissionsActions.ts';

/** Hands over a token that stands ready in the address, before any effect fetches the board. */
export function UrlPermissionTokenSynchroniser() {
  const store = useAppStore();

  useLayoutEffect(() => {
    const token = getLocationQuery(store.getState())[ROUTE_QUERY_KEYS.PERMISSION_TOKENS];
    if (token) store.dispatch(setPermissionToken({ token }));
  }, [store]);

  return null;
}
