import { Map, type MapOf } from 'immutable';
import type { currentBoardIdSet } from '../../currentBoard/currentBoardIdActions.ts';
import { CURRENT_BOARD_ID_SET } from '../../currentBoard/currentBoardIdConstants.ts';
import { isPlatformIframe } from '../../platform/platformDetailsUtils.ts';
import { platformSingleton } from '../../platform/platformSingleton.ts';
import type { PreviewAction } from './previewActions.ts';
import {
  PREVIEW_MODE_END,
  PREVIEW_MODE_START,
  PREVIEW_MODES,
  PUBLISH_PREVIEW_PASSWORD_VALIDATED,
} from './previewConstants.ts';

type Preview = { mode: keyof typeof PREVIEW_MODES; startingBoardId: string | null; passwordValidated: boolean };

const initialState = Map<Preview>({ mode: PREVIEW_MODES.DEFAULT, startingBoardId: null, passwordValidated: false });

export function previewReducer(
  state = initialState,
  action: PreviewAction | ReturnType<typeof currentBoardIdSet>,
): MapOf<Preview> {
  switch (action.type) {
    case CURRENT_BOARD_ID_SET:
      // The trail of an embedded page begins at the board that was embedded.
      if (!isPlatformIframe(platformSingleton) || state.get('startingBoardId')) return state;
      return state.set('startingBoardId', action.boardId ?? null);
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
