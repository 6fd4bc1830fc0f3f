import { useEffect } from 'react';
import { useAppDispatch } from '#client/store/storeHooks.ts';
import { elementModalElementIdClear, elementModalElementIdSet } from '../elementModalActions.ts';

/** Tells the store which element the modal shows. From one to the next, the id is not cleared in between. */
export function useElementModalElementIdSynchroniser(elementId: string) {
  const dispatch = useAppDispatch();

  useEffect(() => {
    dispatch(elementModalElementIdSet(elementId));
  }, [dispatch, elementId]);

  useEffect(() => () => void dispatch(elementModalElementIdClear()), [dispatch]);
}
