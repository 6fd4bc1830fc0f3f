import type { AppAction } from '#common/actions/actionTypes.ts';
import { type BatchAction, flattenBatch, isBatchAction } from '#common/actions/batchActions.ts';
import { isAction } from '#common/actionUtils.ts';
import type { ElementMove, ElementMoveMultiAction } from '#common/elements/elementActionTypes.ts';
import { ELEMENT_MOVE_MULTI } from '#common/elements/elementConstants.ts';
import { isOvertakenPush } from '#common/elements/utils/overtakenPush.ts';

const getMoves = (action: AppAction) =>
  isAction<ElementMoveMultiAction>(action, ELEMENT_MOVE_MULTI) ? action.moves : [];

type Mapped = AppAction | BatchAction | ElementMoveMultiAction;

function replaceMoves(action: AppAction, change: (move: ElementMove) => ElementMove): Mapped {
  if (isBatchAction(action))
    return { ...action, payload: action.payload.map((member) => replaceMoves(member, change)) };
  return isAction<ElementMoveMultiAction>(action, ELEMENT_MOVE_MULTI)
    ? { ...action, moves: action.moves.map(change) }
    : action;
}

/** Somebody else's moves with this user's unanswered ones after them, as the service is about to apply them. */
export function withUnansweredMoves(action: AppAction, unanswered: readonly AppAction[]) {
  if (flattenBatch(action).flatMap(getMoves).length === 0) return action;
  const own = unanswered.flatMap(flattenBatch).flatMap(getMoves);
  const applyOwn = (move: ElementMove, next: ElementMove): ElementMove =>
    next.id !== move.id || next.noSync || isOvertakenPush(next, move.location) ? move : { ...move, ...next };
  return own.length > 0 ? replaceMoves(action, (move) => own.reduce(applyOwn, move)) : action;
}
