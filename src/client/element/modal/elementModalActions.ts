import { currentBoardIdSet } from '../../currentBoard/currentBoardIdActions.ts';
import { getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { refreshBoard } from '../board/boardService.ts';
import { fetchElements } from '../elementService.ts';
import { getParentBoardId } from '../selectors/elementTraversalSelector.ts';
import { ELEMENT_MODAL_ELEMENT_ID_CLEAR, ELEMENT_MODAL_ELEMENT_ID_SET } from './elementModalConstants.ts';

export const elementModalElementIdSet = (elementId: string) =>
  ({ type: ELEMENT_MODAL_ELEMENT_ID_SET, elementId }) as const;
export const elementModalElementIdClear = () => ({ type: ELEMENT_MODAL_ELEMENT_ID_CLEAR }) as const;

export type ElementModalAction = ReturnType<typeof elementModalElementIdSet | typeof elementModalElementIdClear>;

/** Fetches an element and its board, which then lies behind an element that is opened by its address alone. */
export const fetchElementModalElementAndAncestors =
  (elementId: string, urlPermissionId?: string): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    await dispatch(
      fetchElements({
        elementIds: [elementId],
        permissionIdsOverride: [urlPermissionId],
        force: true,
        loadAncestors: true,
      }),
    );
    if (getCurrentBoardId(getState())) return;

    const boardId = getParentBoardId(getState(), elementId);
    if (boardId) dispatch(currentBoardIdSet({ boardId, restored: false }));
    else console.warn('A parent ID could not be found for the element ID', elementId);
  };

export const refreshParentBoardIfModified =
  (elementId: string): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const boardId = getParentBoardId(getState(), elementId);
    if (boardId) await dispatch(refreshBoard({ boardId }));
  };
