import type { AppAction } from '#common/actions/actionTypes.ts';
import { isAction } from '#common/actionUtils.ts';
import { type ErrorModalAction, ErrorModalActionType } from '../../components/error/errorModalActions.ts';
import { getCurrentBoardId } from '../../currentBoard/currentBoardIdSelector.ts';
import type { AppMiddleware } from '../../store/storeTypes.ts';
import { getCurrentUserId } from '../../user/currentUserSelector.ts';
import { getStrokesActions } from '../drawing/refusedStrokes.ts';
import { getParentBoardId } from '../selectors/elementTraversalSelector.ts';
import { keepDraft } from './keepDraft.ts';

type NoticeAction = Extract<ErrorModalAction, { type: typeof ErrorModalActionType.ERROR_MODAL_OPEN }>;

/** Keeps the strokes of a refused edit, which its notice names, until their author may draw there again. */
export const refusedStrokesMiddleware: AppMiddleware =
  ({ getState }) =>
  (next) =>
  (action) => {
    const refused = isAction<NoticeAction>(action, ErrorModalActionType.ERROR_MODAL_OPEN) && action.data?.action;
    if (!refused) return next(action);
    for (const refusedStrokes of getStrokesActions(refused as AppAction)) {
      const draft = keepDraft();
      const id = 'updates' in refusedStrokes ? refusedStrokes.updates[0].id : refusedStrokes.id;
      const boardId = getParentBoardId(getState(), id) ?? getCurrentBoardId(getState());
      if (boardId) draft.put({ userId: getCurrentUserId(getState()), boardId }, { refusedStrokes });
      draft.release();
    }
    return next(action);
  };
