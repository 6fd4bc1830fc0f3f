import type { AppAction } from '#common/actions/actionTypes.ts';
import { flattenBatch } from '#common/actions/batchActions.ts';
import { isAction } from '#common/actionUtils.ts';
import type {
  ElementDiffUpdateAction,
  ElementForceLoadAction,
  ElementUpdateAction,
} from '#common/elements/elementActionTypes.ts';
import { ELEMENT_DIFF_UPDATE, ELEMENT_FORCE_LOAD, ELEMENT_UPDATE } from '#common/elements/elementConstants.ts';
import { getVersionId } from '#common/elements/utils/elementPropertyUtils.ts';
import { readTable } from '#common/table/tableCellDataPropertyUtils.ts';
import { lacksLines } from '#common/table/tableExcerpt.ts';
import { SECOND } from '#common/utils/timeUtil.ts';
import { retryRefusedBoard } from '../components/error/boardFailureActions.ts';
import { getCurrentBoardId } from '../currentBoard/currentBoardIdSelector.ts';
import { fetchBoard } from '../element/board/boardService.ts';
import { fetchElements } from '../element/elementService.ts';
import { getElements } from '../element/selectors/elementSelector.ts';
import { ignoreFetchFailure } from '../utils/services/http/asyncResource/asyncResource.ts';
import { getSavedState, waitForEditsSaved } from '../utils/socket/saveCheck.ts';
import type { AppMiddleware, AppThunk, RootState } from './storeTypes.ts';

const MAX_WAIT = 5 * SECOND;

/** The elements of which an earlier edit has not arrived, so that this one does not fit. */
function listMissedIds(state: RootState, member: AppAction): string[] {
  const elements = getElements(state);
  if (isAction<ElementDiffUpdateAction>(member, ELEMENT_DIFF_UPDATE)) {
    const element = elements.get(member.id);
    return element && getVersionId(element) !== member.meta?.versionId ? [member.id] : [];
  }
  if (!isAction<ElementUpdateAction>(member, ELEMENT_UPDATE)) return [];
  const tables = member.updates.filter(
    ({ id, tableEdit }) => tableEdit && elements.has(id) && lacksLines(readTable(elements.get(id)), tableEdit),
  );
  return tables.map(({ id }) => id);
}

/** What the service has left out of an edit would be laid over the answer as long as the edit itself is unanswered. */
const onceSaved =
  (load: () => void): AppThunk =>
  (dispatch, getState) => {
    if (getSavedState(getState) === getState()) load();
    else void dispatch(waitForEditsSaved(MAX_WAIT)).then(load);
  };

type Load = () => Promise<unknown>;

/** The boards that are on their way, each with the load that follows: it stands for all that are asked for meanwhile. */
const loads = new Map<string, Load | undefined>();

function loadInTurn(boardId: string, load: Load) {
  const isLoading = loads.has(boardId);
  loads.set(boardId, isLoading ? load : undefined);
  if (isLoading) return;
  void load().finally(() => {
    const next = loads.get(boardId);
    loads.delete(boardId);
    if (next) loadInTurn(boardId, next);
  });
}

const loadBoardAnew =
  (boardId: string): AppThunk =>
  (dispatch, getState) => {
    const isHeld = getElements(getState()).has(boardId);
    const contentsAnew = { force: true, loadNextBoards: true, excludeSelf: isHeld, loadAncestors: !isHeld };
    const load = () =>
      dispatch(fetchBoard({ boardId, ...contentsAnew }))
        .then(() => dispatch(retryRefusedBoard()))
        .catch(ignoreFetchFailure);
    dispatch(onceSaved(() => loadInTurn(boardId, load)));
  };

export const loadCurrentBoardAnew = (): AppThunk => (dispatch, getState) => {
  const boardId = getCurrentBoardId(getState());
  if (boardId) dispatch(loadBoardAnew(boardId));
};

/**
 * Fetches a board whose contents have changed in bulk or that the user has been let into, and a text or a table that
 * somebody's difference did not fit.
 */
export const forceElementLoadMiddleware: AppMiddleware =
  ({ dispatch, getState }) =>
  (next) =>
  (action) => {
    const result = next(action);
    const missedIds = action.remote ? flattenBatch(action).flatMap((member) => listMissedIds(getState(), member)) : [];
    const loadMissed = () => dispatch(fetchElements({ elementIds: missedIds, force: true })).catch(ignoreFetchFailure);
    if (missedIds.length > 0) dispatch(onceSaved(loadMissed));
    for (const member of flattenBatch(action)) {
      if (isAction<ElementForceLoadAction>(member, ELEMENT_FORCE_LOAD)) dispatch(loadBoardAnew(member.id));
    }
    return result;
  };
