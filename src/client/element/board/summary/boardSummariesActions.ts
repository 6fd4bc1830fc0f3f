import type { ElementLike } from '#common/elements/elementModel.ts';
import type { BoardSummary } from '#common/elements/utils/boardSummaryUtils.ts';
import {
  BOARD_SUMMARIES_LOAD,
  BOARD_SUMMARIES_LOAD_ELEMENTS,
  BOARD_SUMMARIES_REMOVE,
} from './boardSummariesConstants.ts';

/** The start-up load of all the boards that the user can reach. */
export const boardSummariesLoad = (boardSummaries: readonly BoardSummary[]) =>
  ({ type: BOARD_SUMMARIES_LOAD, boardSummaries }) as const;

export const boardSummariesLoadElements = (elements: readonly ElementLike[]) =>
  ({ type: BOARD_SUMMARIES_LOAD_ELEMENTS, elements }) as const;

export const boardSummariesRemove = (boardIds: readonly string[]) =>
  ({ type: BOARD_SUMMARIES_REMOVE, boardIds }) as const;

export type BoardSummariesAction = ReturnType<
  typeof boardSummariesLoad | typeof boardSummariesLoadElements | typeof boardSummariesRemove
>;
