import { Map } from 'immutable';
import type { BoardEditorTimes } from '#common/api/sharingApi.ts';

const BOARD_EDITORS_LOAD = 'BOARD_EDITORS_LOAD';

export const loadBoardEditors = (elementId: string, editors: BoardEditorTimes[]) =>
  ({ type: BOARD_EDITORS_LOAD, elementId, editors }) as const;

/** By board id. */
type BoardEditorsState = Map<string, BoardEditorTimes[]>;

export const boardEditorsReducer = (
  state: BoardEditorsState = Map(),
  action: ReturnType<typeof loadBoardEditors>,
): BoardEditorsState => (action.type === BOARD_EDITORS_LOAD ? state.set(action.elementId, action.editors) : state);
