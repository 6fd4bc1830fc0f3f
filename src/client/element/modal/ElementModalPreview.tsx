import { useEffect } from 'react';
import { shallowEqual } from 'react-redux';
import type { RouteViewProps } from '../../routing/matchRoutes.ts';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import { UrlPermissionTokenSynchroniser } from '../../utils/permissions/UrlPermissionTokenSynchroniser.tsx';
import { initialiseWorkspaceUser } from '../../workspace/initialisation/workspaceInitialisationActions.ts';
import { getModalDisplayElementComponent } from './elementModalDisplayComponentUtils.ts';
import { elementModalSelector } from './elementModalSelector.ts';
import { useElementModalElementFetcher } from './hooks/useElementModalElementFetcher.ts';
import { useElementModalElementIdSynchroniser } from './hooks/useElementModalElementIdSynchroniser.ts';
import './ElementModalPreview.scss';

/** The element without a frame or a board, for printing. */
export function ElementModalPreview({ params: { elementId = '' } }: RouteViewProps) {
  const dispatch = useAppDispatch();
  const modalProps = useAppSelector((state) => elementModalSelector(state, { elementId }), shallowEqual);
  useEffect(() => dispatch(initialiseWorkspaceUser()), [dispatch]);
  useElementModalElementFetcher(elementId);
  useElementModalElementIdSynchroniser(elementId);
  const DisplayElement = getModalDisplayElementComponent(modalProps)?.DisplayElement;

  return (
    <>
      <UrlPermissionTokenSynchroniser />
      {DisplayElement && (
        <div className="ElementModalPreview">
          <DisplayElement {...modalProps} isPreview />
        </div>
      )}
    </>
  );
}
