import { useRef } from 'react';
import { ElementCreationSource } from '#common/elements/elementConstants.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import { buildListLocation } from '#common/elements/utils/elementLocationUtils.ts';
import { getLinkedElementId, getTitle } from '#common/elements/utils/elementPropertyUtils.ts';
import { isBoardLike } from '#common/elements/utils/elementTypeUtils.ts';
import { IN_LIST_MODE } from '#common/inList/listTypes.ts';
import { Button } from '../../components/buttons/Button.tsx';
import { Icon } from '../../components/icons/Icon.tsx';
import { getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import { createNewElement } from '../../element/actions/elementCreateActions.ts';
import { unlessRefused } from '../../element/actions/RefusedEditError.ts';
import type { DropMonitor } from '../../element/dnd/dndTypes.ts';
import { useElementDragSource } from '../../element/dnd/useElementDragSource.ts';
import { getElementChildIdsSorted } from '../../element/selectors/elementChildrenSelector.ts';
import { getElements } from '../../element/selectors/elementSelector.ts';
import { List } from '../../list/List.tsx';
import { Link } from '../../routing/Link.tsx';
import { buildBoardUrl } from '../../routing/routePaths.ts';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import { getGridSize } from '../../utils/grid/gridSizeSelector.ts';
import { getElementPermissions } from '../../utils/permissions/permissionsSelector.ts';
import { BreadcrumbIcon } from '../breadcrumbs/Components/BreadcrumbIcon.tsx';
import { useRootBoardFetch } from '../rootList/useRootList.ts';

const getFavouriteIds = getElementChildIdsSorted();

const takesOnlyBoards = (_props: unknown, monitor: DropMonitor) =>
  monitor.getItem().draggedElements?.every(isBoardLike) ?? false;

function FavouriteBoard({ elementId }: { elementId: string }) {
  const element = useAppSelector((state) => getElements(state).get(elementId));
  const boardId = getLinkedElementId(element) ?? elementId;
  const board = useAppSelector((state) => getElements(state).get(boardId)) ?? element;
  const isCurrent = useAppSelector(getCurrentBoardId) === boardId;
  const nodeRef = useRef<HTMLDivElement>(null);
  useElementDragSource({ elementId, nodeRef, canDrag: true });

  return (
    <div ref={nodeRef} className="FavouriteBoard">
      <Link
        className="sidebar-row"
        to={buildBoardUrl({ boardId })}
        aria-current={isCurrent && 'page'}
        draggable={false}
      >
        <BreadcrumbIcon element={board} isRoot={false} />
        <span className="label">{getTitle(board)}</span>
      </Link>
    </div>
  );
}

export function FavouriteBoards({ rootId }: { rootId: string }) {
  const dispatch = useAppDispatch();
  const ids = useAppSelector((state) => getFavouriteIds(state, { elementId: rootId }));
  const gridSize = useAppSelector(getGridSize);
  const permissions = useAppSelector((state) => getElementPermissions(state, { elementId: rootId }));
  useRootBoardFetch(rootId);

  const addBoard = () =>
    dispatch(
      createNewElement({
        elementType: ElementType.BOARD_TYPE,
        creationSource: ElementCreationSource.SIDEBAR,
        location: buildListLocation({ listId: rootId, index: ids.length }),
        content: { title: 'New Folder' },
      }),
    );

  return (
    <nav className="FavouriteBoards" aria-label="Your boards" data-scrollable>
      <h2>Your boards</h2>
      <List
        listId={rootId}
        currentBoardId={rootId}
        childElementIds={ids}
        inListClass={IN_LIST_MODE.IN_LIST_QUICK_NOTES}
        listElementProps={{ gridSize, permissions, ElementComponent: FavouriteBoard }}
        listCanDropFn={takesOnlyBoards}
        placeholderComponent={<p className="tip">Drag a board here</p>}
      />
      <Button className="AddBoardButton sidebar-row" onClick={() => unlessRefused(addBoard)}>
        <Icon name="plus" />
        Create new
      </Button>
    </nav>
  );
}
