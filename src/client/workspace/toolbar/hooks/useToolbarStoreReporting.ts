import { useEffect } from 'react';
import { useAppDispatch } from '#client/store/storeHooks.ts';
import { currentToolbarUpdated } from '../toolbarActions.ts';
import type { ToolbarState } from '../toolbarTypes.ts';

export function useToolbarStoreReporting({ toolbars, focusIndex }: ToolbarState) {
  const dispatch = useAppDispatch();
  const id = toolbars[focusIndex]?.id;
  const type = toolbars[focusIndex]?.type;

  useEffect(() => {
    dispatch(currentToolbarUpdated(id && type ? { id, type } : undefined));
  }, [dispatch, id, type]);
}
