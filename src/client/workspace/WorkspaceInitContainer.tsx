import { isAnalyticsConfigured } from '../analytics/analyticsConsent.ts';
import { CurrentBoardIdSynchroniser } from '../app/CurrentBoardIdSynchroniser.tsx';
import { selectIsSplashVisible } from '../auth/modals/splash/splashSelector.ts';
import { SocketConnectionStatusError } from '../components/error/SocketConnectionStatusError.tsx';
import { WorkspaceErrorNoticeManager } from '../components/error/WorkspaceErrorNoticeManager.tsx';
import { InitialPageLoader } from '../components/loaders/PageLoader.tsx';
import { RouteModalManager } from '../components/modal/RouteModalManager.tsx';
import { getCurrentBoardId } from '../currentBoard/currentBoardIdSelector.ts';
import { UrlQueryElementFilterSynchroniser } from '../element/elementFilter/UrlQueryElementFilterSynchroniser.tsx';
import { lazyView } from '../routing/lazyView.tsx';
import type { RouteViewProps } from '../routing/matchRoutes.ts';
import { useAppSelector } from '../store/storeHooks.ts';
import { UrlPermissionTokenSynchroniser } from '../utils/permissions/UrlPermissionTokenSynchroniser.tsx';
import { BoardLoadManager } from './BoardLoadManager.tsx';
import { useShowLoader } from './decorators/useShowLoader.ts';
import { WorkspaceRootRedirectionManager } from './decorators/WorkspaceRootRedirectionManager.tsx';
import { WorkspaceInitialisationManager } from './initialisation/WorkspaceInitialisationManager.tsx';
import { UrlBoardPermissionIdSynchroniser } from './permissions/UrlBoardPermissionIdSynchroniser.tsx';
import { WorkspaceContainer } from './WorkspaceContainer.tsx';

const PermissionAnalyticsOnInitialisation = lazyView(
  () => import('./permissions/PermissionAnalyticsOnInitialisation.ts'),
  'PermissionAnalyticsOnInitialisation',
);

/** The view of "/" and of every board's route. The managers act in the order in which they stand here. */
export function WorkspaceInitContainer({ location, routes, children }: RouteViewProps) {
  const currentBoardId = useAppSelector(getCurrentBoardId);
  const showLoader = useShowLoader();
  const isSplashVisible = useAppSelector((state) => selectIsSplashVisible(state, location));
  const content =
    showLoader || !currentBoardId ? <InitialPageLoader /> : <WorkspaceContainer currentBoardId={currentBoardId} />;

  return (
    <div className="WorkspaceInitContainer">
      <CurrentBoardIdSynchroniser />
      <WorkspaceInitialisationManager />
      <UrlQueryElementFilterSynchroniser />
      <WorkspaceRootRedirectionManager />
      <UrlBoardPermissionIdSynchroniser />
      <UrlPermissionTokenSynchroniser />
      {isAnalyticsConfigured() && <PermissionAnalyticsOnInitialisation />}
      <BoardLoadManager />
      {!isSplashVisible && content}
      <RouteModalManager routes={routes}>{children}</RouteModalManager>
      <SocketConnectionStatusError />
      <WorkspaceErrorNoticeManager />
    </div>
  );
}
