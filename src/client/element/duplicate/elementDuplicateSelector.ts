import { type CurrentBoardProps, getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import type { RootState } from '../../store/storeTypes.ts';

type Props = { elementId?: string | null };

const getDuplications = (state: RootState) => state.get('app').get('duplications');

/** The source of an element that is still an unchanged copy. */
export const getDuplicateOriginalIdSelector = (state: RootState, { elementId }: Props) =>
  elementId ? getDuplications(state).get('originalIds').get(elementId) : undefined;

export const getDuplicateLoading = (state: RootState, { elementId }: Props) =>
  elementId ? getDuplications(state).get('loading').get(elementId) : undefined;

export const getDuplicateLoadingForCurrentBoard = (state: RootState, props?: CurrentBoardProps) =>
  getDuplicateLoading(state, { elementId: getCurrentBoardId(state, props) });
