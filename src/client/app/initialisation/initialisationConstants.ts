export const APP_SET_INITIALISED = 'APP_SET_INITIALISED';

export const INITIALISATION_STEPS = [
  'pageLoad',
  'workspaceLoadIdle',
  'currentUser',
  'remoteUsers',
  'aliases',
  'boardSummaries',
  'boardHierarchies',
  'customTemplates',
  'socketConnection',
  'appInit',
] as const;
export type InitialisationStep = (typeof INITIALISATION_STEPS)[number];
