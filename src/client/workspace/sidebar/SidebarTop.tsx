import { useRef } from 'react';
import { FOLDER_DEFAULT_TITLE } from '#common/boards/boardConstants.ts';
import { ElementCreationSource } from '#common/elements/elementConstants.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import { buildListLocation } from '#common/elements/utils/elementLocationUtils.ts';
import { IN_LIST_MODE } from '#common/inList/listTypes.ts';
import { Button } from '../../components/buttons/Button.tsx';
import { Icon } from '../../components/icons/Icon.tsx';
import { createNewElement } from '../../element/actions/elementCreateActions.ts';
import { unlessRefused } from '../../element/actions/RefusedEditError.ts';
import { useElementDropTarget } from '../../element/dnd/useElementDropTarget.ts';
import { getElementChildIdsSorted } from '../../element/selectors/elementChildrenSelector.ts';
import { List } from '../../list/List.tsx';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import { classNames } from '../../utils/classNames.ts';
import { getGridSize } from '../../utils/grid/gridSizeSelector.ts';
import { getElementPermissions } from '../../utils/permissions/permissionsSelector.ts';
import { useRootBoardFetch } from '../rootList/useRootList.ts';
import { FavouriteBoard } from './FavouriteBoard.tsx';
import { favouritesDropTarget, takesOnlyBoards } from './favouriteDrops.ts';

const getFavouriteIds = getElementChildIdsSorted();

/** The user's favourite boards. */
export function SidebarTop({ rootId }: { rootId: string }) {
  const dispatch = useAppDispatch();
  const ids = useAppSelector((state) => getFavouriteIds(state, { elementId: rootId }));
  const gridSize = useAppSelector(getGridSize);
  const permissions = useAppSelector((state) => getElementPermissions(state, { elementId: rootId }));
  const nodeRef = useRef<HTMLElement>(null);
  const { isHovered } = useElementDropTarget(favouritesDropTarget, { rootId }, nodeRef);
  useRootBoardFetch(rootId);

  const addBoard = () =>
    dispatch(
      createNewElement({
        elementType: ElementType.BOARD_TYPE,
        creationSource: ElementCreationSource.SIDEBAR,
        location: buildListLocation({ listId: rootId, index: ids.length }),
        content: { title: FOLDER_DEFAULT_TITLE },
      }),
    );

  return (
    <nav
      ref={nodeRef}
      className={classNames('SidebarTop', { hovered: isHovered })}
      aria-label="Your boards"
      data-scrollable
    >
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
