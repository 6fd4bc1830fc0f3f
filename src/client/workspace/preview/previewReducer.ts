import { Map, type MapOf } from 'immutable';
import type { PreviewAction } from './previewActions.ts';
import {
  PREVIEW_MODE_END,
  PREVIEW_MODE_START,
  PREVIEW_MODES,
  PUBLISH_PREVIEW_PASSWORD_VALIDATED,
} from './previewConstants.ts';

type Preview = { mode: keyof typeof PREVIEW_MODES; startingBoardId: string | null; passwordValidated: boolean };

const initialState = Map<Preview>({ mode: PREVIEW_MODES.DEFAULT, startingBoardId: null, passwordValidated: false });

export function previewReducer(state = initialState, action: PreviewAction): MapOf<Preview> {
  switch (action.type) {
    case PREVIEW_MODE_START:
      return state.set('mode', action.mode).set('startingBoardId', action.startingBoardId);
    case PUBLISH_PREVIEW_PASSWORD_VALIDATED:
      return state.set('passwordValidated', true);
    case PREVIEW_MODE_END:
      return initialState;
    default:
      return state;
  }
}
