import { useEffect, useLayoutEffect } from 'react';
import { appSetInitialised } from '../../app/initialisation/initialisationActions.ts';
import { areBoardHierarchiesInitialised } from '../../app/initialisation/initialisationSelector.ts';
import { useMarkSeenNotifications } from '../../notifications/useMarkSeenNotifications.ts';
import { useNewCountBadges } from '../../notifications/useNewCountBadges.ts';
import { useNotificationsRefetch } from '../../notifications/useNotificationsRefetch.ts';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import { getCurrentUserIsGuest } from '../../user/currentUserSelector.ts';
import { cancelIC, rIC } from '../../utils/rIC.ts';
import { selectIsSocketConnected } from '../../utils/socket/socketConnectionSelector.ts';
import { initialiseWorkspace } from './workspaceInitialisationActions.ts';
import { workspaceInitialisationMonitoringSingleton as monitor } from './workspaceInitialisationMonitoringSingleton.ts';

function useInitialisationMonitoring() {
  const areHierarchiesReady = useAppSelector(areBoardHierarchiesInitialised);

  useEffect(() => monitor.initialiseTimer(), []);

  useEffect(() => {
    if (areHierarchiesReady) monitor.setActivityIndicatorsInitialised();
  }, [areHierarchiesReady]);
}

/** A page that was opened without the service, or lost it at once, makes up for its start once the socket is through. */
function useLateInitialisation() {
  const dispatch = useAppDispatch();
  const isConnected = useAppSelector(selectIsSocketConnected);

  useEffect(() => {
    if (isConnected) dispatch(initialiseWorkspace());
  }, [dispatch, isConnected]);
}

export function WorkspaceInitialisationManager() {
  const dispatch = useAppDispatch();
  const isGuest = useAppSelector(getCurrentUserIsGuest);

  // The requests leave before the paint: after it, they would wait until the board's answer has been worked through.
  useLayoutEffect(() => dispatch(initialiseWorkspace()), [dispatch, isGuest]);

  useEffect(() => {
    const request = rIC(() => dispatch(appSetInitialised({ workspaceLoadIdle: true })));
    return () => cancelIC(request);
  }, [dispatch]);

  useLateInitialisation();
  useInitialisationMonitoring();
  useMarkSeenNotifications();
  useNewCountBadges();
  useNotificationsRefetch();
  return null;
}
