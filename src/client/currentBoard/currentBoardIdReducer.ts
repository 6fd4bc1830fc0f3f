import { Map, type MapOf } from 'immutable';
import type { CurrentBoardIdAction } from './currentBoardIdActions.ts';
import { CURRENT_BOARD_ID_SET, VISIBLE_BOARD_ID_SET } from './currentBoardIdConstants.ts';

type CurrentBoardIdFields = {
  initialized: boolean;
  restored: boolean;
  current: string | null;
  /** A board shown in place of the current one, such as a template. */
  visible: string | null;
};

type CurrentBoardIdState = MapOf<CurrentBoardIdFields>;

const initialState = Map<CurrentBoardIdFields>({ initialized: false, restored: false, current: null, visible: null });

export function currentBoardIdReducer(
  state: CurrentBoardIdState = initialState,
  action: CurrentBoardIdAction,
): CurrentBoardIdState {
  switch (action.type) {
    case CURRENT_BOARD_ID_SET:
      return state
        .set('initialized', true)
        .set('restored', action.restored ?? false)
        .set('visible', null)
        .set('current', action.boardId);
    case VISIBLE_BOARD_ID_SET:
      return state.set('visible', action.boardId);
    default:
      return state;
  }
}
