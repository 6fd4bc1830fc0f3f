import { flattenBatch } from '#common/actions/batchActions.ts';
import { isAction } from '#common/actionUtils.ts';
import type { ElementDiffUpdateAction, ElementForceLoadAction } from '#common/elements/elementActionTypes.ts';
import { ELEMENT_DIFF_UPDATE, ELEMENT_FORCE_LOAD } from '#common/elements/elementConstants.ts';
import { getVersionId } from '#common/elements/utils/elementPropertyUtils.ts';
import { SECOND } from '#common/utils/timeUtil.ts';
import { retryRefusedBoard } from '../components/error/boardFailureActions.ts';
import { fetchBoard } from '../element/board/boardService.ts';
import { fetchElements } from '../element/elementService.ts';
import { getElements } from '../element/selectors/elementSelector.ts';
import { ignoreFetchFailure } from '../utils/services/http/asyncResource/asyncResource.ts';
import { getSavedState, waitForEditsSaved } from '../utils/socket/saveCheck.ts';
import type { AppMiddleware, RootState } from './storeTypes.ts';

const MAX_WAIT = 5 * SECOND;

function hasMissedDiff(state: RootState, { remote, id, meta }: ElementDiffUpdateAction) {
  const element = getElements(state).get(id);
  return remote && element && getVersionId(element) !== meta?.versionId;
}

/**
 * Fetches a board whose contents have changed in bulk or that the user has been let into, and a text that somebody's
 * difference did not fit.
 */
export const forceElementLoadMiddleware: AppMiddleware =
  ({ dispatch, getState }) =>
  (next) =>
  (action) => {
    const result = next(action);
    if (isAction<ElementDiffUpdateAction>(action, ELEMENT_DIFF_UPDATE) && hasMissedDiff(getState(), action)) {
      dispatch(fetchElements({ elementIds: [action.id], force: true })).catch(ignoreFetchFailure);
    }
    for (const member of flattenBatch(action)) {
      if (!isAction<ElementForceLoadAction>(member, ELEMENT_FORCE_LOAD)) continue;
      const isHeld = getElements(getState()).has(member.id);
      const contentsAnew = { force: true, loadNextBoards: true, excludeSelf: isHeld, loadAncestors: !isHeld };
      const load = () =>
        dispatch(fetchBoard({ boardId: member.id, ...contentsAnew }))
          .then(() => dispatch(retryRefusedBoard()))
          .catch(ignoreFetchFailure);
      // What the service has left out of an edit would be laid over the answer as long as the edit itself is unanswered.
      if (getSavedState(getState) === getState()) load();
      else void dispatch(waitForEditsSaved(MAX_WAIT)).then(load);
    }
    return result;
  };
