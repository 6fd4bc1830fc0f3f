import { compact } from 'es-toolkit';
import type { AppAction } from '#common/actions/actionTypes.ts';
import { flattenBatch } from '#common/actions/batchActions.ts';
import { isAction } from '#common/actionUtils.ts';
import type {
  ElementCreateAction,
  ElementDeleteAction,
  ElementMoveMultiAction,
  ElementUpdateAction,
} from '#common/elements/elementActionTypes.ts';
import {
  ELEMENT_CREATE,
  ELEMENT_DELETE,
  ELEMENT_MOVE_AND_UPDATE,
  ELEMENT_MOVE_MULTI,
  ELEMENT_SET_TYPE,
  ELEMENT_UPDATE,
  ElementMoveOperation,
} from '#common/elements/elementConstants.ts';
import type { ImQVElement, ImQVElementMap, MaybeElement } from '#common/elements/elementModel.ts';
import { getBranchElements } from '#common/elements/utils/elementBranchUtils.ts';
import { isElementOnCanvas, isLocationOnCanvas } from '#common/elements/utils/elementLocationUtils.ts';
import { getElementId, getParentId } from '#common/elements/utils/elementPropertyUtils.ts';
import { getTrashMoveAction } from '#common/elements/utils/elementTrashUtils.ts';
import { isLine } from '#common/elements/utils/elementTypeUtils.ts';
import { LINE_EDGES, type LineEdgeName } from '#common/lines/lineConstants.ts';
import { getEdgeBranch, getLineEdge } from '#common/lines/linePropertyUtils.ts';
import { canWrite } from '#common/permissions/permissionUtil.ts';
import { isOwnNewChange } from '../../canvas/middleware/canvasBounds.ts';
import { getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import type { AppMiddleware, AppThunk, RootState } from '../../store/storeTypes.ts';
import { getElementPermissions } from '../../utils/permissions/permissionsSelector.ts';
import { isElementEdit } from '../../utils/socket/editedElementIds.ts';
import { getSavedState } from '../../utils/socket/saveCheck.ts';
import { IGNORE_UNDO_REDO_TRANSACTION_ID } from '../../utils/undoRedo/undoRedoConstants.ts';
import { moveElements } from '../actions/elementMoveActions.ts';
import { updateMultipleElements } from '../actions/elementUpdateActions.ts';
import { getChildElements } from '../dnd/draggedElements.ts';
import { getElements } from '../selectors/elementSelector.ts';
import { freeEdges } from './utils/freedEdges.ts';

const SINGLE_ELEMENT_TYPES: string[] = [ELEMENT_DELETE, ELEMENT_MOVE_AND_UPDATE, ELEMENT_SET_TYPE];

/** The elements that the action may take off their canvas. A column that turns into a board takes its cards off. */
function getLeavingIds(elements: ImQVElementMap, action: AppAction): string[] {
  if (SINGLE_ELEMENT_TYPES.includes(action.type)) return [(action as ElementDeleteAction).id];
  if (!isAction<ElementMoveMultiAction>(action, ELEMENT_MOVE_MULTI)) return [];
  return action.moves
    .filter(({ id, location }) => !isLocationOnCanvas(location) || location.parentId !== getParentId(elements.get(id)))
    .map(({ id }) => id);
}

const getLinesOn = (state: RootState, boardIds: (string | null | undefined)[]) =>
  compact([...new Set(boardIds)])
    .filter((elementId) => canWrite(getElementPermissions(state, { elementId })))
    .flatMap((boardId) => getChildElements(state, boardId).filter(isLine));

function getLinesAround(state: RootState, ids: string[]) {
  const getBoardId = (id: string) => getParentId(getBranchElements(getElements(state), id).find(isElementOnCanvas));
  return getLinesOn(state, ids.map(getBoardId));
}

const pickEdges = (line: MaybeElement, edges: LineEdgeName[]) =>
  Object.fromEntries(edges.map((edge) => [edge, getLineEdge(line, edge)]));

const releaseLostEdges =
  (lines: ImQVElement[], before: ImQVElementMap, transactionId?: number): AppThunk =>
  (dispatch, getState) => {
    const elements = getElements(getState());
    const losses = lines.flatMap((previous) => {
      const id = getElementId(previous) ?? '';
      const line = elements.get(id);
      if (!isElementOnCanvas(line)) return [];

      const held = LINE_EDGES.filter((edge) => getEdgeBranch(elements, line, edge).length > 0);
      const lost = LINE_EDGES.filter(
        (edge) => !held.includes(edge) && getEdgeBranch(before, previous, edge).length > 0,
      );
      const changes = freeEdges(before, previous, lost);
      const isLeftBehind = held.length === 0 && getParentId(line) === getParentId(previous);
      const update = { id, changes, expected: { changes: pickEdges(line, lost) } };
      return lost.length > 0 ? { update, isLeftBehind } : [];
    });
    if (losses.length === 0) return;

    // Somebody else may have joined the lines to other elements meanwhile.
    dispatch(updateMultipleElements({ updates: losses.map(({ update }) => update), transactionId }));
    const moves = losses.flatMap(({ update, isLeftBehind }) => {
      const line = getElements(getState()).get(update.id);
      const move = isLeftBehind && getTrashMoveAction(line);
      return move ? { ...move, expected: { location: move.from, changes: pickEdges(line, LINE_EDGES) } } : [];
    });
    dispatch(moveElements({ moves, moveOperation: ElementMoveOperation.CONNECTION_TRASH, transactionId }));
  };

/**
 * One person has joined a line to an element while another took that away. Only the window whose edit the service
 * applies last sees both: its own is still unanswered when the other one arrives.
 */
const releaseCrossedEdges =
  (saved: ImQVElementMap, joinedIds: ReadonlySet<string>): AppThunk =>
  (dispatch, getState) => {
    const state = getState();
    const boardId = getCurrentBoardId(state);
    if (!boardId || !canWrite(getElementPermissions(state, { elementId: boardId }))) return;

    const getJoinedId = (line: MaybeElement, edge: LineEdgeName) => getLineEdge(line, edge).elementId;
    const isNewlyJoined = (line: ImQVElement) =>
      LINE_EDGES.some((edge) => getJoinedId(line, edge) !== getJoinedId(saved.get(getElementId(line) ?? ''), edge));

    const lines = [...joinedIds]
      .flatMap((id) => getElements(state).get(id) ?? [])
      .filter((line) => getParentId(line) === boardId && isNewlyJoined(line));
    dispatch(releaseLostEdges(lines, saved, IGNORE_UNDO_REDO_TRANSACTION_ID));
  };

/**
 * Frees edges whose elements were taken away while this window was offline: an answer then brings the news, and not the
 * action. `before` are the elements as they were without that answer.
 */
export const releaseEdgesLostMeanwhile =
  (before: ImQVElementMap, boardIds: string[]): AppThunk =>
  (dispatch, getState) =>
    dispatch(releaseLostEdges(getLinesOn(getState(), boardIds), before, IGNORE_UNDO_REDO_TRANSACTION_ID));

function getJoinedLineIds(action: AppAction): string[] {
  if (isAction<ElementCreateAction>(action, ELEMENT_CREATE)) return isLine(action.elementType) ? [action.id] : [];
  if (!isAction<ElementUpdateAction>(action, ELEMENT_UPDATE)) return [];
  return action.updates.filter(({ changes }) => LINE_EDGES.some((edge) => edge in changes)).map(({ id }) => id);
}

/**
 * Frees the end of a line when it and its element part ways, and trashes a line that is left with nothing to join.
 * It stands behind the undo middleware, so that one undo brings back the element and the connection.
 */
export const lineConnectionMiddleware: AppMiddleware = ({ dispatch, getState }) => {
  /** Lines to which this user has given ends that the service may not know yet. */
  const unsavedIds = new Set<string>();

  return (next) => (action) => {
    const saved = getElements(getSavedState(getState));
    const hasUnsavedEdits = saved !== getElements(getState());
    const joinedIds = flattenBatch(action).flatMap(getJoinedLineIds);
    if (!hasUnsavedEdits) unsavedIds.clear();

    if (action.remote && isElementEdit(action)) {
      const result = next(action);
      if (hasUnsavedEdits) dispatch(releaseCrossedEdges(saved, new Set([...unsavedIds, ...joinedIds])));
      return result;
    }
    if (!action.remote) for (const id of joinedIds) unsavedIds.add(id);
    if (!isOwnNewChange(action)) return next(action);

    const before = getElements(getState());
    const members = flattenBatch(action).filter(isOwnNewChange);
    const leavingIds = members.flatMap((member) => getLeavingIds(before, member));
    const lines = getLinesAround(getState(), leavingIds);

    const result = next(action);
    if (lines.length > 0) dispatch(releaseLostEdges(lines, before, members[0]?.transactionId ?? action.transactionId));
    return result;
  };
};
