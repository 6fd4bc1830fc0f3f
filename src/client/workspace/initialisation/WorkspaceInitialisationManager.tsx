import { useEffect } from 'react';
import { appSetInitialised } from '../../app/initialisation/initialisationActions.ts';
import { areBoardHierarchiesInitialised } from '../../app/initialisation/initialisationSelector.ts';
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

export function WorkspaceInitialisationManager() {
  const dispatch = useAppDispatch();
  const isGuest = useAppSelector(getCurrentUserIsGuest);

  useEffect(() => dispatch(initialiseWorkspace()), [dispatch, isGuest]);

  useEffect(() => {
    const request = rIC(() => dispatch(appSetInitialised({ workspaceLoadIdle: true })));
    return () => cancelIC(request);
  }, [dispatch]);

  useInitialisationMonitoring();
  return null;
}
