import { useEffect, useState } from 'react';
import { useAppDispatch } from '../../store/storeHooks.ts';
import { fetchUsersById } from '../userService.ts';

/** Ids that are given later are not fetched. */
export function useFetchUsersOnMount(userIds: readonly string[] = []) {
  const dispatch = useAppDispatch();
  const [firstIds] = useState(userIds);

  useEffect(() => {
    if (firstIds.length > 0) dispatch(fetchUsersById(firstIds));
  }, [dispatch, firstIds]);
}
