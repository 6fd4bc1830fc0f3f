import { noop } from 'es-toolkit';
import { useEffect, useState } from 'react';
import { useAppDispatch } from '#client/store/storeHooks.ts';
import { fetchNavigationHistory } from '#client/user/navigationHistory/navigationHistoryActions.ts';

/** Answers whether the visits made elsewhere are known. */
export function useFetchHistoryOnMount() {
  const dispatch = useAppDispatch();
  const [isFetched, setIsFetched] = useState(false);
  useEffect(() => {
    dispatch(fetchNavigationHistory()).then(() => setIsFetched(true), noop);
  }, [dispatch]);
  return isFetched;
}
