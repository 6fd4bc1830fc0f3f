import type { RootState } from '../../store/storeTypes.ts';

export const getPresentation = (state: RootState) => state.get('app').get('presentation');

export const getIsPresentationMode = (state: RootState) => getPresentation(state).get('enabled');
export const getFocusedElementId = (state: RootState) => getPresentation(state).get('focusedElementId');
export const getFocusModeStatus = (state: RootState) => getPresentation(state).get('focusModeStatus');

// The settings outlast a presentation, but count only during one.
export const getIsHideCommentsEnabled = (state: RootState) =>
  getIsPresentationMode(state) && getPresentation(state).get('hideComments');
export const getIsEditingDisabled = (state: RootState) =>
  getIsPresentationMode(state) && getPresentation(state).get('disableEditing');
