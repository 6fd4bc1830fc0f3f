import type { AppAction } from '#common/actions/actionTypes.ts';
import { type BatchAction, isBatchAction } from '#common/actions/batchActions.ts';
import { isAction } from '#common/actionUtils.ts';
import type {
  ElementCreateAction,
  ElementDiffUpdateAction,
  ElementUpdate,
  ElementUpdateAction,
} from '#common/elements/elementActionTypes.ts';
import { ELEMENT_CREATE, ELEMENT_DIFF_UPDATE, ELEMENT_UPDATE } from '#common/elements/elementConstants.ts';
import type { ElementContent } from '#common/elements/elementModel.ts';
import { getVersionId } from '#common/elements/utils/elementPropertyUtils.ts';
import {
  createNextVersionId,
  createVersionId,
  hasVersionableProperties,
} from '#common/elements/utils/elementVersionUtils.ts';
import { getSessionId } from '../device/deviceSessionService.ts';
import { getElements } from '../element/selectors/elementSelector.ts';
import type { AppMiddleware, RootState } from './storeTypes.ts';

// Stamps go into copies: a record that is dispatched again, as a redo is, must not bring old ones along.

const withFirstVersion = (action: ElementCreateAction): ElementCreateAction =>
  action.meta?.versionId ? action : { ...action, meta: { ...action.meta, versionId: createVersionId(getSessionId()) } };

function withNextVersion<Change extends ElementUpdate | ElementDiffUpdateAction>(
  state: RootState,
  change: Change,
): Change {
  if (!hasVersionableProperties(change.changes as ElementContent) && !('tableEdit' in change)) return change;

  const modifiedVersionId = getVersionId(getElements(state).get(change.id));
  const versionId = createNextVersionId(getSessionId(), modifiedVersionId);
  return { ...change, meta: { ...change.meta, modifiedVersionId, versionId } };
}

function withVersions(state: RootState, action: AppAction): AppAction | BatchAction | ElementUpdateAction {
  if (isBatchAction(action)) return { ...action, payload: action.payload.map((member) => withVersions(state, member)) };
  if (isAction<ElementCreateAction>(action, ELEMENT_CREATE)) return withFirstVersion(action);
  if (isAction<ElementDiffUpdateAction>(action, ELEMENT_DIFF_UPDATE)) return withNextVersion(state, action);
  if (isAction<ElementUpdateAction>(action, ELEMENT_UPDATE)) {
    return { ...action, updates: action.updates.map((update) => withNextVersion(state, update)) };
  }
  return action;
}

/** Says of every local change which version it makes, and from which. A batch is judged by the state before it. */
export const addMetaVersionToUpdateActionMiddleware: AppMiddleware =
  ({ getState }) =>
  (next) =>
  (action) =>
    next(action.remote ? action : withVersions(getState(), action));
