import { clamp, identity } from 'es-toolkit';
import { convertSimpleStringToTiptapContent } from '#common/documentEditor/conversion/convertSimpleString.ts';
import type { RichText } from '#common/documentEditor/getEditorType.ts';
import type { JsonContent } from '#common/documentEditor/jsonContent.ts';
import { ElementMoveOperation } from '#common/elements/elementConstants.ts';
import type { ElementContent } from '#common/elements/elementModel.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import { buildListLocation } from '#common/elements/utils/elementLocationUtils.ts';
import { getShowTitle, getTextContent, getTitle } from '#common/elements/utils/elementPropertyUtils.ts';
import { getChildRows, getIndentParent, MAX_TASK_DEPTH, type TaskRow } from '#common/taskLists/taskRows.ts';
import { getIsTaskComplete } from '#common/tasks/taskContent.ts';
import { getInlineNodes, getInlineSize, toTaskText } from '#common/tasks/taskText.ts';
import { getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import type { AppThunk, RootState } from '../../store/storeTypes.ts';
import { getGestureTransactionId } from '../../utils/undoRedo/undoRedoSelector.ts';
import { createElements } from '../actions/elementCreateActions.ts';
import { editElement } from '../actions/elementEditActions.ts';
import { reserveElementIds } from '../actions/elementIdActions.ts';
import { moveElements } from '../actions/elementMoveActions.ts';
import { moveElementsToTrash } from '../actions/elementTrashActions.ts';
import { updateElement } from '../actions/elementUpdateActions.ts';
import { unlessRefused } from '../actions/RefusedEditError.ts';
import { getCurrentlyEditingId } from '../editing/currentlyEditingSelector.ts';
import { getElements } from '../selectors/elementSelector.ts';
import { editTask, type TaskCaret } from '../task/taskActions.ts';
import { createTaskInEmptyTaskLists } from './taskCreationActions.ts';
import { getRowsUnder, getTaskPosition } from './taskListSelector.ts';

type Place = { listId: string; index?: number };

const moveRows = (rows: TaskRow[], place: Place, transactionId?: number) =>
  moveElements({
    moves: rows.map(({ id }) => ({ id, location: buildListLocation(place) })),
    moveOperation: ElementMoveOperation.TASK,
    transactionId,
  });

const trash =
  (elementIds: string[], transactionId: number): AppThunk =>
  (dispatch, getState) => {
    const currentBoardId = getCurrentBoardId(getState());
    if (currentBoardId) dispatch(moveElementsToTrash({ currentBoardId, elementIds, transactionId }));
  };

type RowPlace = Place & { depth: number };

type Insertion = {
  elementId: string;
  contents: ElementContent[];
  /** How much deeper each new to-do is nested than this one. */
  depths?: number[];
  before?: boolean;
  transactionId: number;
};

/** Puts new to-dos in the rows right under this one, or right above it, and answers the id of the last. */
export const insertTasks =
  ({ elementId, contents, depths = [], before, transactionId }: Insertion): AppThunk<string | undefined> =>
  (dispatch, getState) => {
    const position = getTaskPosition(getState(), elementId);
    if (!position) return undefined;

    const { row, next } = position;
    const isFirstChild = !before && next?.parentId === elementId;
    const firstChild: RowPlace = { listId: elementId, index: 0, depth: row.depth + 1 };
    /** Where a to-do of each relative depth would stand now. */
    let places = [
      isFirstChild ? firstChild : { listId: row.parentId, index: row.index + (before ? 0 : 1), depth: row.depth },
      firstChild,
    ];
    const getId = dispatch(reserveElementIds(contents.length));
    const elementType = ElementType.TASK_TYPE;
    const elements = contents.map((content, order) => {
      const deepest = places.findLastIndex((place) => place.depth <= MAX_TASK_DEPTH);
      const level = clamp(depths[order] ?? 0, 0, deepest);
      const { depth, ...place } = places[level];
      const location = buildListLocation(place);
      places = [...places.slice(0, level + 1), { listId: getId(order), depth: depth + 1 }];
      return { id: getId(order), elementType, location, content };
    });
    dispatch(createElements({ elements, markAsFetched: true, transactionId }));
    return elements.at(-1)?.id;
  };

export const indentTask =
  (elementId: string): AppThunk =>
  (dispatch, getState) => {
    const position = getTaskPosition(getState(), elementId);
    const parent = position && getIndentParent(position.rows, position.row);
    if (parent) dispatch(moveRows([position.row], { listId: parent.id }));
  };

/** Takes a to-do out of the one that it is nested in. It keeps its row, so those that followed it become its own. */
export const unindentTask =
  (elementId: string): AppThunk =>
  (dispatch, getState) => {
    const position = getTaskPosition(getState(), elementId);
    const parent = position?.rows.find(({ id }) => id === position.row.parentId);
    if (!position || !parent) return;

    const transactionId = getGestureTransactionId(getState());
    const followers = getChildRows(position.rows, parent.id).slice(position.row.index + 1);
    dispatch(moveRows([position.row], { listId: parent.parentId, index: parent.index + 1 }, transactionId));
    dispatch(moveRows(followers, { listId: elementId }, transactionId));
  };

/** Leads to the to-do above, or from the first to a title that is shown. Answers whether there was anywhere to go. */
export const goToPreviousTask =
  (elementId: string, caret?: TaskCaret): AppThunk<boolean> =>
  (dispatch, getState) => {
    const { listId, previous } = getTaskPosition(getState(), elementId) ?? {};
    if (previous) dispatch(editTask({ id: previous.id, caret }));
    else if (listId && getShowTitle(getElements(getState()).get(listId))) dispatch(editElement({ id: listId }));
    else return false;
    return true;
  };

/** Leads to the to-do below, and from the list's title to the first. Answers whether there was anywhere to go. */
export const goToNextTask =
  (elementId: string, caret?: TaskCaret): AppThunk<boolean> =>
  (dispatch, getState) => {
    const position = getTaskPosition(getState(), elementId);
    const next = position ? position.next : getRowsUnder(getState(), elementId)[0];
    if (next) dispatch(editTask({ id: next.id, caret }));
    return !!next;
  };

type Removal = { elementId: string; forward?: boolean; caret?: TaskCaret; transactionId?: number };

/** Trashes a to-do. Editing passes to a neighbour, the subtasks stay, and an untitled list goes with its last one. */
export const moveTaskToTrash =
  ({ elementId, forward, caret, transactionId: givenId }: Removal): AppThunk =>
  (dispatch, getState) => {
    const state = getState();
    const position = getTaskPosition(state, elementId);
    if (!position) return;

    const { listId, rows, row, previous, next } = position;
    const transactionId = givenId ?? getGestureTransactionId(state);
    const list = getElements(state).get(listId);
    const neighbour = forward ? (next ?? previous) : (previous ?? next);
    if (!neighbour && !(getShowTitle(list) && getTitle(list))) return dispatch(trash([listId], transactionId));

    const isPrevious = previous && neighbour === previous;
    const place = isPrevious ? { listId: previous.id, index: 0 } : { listId: row.parentId, index: row.index + 1 };
    dispatch(moveRows(getChildRows(rows, elementId), place, transactionId));

    if (getCurrentlyEditingId(state) === elementId) {
      dispatch(editTask({ id: neighbour?.id ?? listId, caret: isPrevious ? caret : 0, transactionId }));
    }
    dispatch(trash([elementId], transactionId));
  };

export const getTaskInlineNodes = (state: RootState, id: string) =>
  getInlineNodes(getTextContent(getElements(state).get(id)));

/** Saves what was typed before the to-do had an editor. Each further line is a to-do of its own, on the same level. */
export const enterTaskLines =
  (elementId: string, typed: string): AppThunk =>
  (dispatch, getState) => {
    if (!getTaskPosition(getState(), elementId)) return;
    const transactionId = getGestureTransactionId(getState());
    const [first, ...others] = typed
      .replaceAll('\t', '')
      .split('\n')
      .map((line) => convertSimpleStringToTiptapContent(line));
    const textContent = toTaskText([...getTaskInlineNodes(getState(), elementId), ...getInlineNodes(first)]);
    dispatch(updateElement({ id: elementId, changes: { textContent }, transactionId }));

    const contents = others.map((line) => ({ textContent: line }));
    if (contents.length > 0) unlessRefused(() => dispatch(insertTasks({ elementId, contents, transactionId })));
  };

type ToStoredFormat = (joined: JsonContent, replaced: unknown) => RichText;

/** Joins a to-do to the previous one by their stored texts. The caret lands at the seam. */
export const joinToPreviousTask =
  (elementId: string, toStoredFormat: ToStoredFormat = identity): AppThunk =>
  (dispatch, getState) => {
    const state = getState();
    const id = getTaskPosition(state, elementId)?.previous?.id;
    if (!id) return;

    const transactionId = getGestureTransactionId(state);
    const head = getTaskInlineNodes(state, id);
    const joined = toTaskText([...head, ...getTaskInlineNodes(state, elementId)]);
    const textContent = toStoredFormat(joined, getTextContent(getElements(state).get(id)));
    dispatch(updateElement({ id, changes: { textContent }, transactionId }));
    dispatch(moveTaskToTrash({ elementId, caret: getInlineSize(head), transactionId }));
  };

/** The ids of the finished to-dos. One counts only when all that is nested in it is finished too. */
export function getFinishedTaskIds(state: RootState, rows: TaskRow[]) {
  const openIds = new Set<string>();
  for (const { id, parentId } of rows.toReversed()) {
    if (openIds.has(id) || !getIsTaskComplete(getElements(state).get(id))) openIds.add(id).add(parentId);
  }
  return rows.map(({ id }) => id).filter((id) => !openIds.has(id));
}

export const deleteCompletedTasks =
  (listId: string): AppThunk =>
  (dispatch, getState) => {
    const transactionId = getGestureTransactionId(getState());
    dispatch(trash(getFinishedTaskIds(getState(), getRowsUnder(getState(), listId)), transactionId));
    dispatch(createTaskInEmptyTaskLists([listId], transactionId));
  };
