import type { RootState } from '../../store/storeTypes.ts';
import type { InitialisationStep } from './initialisationConstants.ts';

const completionTimeOf = (step: InitialisationStep) => (state: RootState) =>
  state.get('app').get('initialised').get(step, 0);

const isCompleted = (step: InitialisationStep) => (state: RootState) => completionTimeOf(step)(state) > 0;

export const getCurrentUserInitialisedTime = completionTimeOf('currentUser');
export const getWorkspaceLoadIdleTime = completionTimeOf('workspaceLoadIdle');
export const getAppInitCompletedTime = completionTimeOf('appInit');

export const isCurrentUserInitialised = isCompleted('currentUser');
export const isAppInitCompleted = isCompleted('appInit');
export const areBoardHierarchiesInitialised = isCompleted('boardHierarchies');
export const areCustomTemplatesInitialised = isCompleted('customTemplates');

/** Until the aliases are there, one of them may still attach a board to the user's tree. */
export const isDetachedBreadcrumbReady = isCompleted('aliases');
