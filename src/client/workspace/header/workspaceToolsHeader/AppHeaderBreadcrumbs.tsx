import { getColor, getTitle } from '#common/elements/utils/elementPropertyUtils.ts';
import { Icon } from '../../../components/icons/Icon.tsx';
import { getCurrentBoard, getCurrentBoardId } from '../../../currentBoard/currentBoardIdSelector.ts';
import { getColorCssValue } from '../../../element/utils/elementColorStyleUtils.ts';
import { Link } from '../../../routing/Link.tsx';
import { buildBoardUrl } from '../../../routing/routePaths.ts';
import { useAppSelector } from '../../../store/storeHooks.ts';
import { getCurrentUserRootBoardId } from '../../../user/currentUserSelector.ts';
import './AppHeaderBreadcrumbs.scss';

const home = (
  <>
    <Icon name="quorvine-logo-small" />
    <span className="title">Home</span>
  </>
);

function CurrentBoardEntry() {
  const board = useAppSelector(getCurrentBoard);
  if (!board) return null;

  return (
    <>
      <Icon name="chevron-right" />
      <span className="entry" aria-current="page">
        <span className="board-color" style={{ background: getColorCssValue(getColor(board)) ?? undefined }} />
        <span className="title">{getTitle(board)}</span>
      </span>
    </>
  );
}

/** The way home, and the board in view. */
export function AppHeaderBreadcrumbs() {
  const rootBoardId = useAppSelector(getCurrentUserRootBoardId);
  const isHome = useAppSelector(getCurrentBoardId) === rootBoardId;

  return (
    <nav className="AppHeaderBreadcrumbs" aria-label="Boards">
      {isHome || !rootBoardId ? (
        <span className="entry" aria-current="page">
          {home}
        </span>
      ) : (
        <>
          <Link className="entry" to={buildBoardUrl({ boardId: rootBoardId })} draggable={false}>
            {home}
          </Link>
          <CurrentBoardEntry />
        </>
      )}
    </nav>
  );
}
