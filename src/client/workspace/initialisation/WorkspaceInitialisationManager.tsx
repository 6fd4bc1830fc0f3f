import { useEffect } from 'react';
import { SECOND } from '#common/utils/timeUtil.ts';
import { appSetInitialised } from '../../app/initialisation/initialisationActions.ts';
import {
  areBoardHierarchiesInitialised,
  isAppInitCompleted,
  isCurrentUserInitialised,
} from '../../app/initialisation/initialisationSelector.ts';
import { getIsLocalCacheHydrated } from '../../offline/cache/localCacheSelector.ts';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import { getCurrentUserIsGuest } from '../../user/currentUserSelector.ts';
import { cancelIC, rIC } from '../../utils/rIC.ts';
import { initialiseWorkspace } from './workspaceInitialisationActions.ts';
import { workspaceInitialisationMonitoringSingleton as monitor } from './workspaceInitialisationMonitoringSingleton.ts';

function useInitialisationMonitoring() {
  const areHierarchiesReady = useAppSelector(areBoardHierarchiesInitialised);

  useEffect(() => monitor.initialiseTimer(), []);

  useEffect(() => {
    if (areHierarchiesReady) monitor.setActivityIndicatorsInitialised();
  }, [areHierarchiesReady]);
}

const RETRY_INTERVAL = 5 * SECOND;

/** A page that has opened from the snapshot while the service is away keeps asking until it is back. */
function useRestoredWorkspaceRetry() {
  const dispatch = useAppDispatch();
  const isWaiting = useAppSelector(
    (state) => getIsLocalCacheHydrated(state) && !(isCurrentUserInitialised(state) && isAppInitCompleted(state)),
  );

  useEffect(() => {
    if (!isWaiting) return;
    const timer = setInterval(() => dispatch(initialiseWorkspace()), RETRY_INTERVAL);
    return () => clearInterval(timer);
  }, [dispatch, isWaiting]);
}

export function WorkspaceInitialisationManager() {
  const dispatch = useAppDispatch();
  const isGuest = useAppSelector(getCurrentUserIsGuest);

  useEffect(() => dispatch(initialiseWorkspace()), [dispatch, isGuest]);

  useEffect(() => {
    const request = rIC(() => dispatch(appSetInitialised({ workspaceLoadIdle: true })));
    return () => cancelIC(request);
  }, [dispatch]);

  useRestoredWorkspaceRetry();
  useInitialisationMonitoring();
  return null;
}
