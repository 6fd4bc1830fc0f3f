import { useEffect, useLayoutEffect, useRef } from 'react';
import { IN_LIST_MODE } from '#common/inList/listTypes.ts';
import { PERMISSION_VALUES } from '#common/permissions/permissionConstants.ts';
import { CurrentBoardIdSynchroniser } from '../../app/CurrentBoardIdSynchroniser.tsx';
import { BodyBackgroundColor } from '../../canvas/BodyBackgroundColor.tsx';
import { CANVAS_VIEWPORT_ID } from '../../canvas/utils/canvasConstants.ts';
import { measurementsRegistry } from '../../components/measurementsStore/measurementsRegistry.ts';
import { isCurrentBoardError, isCurrentBoardFetched } from '../../element/board/boardSelector.ts';
import { fetchBoard } from '../../element/board/boardService.ts';
import { LargestImageContext } from '../../element/image/largestImage.ts';
import { getInboxElementIds, getIsInboxOpen } from '../../inbox/inboxSelector.ts';
import { List } from '../../list/List.tsx';
import type { RouteViewProps } from '../../routing/matchRoutes.ts';
import { ROUTE_QUERY_KEYS } from '../../routing/routingConstants.ts';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import { classNames } from '../../utils/classNames.ts';
import { useTrackedUserRecords } from '../../utils/collaboration/collaborationHooks.ts';
import { setGridSize } from '../../utils/grid/gridActions.ts';
import { GRID } from '../../utils/grid/gridConstants.ts';
import { readPermissionToken } from '../../utils/permissions/permissionTokenUtils.ts';
import { UrlPermissionTokenSynchroniser } from '../../utils/permissions/UrlPermissionTokenSynchroniser.tsx';
import { ignoreFetchFailure } from '../../utils/services/http/asyncResource/asyncResource.ts';
import { useShownBoardsFetch } from '../decorators/useShownBoardsFetch.ts';
import { initialiseWorkspaceUser } from '../initialisation/workspaceInitialisationActions.ts';
import { BoardPreviewCanvas } from './BoardPreviewCanvas.tsx';
import { enableBoardPreview } from './boardPreviewReducer.ts';
import './BoardPreviewWorkspace.scss';

function usePreviewedBoard(boardId: string, token: string | undefined) {
  const dispatch = useAppDispatch();

  useLayoutEffect(() => {
    dispatch(enableBoardPreview());
    dispatch(setGridSize(GRID.SMALL.size, GRID.SMALL.name));
    document.body.classList.add('board-preview');
    return () => document.body.classList.remove('board-preview');
  }, [dispatch]);

  useEffect(() => {
    // The token may be that of a board further up, which is not known to be this one's ancestor yet.
    const permissionId = token && readPermissionToken(token)?.permissionId;
    const permissionIdsOverride = permissionId ? [permissionId] : undefined;
    dispatch(initialiseWorkspaceUser());
    // Without the device id, an export is not counted as a visit.
    dispatch(
      fetchBoard({ boardId, loadAncestors: true, force: true, permissionIdsOverride, deviceId: undefined }),
    ).catch(ignoreFetchFailure);
  }, [dispatch, boardId, token]);
}

function BoardPreviewInbox({ boardId }: { boardId: string }) {
  const isOpen = useAppSelector(getIsInboxOpen);
  const elementIds = useAppSelector(getInboxElementIds);
  if (!isOpen) return null;

  return (
    <aside className="BoardPreviewInbox" aria-label="Unsorted">
      <List
        listId={boardId}
        currentBoardId={boardId}
        childElementIds={elementIds}
        inListClass={IN_LIST_MODE.IN_LIST_UNSORTED_NOTES}
        listElementProps={{ gridSize: GRID.SMALL.size, permissions: PERMISSION_VALUES.READ_ONLY }}
        isPresentational
      />
    </aside>
  );
}

/** A board with nothing around it and no connection: what the service prints or photographs for an export. */
export function BoardPreviewWorkspace({
  params: { currentBoardId: boardId = '' },
  location: { query },
}: RouteViewProps) {
  const isFetched = useAppSelector(isCurrentBoardFetched);
  const isError = useAppSelector(isCurrentBoardError);
  const viewportRef = useRef<HTMLDivElement>(null);
  usePreviewedBoard(boardId, query[ROUTE_QUERY_KEYS.PERMISSION_TOKENS]);
  useShownBoardsFetch();
  useTrackedUserRecords();

  useLayoutEffect(() => {
    if (viewportRef.current) measurementsRegistry.registerCanvasViewport(viewportRef.current);
    return measurementsRegistry.removeCanvasViewport;
  }, []);

  const className = classNames('Workspace BoardPreviewWorkspace', query[ROUTE_QUERY_KEYS.WORKSPACE_CLASS], {
    'hide-background': query[ROUTE_QUERY_KEYS.HIDE_BACKGROUND] === 'true',
  });
  const viewportClassName = classNames('CanvasViewport BoardPreviewCanvasViewport', {
    'center-canvas': query[ROUTE_QUERY_KEYS.CENTER_CANVAS] === 'true',
  });

  return (
    <div className={className}>
      <CurrentBoardIdSynchroniser />
      <UrlPermissionTokenSynchroniser />
      <BodyBackgroundColor />
      <LargestImageContext value={query[ROUTE_QUERY_KEYS.IMAGE_QUALITY] === 'high'}>
        <div className="WorkspacePositioner">
          <div ref={viewportRef} id={CANVAS_VIEWPORT_ID} className={viewportClassName}>
            {isError && <p role="alert">This board cannot be shown.</p>}
            {isFetched && <BoardPreviewCanvas boardId={boardId} isDocument isMeasured />}
          </div>
          {isFetched && query[ROUTE_QUERY_KEYS.HIDE_INBOX] !== 'true' && <BoardPreviewInbox boardId={boardId} />}
        </div>
      </LargestImageContext>
    </div>
  );
}
