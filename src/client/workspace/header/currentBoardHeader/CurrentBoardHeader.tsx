import { lazyView } from '../../../routing/lazyView.tsx';
import { ExportUtil } from '../../export/ExportUtil.tsx';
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

/** `isAlone`: there is no tools row above it, as for guests, embedded boards and the publish preview. */
export const CurrentBoardHeader = ({ isAlone }: { isAlone: boolean }) => (
  <div className="CurrentBoardHeader">
    {isAlone && <PublishedBreadcrumbs />}
    <CurrentBoardHeaderTitle />
    <CurrentBoardHeaderStatus />
    <ViewUtil />
    <ExportUtil />
    <CurrentBoardMenuUtil />
    <HeaderShareButtonUtil />
    <SaveToHomeButton />
    <MadeWithQuorvineUtil />
    {isAlone && <ExitPreviewButton />}
  </div>
);
