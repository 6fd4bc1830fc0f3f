import { getContentField } from '#common/elements/utils/elementPropertyUtils.ts';
import { getElement, getElements } from '../element/selectors/elementSelector.ts';
import type { RootState } from '../store/storeTypes.ts';

/** A view that draws another board than the current one names it in its props. */
export type CurrentBoardProps = { currentBoardId?: string | null };

const getSlice = (state: RootState) => state.get('app').get('currentBoardId');

const getBoard = (state: RootState, boardId: string | null) => getElement(getElements(state), boardId);

export const getIsCurrentBoardIdInitialised = (state: RootState) => getSlice(state).get('initialized');
export const getIsCurrentBoardRestored = (state: RootState) => getSlice(state).get('restored');
export const getCurrentBoardIdFromState = (state: RootState) => getSlice(state).get('current');
export const getVisibleBoardId = (state: RootState) => getSlice(state).get('visible');

export const getCurrentBoardId = (state: RootState, props?: CurrentBoardProps) =>
  props?.currentBoardId || getCurrentBoardIdFromState(state);

export const getCurrentVisibleBoardId = (state: RootState) =>
  getVisibleBoardId(state) || getCurrentBoardIdFromState(state);

export function isShowingTemplateSelector(state: RootState, props?: CurrentBoardProps) {
  const visibleBoardId = getVisibleBoardId(state);
  return !!visibleBoardId && visibleBoardId !== getCurrentBoardId(state, props);
}

export const getCurrentBoard = (state: RootState, props?: CurrentBoardProps) =>
  getBoard(state, getCurrentBoardId(state, props));

export const getVisibleBoard = (state: RootState) => getBoard(state, getVisibleBoardId(state));

export const getCurrentVisibleBoard = (state: RootState) => getBoard(state, getCurrentVisibleBoardId(state));

export const isViewingPublicTemplateSelector = (state: RootState) =>
  !!getContentField(getVisibleBoard(state), 'isPublicTemplateChild');
