import { Map, type MapOf } from 'immutable';
import type { CurrentBoardIdSetAction } from '../../currentBoard/currentBoardIdActions.ts';
import { CURRENT_BOARD_ID_SET } from '../../currentBoard/currentBoardIdConstants.ts';
import type { PresentationAction } from './presentationActions.ts';
import {
  type FocusModeStatus,
  PRESENTATION_FOCUS_ELEMENT_ACTIVE,
  PRESENTATION_FOCUS_ELEMENT_APPEARING,
  PRESENTATION_FOCUS_ELEMENT_DISAPPEARING,
  PRESENTATION_FOCUS_ELEMENT_INACTIVE,
  PRESENTATION_MODE_END,
  PRESENTATION_MODE_SETTINGS_UPDATE,
  PRESENTATION_MODE_START,
  type PresentationSettings,
} from './presentationConstants.ts';

type Presentation = PresentationSettings & {
  enabled: boolean;
  focusedElementId: string | null;
  focusModeStatus: FocusModeStatus;
};

const initialState = Map<Presentation>({
  enabled: false,
  hideComments: false,
  disableEditing: false,
  isFocusModeAllowed: true,
  focusedElementId: null,
  focusModeStatus: 'INACTIVE',
});

const withoutFocus = (state: MapOf<Presentation>) =>
  state.set('focusedElementId', null).set('focusModeStatus', 'INACTIVE');

export function presentationReducer(
  state = initialState,
  action: PresentationAction | CurrentBoardIdSetAction,
): MapOf<Presentation> {
  switch (action.type) {
    case PRESENTATION_MODE_START:
      return state.set('enabled', true);
    case PRESENTATION_MODE_SETTINGS_UPDATE:
      return Map({ ...state.toObject(), ...action.settings } as Presentation);
    case PRESENTATION_MODE_END:
      return withoutFocus(state).set('enabled', false);
    case PRESENTATION_FOCUS_ELEMENT_APPEARING:
      return state.set('focusedElementId', action.elementId).set('focusModeStatus', 'APPEARING');
    case PRESENTATION_FOCUS_ELEMENT_ACTIVE:
      return state.set('focusModeStatus', 'ACTIVE');
    case PRESENTATION_FOCUS_ELEMENT_DISAPPEARING:
      return state.set('focusModeStatus', 'DISAPPEARING');
    case PRESENTATION_FOCUS_ELEMENT_INACTIVE:
    case CURRENT_BOARD_ID_SET:
      return withoutFocus(state);
    default:
      return state;
  }
}
