import { getElementId, getTitle } from '#common/elements/utils/elementPropertyUtils.ts';
import { Button } from '../../components/buttons/Button.tsx';
import { Icon } from '../../components/icons/Icon.tsx';
import { navigateToBoard } from '../../routing/navigationActions.ts';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import { getPublishedBreadcrumbBoards } from './previewBreadcrumbSelector.ts';
import './PublishedBreadcrumbs.scss';

/** The way back up for visitors, who have no tools row. */
export function PublishedBreadcrumbs() {
  const dispatch = useAppDispatch();
  const boards = useAppSelector(getPublishedBreadcrumbBoards);
  if (boards.length === 0) return null;

  return (
    <nav className="PublishedBreadcrumbs" aria-label="Boards">
      {boards.map((board) => {
        const boardId = getElementId(board) ?? '';
        return (
          <Button key={boardId} onClick={() => dispatch(navigateToBoard({ boardId }))}>
            <span>{getTitle(board) || 'Untitled'}</span>
            <Icon name="chevron-right" />
          </Button>
        );
      })}
    </nav>
  );
}
