import { cloneElement, type ReactElement, useLayoutEffect, useState } from 'react';
import type { ManagedModalProps } from '../../components/modal/ModalManager.tsx';
import type { RouteViewProps } from '../../routing/matchRoutes.ts';
import { useAppDispatch } from '../../store/storeHooks.ts';
import { endPreviewMode, startPublishPreviewMode } from './previewActions.ts';

/** While its route is shown, the workspace behind it looks as it does to the visitors of the board's link. */
export function PublishPreviewInit({ params, close, children }: RouteViewProps & ManagedModalProps) {
  const dispatch = useAppDispatch();
  const [startingBoardId] = useState(params.currentBoardId ?? '');

  useLayoutEffect(() => {
    dispatch(startPublishPreviewMode(startingBoardId));
    return () => void dispatch(endPreviewMode());
  }, [dispatch, startingBoardId]);

  return children && cloneElement<ManagedModalProps>(children as ReactElement<object>, { close });
}
