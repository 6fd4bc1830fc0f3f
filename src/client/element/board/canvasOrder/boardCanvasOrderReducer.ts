import { Map as ImMap } from 'immutable';
import type { boardCanvasOrderLoad } from '#common/boards/boardActions.ts';
import { BOARD_CANVAS_ORDER_LOAD } from '#common/boards/boardConstants.ts';

type CanvasOrderState = ImMap<string, unknown>;

export function boardCanvasOrderReducer(
  state: CanvasOrderState = ImMap(),
  action: ReturnType<typeof boardCanvasOrderLoad>,
): CanvasOrderState {
  return action.type === BOARD_CANVAS_ORDER_LOAD && action.canvasOrder ? state.merge(action.canvasOrder) : state;
}
