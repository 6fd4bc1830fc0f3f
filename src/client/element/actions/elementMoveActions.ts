import { getDescendantIds } from '#common/dataStructures/graphUtils.ts';
import { getFullPath } from '#common/dataStructures/treeUtils.ts';
import type {
  ElementMove,
  ElementMoveAndUpdateAction,
  ElementMoveMultiAction,
  ElementsResetScoresAction,
} from '#common/elements/elementActionTypes.ts';
import { ELEMENT_MOVE_AND_UPDATE, ELEMENT_MOVE_MULTI } from '#common/elements/elementConstants.ts';
import { ELEMENTS_RESET_SCORES } from '#common/elements/elementsConstants.ts';
import type { ElementScore } from '#common/elements/listOrderScores/listPlacement.ts';
import { getBoardIdOfList } from '#common/elements/utils/elementBranchUtils.ts';
import { isLocationInTrash, withFormerPlace } from '#common/elements/utils/elementLocationUtils.ts';
import { getLocation } from '#common/elements/utils/elementPropertyUtils.ts';
import { isLostInTrash } from '#common/elements/utils/elementTrashUtils.ts';
import { getHandWork } from '#common/elements/utils/handWork.ts';
import type { AppThunk, RootState } from '../../store/storeTypes.ts';
import { isAsyncEntityCached } from '../../utils/services/http/asyncResource/asyncResourceUtils.ts';
import { IGNORE_UNDO_REDO_TRANSACTION_ID } from '../../utils/undoRedo/undoRedoConstants.ts';
import { getBoardResource } from '../board/boardSelector.ts';
import { elementGraphSelector, parentIdMapSelector } from '../selectors/elementGraphSelector.ts';
import { getElements } from '../selectors/elementSelector.ts';
import { type ChangeOptions, getChangeFlags } from './changeFlags.ts';
import { type PlacementRequest, placeElements } from './elementPlacement.ts';

/** New scores keep the order the same, so there is nothing to undo or to report. */
const resetElementScores = (scores: ElementScore[]): ElementsResetScoresAction => ({
  type: ELEMENTS_RESET_SCORES,
  scores,
  ...getChangeFlags({ silent: true, transactionId: IGNORE_UNDO_REDO_TRANSACTION_ID }),
});

/** Answers the requests with their final locations, after re-scoring the lists that have no room for them. */
export const resolveLocations =
  <Request extends PlacementRequest>(requests: Request[]): AppThunk<Request[]> =>
  (dispatch, getState) => {
    const isListHeld = (id: string) => !isAsyncEntityCached(getBoardResource(getState(), id));
    const { placed, resetScores } = placeElements(getElements(getState()), requests, isListHeld);
    // Sent even for a local change: otherwise later places here would mean another order everywhere else.
    if (resetScores.length > 0) dispatch(resetElementScores(resetScores));
    return placed;
  };

/** Whether a move is possible. An element put inside itself would be cut off from every board, with its contents. */
const isPossibleMove = (state: RootState, { id, location }: ElementMove) =>
  getElements(state).has(id) && !getFullPath(parentIdMapSelector(state), location.parentId).includes(id);

/** What the trash does not list, the service keeps if others have put more into it than is known here. */
function getKnownWork(state: RootState, { id, location }: ElementMove) {
  const elements = getElements(state);
  if (!isLocationInTrash(location) || !isLostInTrash(elements.get(id))) return undefined;
  const ids = [id, ...getDescendantIds(elementGraphSelector(state), id)];
  return { knownWork: ids.flatMap((each) => getHandWork(elements.get(each))) };
}

const completeMoves =
  (moves: ElementMove[]): AppThunk<ElementMove[]> =>
  (dispatch, getState) => {
    const placed = dispatch(resolveLocations(moves.filter((move) => isPossibleMove(getState(), move))));
    const elements = getElements(getState());
    return placed.map((move) => {
      const from = move.from ?? getLocation(elements.get(move.id));
      const boardId = getBoardIdOfList(elements, move.location);
      return {
        ...move,
        location: withFormerPlace(move.location, from),
        from,
        boardId,
        ...getKnownWork(getState(), move),
      };
    });
  };

type MoveArgs = ChangeOptions & Pick<ElementMoveMultiAction, 'moves' | 'moveOperation' | 'initialMeasurements'>;

/** Moves into one list are placed in the order of the array. Elements that the store does not hold are left out. */
export const moveElements =
  ({ moves: requested, moveOperation, initialMeasurements, ...options }: MoveArgs): AppThunk =>
  (dispatch) => {
    const moves = dispatch(completeMoves(requested));
    if (moves.length === 0) return;

    dispatch<ElementMoveMultiAction>({
      type: ELEMENT_MOVE_MULTI,
      moves,
      ...(moveOperation && { moveOperation }),
      ...(initialMeasurements && { initialMeasurements }),
      ...getChangeFlags(options),
    });
  };

export const atomicMoveAndUpdate =
  ({
    id,
    location,
    changes,
    touchedStrokeIds,
    ...options
  }: ChangeOptions & PlacementRequest & Pick<ElementMoveAndUpdateAction, 'changes' | 'touchedStrokeIds'>): AppThunk =>
  (dispatch) => {
    const [move] = dispatch(completeMoves([{ id, location }]));
    if (!move) return;
    dispatch<ElementMoveAndUpdateAction>({
      type: ELEMENT_MOVE_AND_UPDATE,
      ...move,
      changes,
      ...(touchedStrokeIds && { touchedStrokeIds }),
      ...getChangeFlags(options),
    });
  };
