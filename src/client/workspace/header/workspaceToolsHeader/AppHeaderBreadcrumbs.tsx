import { type RefObject, useLayoutEffect, useMemo, useRef, useState } from 'react';
import { appIsRefreshingCurrentBoardSelector } from '#client/offline/appServerConnection/appServerReconnectionSelector.ts';
import { useAppSelector } from '#client/store/storeHooks.ts';
import { getCurrentUserRootBoardId } from '#client/user/currentUserSelector.ts';
import { useStalledBoolean } from '#client/utils/react/useStalledBoolean.ts';
import { SECOND } from '#common/utils/timeUtil.ts';
import { breadcrumbSelector } from '../../breadcrumbs/breadcrumbSelector.ts';
import { BreadcrumbList } from '../../breadcrumbs/Components/BreadcrumbList.tsx';
import { detachedBreadcrumbIsValidSelector } from '../../breadcrumbs/Components/breadcrumbListSelector.ts';
import { getIsSidebarShown } from '../../sidebar/sidebarSelector.ts';
import './AppHeaderBreadcrumbs.scss';

const TRUNCATE_BUTTON_WIDTH = 50;
const TRAIL_MARGIN = 20;
const MINIMUM_SYNCING_TIME = 2 * SECOND;

function useWidth(nodeRef: RefObject<HTMLElement | null>) {
  const [width, setWidth] = useState(Number.POSITIVE_INFINITY);

  useLayoutEffect(() => {
    const node = nodeRef.current;
    if (!node) return undefined;
    const observer = new ResizeObserver(() => setWidth(node.clientWidth));
    observer.observe(node);
    return () => observer.disconnect();
  }, [nodeRef]);

  return width;
}

/** The way from home to the board in view. For a board that lies outside the user's own, only the way home. */
export function AppHeaderBreadcrumbs() {
  const nodeRef = useRef<HTMLElement>(null);
  const width = useWidth(nodeRef);
  const rootBoardId = useAppSelector(getCurrentUserRootBoardId);
  const { path, detached } = useAppSelector(breadcrumbSelector);
  const isLoading = !useAppSelector(detachedBreadcrumbIsValidSelector) && detached;
  const isSyncing = useStalledBoolean(useAppSelector(appIsRefreshingCurrentBoardSelector), MINIMUM_SYNCING_TIME);
  const hasSidebar = useAppSelector(getIsSidebarShown);
  // What the sidebar lists lies outside home too, and keeps its trail.
  const homePath = useMemo(
    () => [...(rootBoardId ? [rootBoardId] : []), ...(hasSidebar ? path : [])],
    [rootBoardId, hasSidebar, path],
  );

  return (
    <nav ref={nodeRef} className="AppHeaderBreadcrumbs" aria-label="Boards">
      <BreadcrumbList
        path={detached ? homePath : path}
        availableWidth={width - TRUNCATE_BUTTON_WIDTH - TRAIL_MARGIN}
        isBusy={isLoading || isSyncing}
      />
    </nav>
  );
}
