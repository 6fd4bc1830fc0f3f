import { type MouseEvent, useRef, useState } from 'react';
import { getLinkedElementId, getTitle } from '#common/elements/utils/elementPropertyUtils.ts';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import { ContextMenu } from '../../components/contextMenu/ContextMenu.tsx';
import { EditableTitle } from '../../components/editableTitle/EditableTitle.tsx';
import { getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import { BreadcrumbIcon } from '../../element/board/BreadcrumbIcon.tsx';
import { renameBoard } from '../../element/board/boardTitleActions.ts';
import { useElementDragSource } from '../../element/dnd/useElementDragSource.ts';
import { useElementDropTarget } from '../../element/dnd/useElementDropTarget.ts';
import { getElements } from '../../element/selectors/elementSelector.ts';
import { useFetchedBoard } from '../../element/useFetchedBoard.ts';
import { Link } from '../../routing/Link.tsx';
import { buildBoardUrl } from '../../routing/routePaths.ts';
import { useAppSelector, useAppStore } from '../../store/storeHooks.ts';
import { classNames } from '../../utils/classNames.ts';
import { getClientPoint } from '../../utils/dom/domEventUtil.ts';
import { favouriteDropTarget } from './favouriteDrops.ts';
import { getFavouriteMenuEntries } from './favouriteMenuEntries.ts';

export function FavouriteBoard({ elementId }: { elementId: string }) {
  const store = useAppStore();
  const element = useAppSelector((state) => getElements(state).get(elementId));
  const boardId = getLinkedElementId(element) ?? elementId;
  // Only a board that was shared by a link is missing here. The contents of the others are not needed for their names.
  const board = useFetchedBoard(boardId) ?? element;
  const isCurrent = useAppSelector(getCurrentBoardId) === boardId;
  const [menuPosition, setMenuPosition] = useState<Point>();
  const [isRenaming, setIsRenaming] = useState(false);

  const nodeRef = useRef<HTMLDivElement>(null);
  useElementDragSource({ elementId, nodeRef, canDrag: !isRenaming });
  const target = { element: element ?? { id: elementId }, getState: store.getState };
  const { isHovered } = useElementDropTarget(favouriteDropTarget, target, nodeRef);

  function handleContextMenu(event: MouseEvent) {
    event.preventDefault();
    event.stopPropagation();
    setMenuPosition(getClientPoint(event));
  }

  const icon = <BreadcrumbIcon element={board} isRoot={false} />;
  return (
    <div ref={nodeRef} className={classNames('FavouriteBoard', { hovered: isHovered })}>
      {isRenaming ? (
        <div className="sidebar-row">
          {icon}
          <EditableTitle
            element={board}
            elementId={boardId}
            isEditable
            isEditing
            selectAllOnEdit
            onUpdate={(edit) => store.dispatch(renameBoard({ element: board, ...edit }))}
            onStartEditing={() => setIsRenaming(true)}
            onStopEditing={() => setIsRenaming(false)}
          />
        </div>
      ) : (
        <Link
          className="sidebar-row"
          to={buildBoardUrl({ boardId })}
          aria-current={isCurrent && 'page'}
          draggable={false}
          onContextMenu={handleContextMenu}
        >
          {icon}
          <span className="label">{getTitle(board)}</span>
        </Link>
      )}
      {menuPosition && (
        <ContextMenu
          position={menuPosition}
          items={getFavouriteMenuEntries(store, { elementId, boardId, onRename: () => setIsRenaming(true) })}
          onClose={() => setMenuPosition(undefined)}
        />
      )}
    </div>
  );
}
