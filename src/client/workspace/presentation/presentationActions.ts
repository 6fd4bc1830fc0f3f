import { withAnalytics } from '../../analytics/analyticsGateway.ts';
import { closeAllPopupsIfRequired } from '../../components/popupPanel/popupActions.ts';
import { finishCurrentEditing } from '../../element/editing/currentlyEditingActions.ts';
import { deselectAllElements } from '../../element/selection/selectionActions.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { enterFullscreen, exitFullscreen } from '../../utils/browserUtils.ts';
import {
  PRESENTATION_FOCUS_ELEMENT_ACTIVE,
  PRESENTATION_FOCUS_ELEMENT_APPEARING,
  PRESENTATION_FOCUS_ELEMENT_DISAPPEARING,
  PRESENTATION_FOCUS_ELEMENT_INACTIVE,
  PRESENTATION_MODE_END,
  PRESENTATION_MODE_SETTINGS_UPDATE,
  PRESENTATION_MODE_START,
  type PresentationSettings,
} from './presentationConstants.ts';
import { getIsPresentationMode, getPresentation } from './presentationSelector.ts';

const presentationStarted = () => ({ type: PRESENTATION_MODE_START }) as const;
const presentationEnded = () => ({ type: PRESENTATION_MODE_END }) as const;

export const updatePresentationModeSettings = (settings: Partial<PresentationSettings>) =>
  ({ type: PRESENTATION_MODE_SETTINGS_UPDATE, settings }) as const;

export const focusElementAppearing = (elementId: string) =>
  ({ type: PRESENTATION_FOCUS_ELEMENT_APPEARING, elementId }) as const;
export const focusElementActive = () => ({ type: PRESENTATION_FOCUS_ELEMENT_ACTIVE }) as const;
export const focusElementDisappearing = () => ({ type: PRESENTATION_FOCUS_ELEMENT_DISAPPEARING }) as const;
export const focusElementInactive = () => ({ type: PRESENTATION_FOCUS_ELEMENT_INACTIVE }) as const;

export type PresentationAction = ReturnType<
  | typeof presentationStarted
  | typeof presentationEnded
  | typeof updatePresentationModeSettings
  | typeof focusElementAppearing
  | typeof focusElementActive
  | typeof focusElementDisappearing
  | typeof focusElementInactive
>;

/** Starts with the settings as they were last chosen. */
export const startPresentationMode = (): AppThunk => (dispatch, getState) => {
  dispatch(finishCurrentEditing());
  dispatch(deselectAllElements());
  dispatch(closeAllPopupsIfRequired());
  dispatch(presentationStarted());
  enterFullscreen();
  withAnalytics(({ events }) => events.presentationEntered(getPresentation(getState()).toObject()));
};

export const endPresentationMode = (): AppThunk => (dispatch) => {
  dispatch(presentationEnded());
  exitFullscreen();
};

export const togglePresentationMode = (): AppThunk => (dispatch, getState) =>
  dispatch(getIsPresentationMode(getState()) ? endPresentationMode() : startPresentationMode());
