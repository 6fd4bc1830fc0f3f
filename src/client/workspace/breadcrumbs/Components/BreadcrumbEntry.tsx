import { getCurrentBoardId } from '#client/currentBoard/currentBoardIdSelector.ts';
import { BoardDropTarget } from '#client/element/board/BoardDropTarget.tsx';
import { BreadcrumbIcon } from '#client/element/board/BreadcrumbIcon.tsx';
import { getElementByIdSelector } from '#client/element/selectors/elementSelector.ts';
import { Link } from '#client/routing/Link.tsx';
import { buildBoardUrl } from '#client/routing/routePaths.ts';
import { useAppSelector } from '#client/store/storeHooks.ts';
import { getClosestPermissionId } from '#client/utils/permissions/permissionsSelector.ts';
import type { BreadcrumbPathEntry } from './breadcrumbListSelector.ts';
import './BreadcrumbEntry.scss';

/** Leads to its board, and takes drops for it as its tile does. */
export function BreadcrumbEntry({ entry, isLoading }: { entry: BreadcrumbPathEntry; isLoading?: boolean }) {
  const { elementId, title, isRoot } = entry;
  const element = useAppSelector((state) => getElementByIdSelector(state, { elementId }));
  const isCurrentBoard = useAppSelector(getCurrentBoardId) === elementId;
  const permissionId = useAppSelector((state) => getClosestPermissionId(state, { elementId }));

  const content = (
    <>
      <BreadcrumbIcon element={element} isRoot={isRoot} isLoading={isLoading} />
      <span className="title">{title}</span>
    </>
  );

  if (isCurrentBoard) {
    return (
      <span className="BreadcrumbEntry Breadcrumb" aria-current="page">
        {content}
      </span>
    );
  }

  const link = (
    <Link
      className="BreadcrumbEntry Breadcrumb"
      to={buildBoardUrl({ boardId: elementId, permissionId })}
      draggable={false}
    >
      {content}
    </Link>
  );
  return element ? <BoardDropTarget element={element}>{link}</BoardDropTarget> : link;
}
