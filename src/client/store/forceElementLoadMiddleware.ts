import { flattenBatch } from '#common/actions/batchActions.ts';
import { isAction } from '#common/actionUtils.ts';
import type { ElementForceLoadAction } from '#common/elements/elementActionTypes.ts';
import { ELEMENT_FORCE_LOAD } from '#common/elements/elementConstants.ts';
import { fetchBoard } from '../element/board/boardService.ts';
import { ignoreFetchFailure } from '../utils/services/http/asyncResource/asyncResource.ts';
import type { AppMiddleware } from './storeTypes.ts';

const CONTENTS_ANEW = { force: true, excludeSelf: true, loadNextBoards: true, loadAncestors: false };

/** Fetches a board whose contents have changed in bulk. */
export const forceElementLoadMiddleware: AppMiddleware =
  ({ dispatch }) =>
  (next) =>
  (action) => {
    const result = next(action);
    for (const member of flattenBatch(action)) {
      if (!isAction<ElementForceLoadAction>(member, ELEMENT_FORCE_LOAD)) continue;
      dispatch(fetchBoard({ boardId: member.id, ...CONTENTS_ANEW })).catch(ignoreFetchFailure);
    }
    return result;
  };
