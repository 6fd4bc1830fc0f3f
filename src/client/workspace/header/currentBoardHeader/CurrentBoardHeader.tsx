import { lazyView } from '#client/routing/lazyView.tsx';
import { useAppSelector } from '#client/store/storeHooks.ts';
import { ExportUtil } from '../../export/ExportUtil.tsx';
import { isCurrentBoardLocked } from '../../passwordProtected/lockedPreviewSelector.ts';
import { CurrentBoardHeaderStatus } from './CurrentBoardHeaderStatus.tsx';
import { CurrentBoardHeaderTitle } from './CurrentBoardHeaderTitle.tsx';
import { CurrentBoardMenuUtil } from './CurrentBoardMenuUtil.tsx';
import { MadeWithQuorvineUtil } from './MadeWithQuorvineUtil.tsx';
import { SaveToHomeButton } from './SaveToHomeButton.tsx';
import { HeaderShareButtonUtil } from './shareUtil/HeaderShareButtonUtil.tsx';
import { ViewUtil } from './viewUtil/ViewUtil.tsx';
import './CurrentBoardHeader.scss';

const PublishedBreadcrumbs = lazyView(() => import('../../preview/PublishedBreadcrumbs.tsx'), 'PublishedBreadcrumbs');
const ExitPreviewButton = lazyView(() => import('../../preview/ExitPreviewButton.tsx'), 'ExitPreviewButton');

/** What says something of the board, or does something with it. */
const BoardUtils = () => (
  <>
    <CurrentBoardHeaderTitle />
    <CurrentBoardHeaderStatus />
    <ViewUtil />
    <ExportUtil />
    <CurrentBoardMenuUtil />
    <HeaderShareButtonUtil />
    <SaveToHomeButton />
  </>
);

/** `isAlone`: there is no tools row above it, as for guests, embedded boards and the publish preview. */
export function CurrentBoardHeader({ isAlone }: { isAlone: boolean }) {
  const isLocked = useAppSelector(isCurrentBoardLocked);
  return (
    <div className="CurrentBoardHeader">
      {isAlone && <PublishedBreadcrumbs />}
      {!isLocked && <BoardUtils />}
      <MadeWithQuorvineUtil />
      {isAlone && <ExitPreviewButton />}
    </div>
  );
}
