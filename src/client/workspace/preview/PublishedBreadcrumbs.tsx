import { getTitle } from '#common/elements/utils/elementPropertyUtils.ts';
import { Button } from '../../components/buttons/Button.tsx';
import { Icon } from '../../components/icons/Icon.tsx';
import { getElementByIdSelector } from '../../element/selectors/elementSelector.ts';
import { navigateToBoard } from '../../routing/navigationActions.ts';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import { getPublishedBreadcrumbIds } from './previewBreadcrumbSelector.ts';
import './PublishedBreadcrumbs.scss';

function PublishedBreadcrumb({ boardId }: { boardId: string }) {
  const dispatch = useAppDispatch();
  const title = useAppSelector((state) => getTitle(getElementByIdSelector(state, { elementId: boardId })));

  return (
    <Button onClick={() => dispatch(navigateToBoard({ boardId }))}>
      <span>{title || 'Untitled'}</span>
      <Icon name="chevron-right" />
    </Button>
  );
}

/** The way back up for visitors, who have no tools row. */
export function PublishedBreadcrumbs() {
  const idsAbove = useAppSelector(getPublishedBreadcrumbIds).slice(0, -1);
  if (idsAbove.length === 0) return null;

  return (
    <nav className="PublishedBreadcrumbs" aria-label="Boards">
      {idsAbove.map((boardId) => (
        <PublishedBreadcrumb key={boardId} boardId={boardId} />
      ))}
    </nav>
  );
}
