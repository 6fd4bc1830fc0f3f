import { keyBy, omit } from 'es-toolkit';
import type { ElementAction, ElementUpdate } from '#common/elements/elementActionTypes.ts';
import { ELEMENT_CREATE, ELEMENT_DELETE, ELEMENT_SET_TYPE, ELEMENT_UPDATE } from '#common/elements/elementConstants.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import { type BoardSummary, buildBoardSummaries } from '#common/elements/utils/boardSummaryUtils.ts';
import { isBoard } from '#common/elements/utils/elementTypeUtils.ts';
import { deepEqual } from '#common/utils/equality.ts';
import type { BoardSummariesAction } from './boardSummariesActions.ts';
import {
  BOARD_SUMMARIES_LOAD,
  BOARD_SUMMARIES_LOAD_ELEMENTS,
  BOARD_SUMMARIES_REMOVE,
} from './boardSummariesConstants.ts';

type BoardSummariesState = { fetched: boolean; summaries: Readonly<Record<string, BoardSummary>> };

const initialState: BoardSummariesState = { fetched: false, summaries: {} };

function withSummaries(state: BoardSummariesState, summaries: readonly BoardSummary[]): BoardSummariesState {
  const changed = summaries.filter((summary) => !deepEqual(summary, state.summaries[summary.id]));
  return changed.length > 0
    ? { ...state, summaries: { ...state.summaries, ...keyBy(changed, ({ id }) => id) } }
    : state;
}

const withoutBoards = (state: BoardSummariesState, ids: readonly string[]): BoardSummariesState =>
  ids.some((id) => state.summaries[id]) ? { ...state, summaries: omit(state.summaries, ids) } : state;

function withBoardContent(state: BoardSummariesState, id: string, changes?: ElementUpdate['changes']) {
  const board = { id, elementType: ElementType.BOARD_TYPE, content: { ...state.summaries[id], ...changes } };
  return withSummaries(state, buildBoardSummaries([board]));
}

const handleUpdate = (state: BoardSummariesState, { id, changes }: ElementUpdate) =>
  state.summaries[id] ? withBoardContent(state, id, changes) : state;

export function boardSummariesReducer(
  state = initialState,
  action: BoardSummariesAction | ElementAction,
): BoardSummariesState {
  switch (action.type) {
    case BOARD_SUMMARIES_LOAD:
      return { ...withSummaries(state, action.boardSummaries), fetched: true };
    case BOARD_SUMMARIES_LOAD_ELEMENTS:
      return withSummaries(state, buildBoardSummaries(action.elements));
    case BOARD_SUMMARIES_REMOVE:
      return withoutBoards(state, action.boardIds);
    case ELEMENT_CREATE:
      return isBoard(action.elementType) ? withBoardContent(state, action.id, action.content) : state;
    case ELEMENT_SET_TYPE:
      return isBoard(action.elementType)
        ? withBoardContent(state, action.id, action.changes)
        : withoutBoards(state, [action.id]);
    case ELEMENT_UPDATE:
      return action.updates.reduce(handleUpdate, state);
    case ELEMENT_DELETE:
      return withoutBoards(state, [action.id]);
    default:
      return state;
  }
}
