import {
  BATCH_ACTION_IGNORE_NEXT,
  getBatchMembers,
  getIgnoredActionTypes,
  isBatchAction,
} from '#common/actions/batchActions.ts';
import type { AppMiddleware } from './storeTypes.ts';

/** Replaces a batch that carries an ignore marker by its other members, each dispatched alone. */
export const elementContentDiffUpdateActionMiddleware: AppMiddleware =
  ({ dispatch }) =>
  (next) =>
  (action) => {
    if (!isBatchAction(action)) return next(action);
    const ignoredTypes = getIgnoredActionTypes(action);
    if (ignoredTypes.length === 0) return next(action);

    // The members take over the batch's flags: they would never be sent otherwise, or an undo would be a new step.
    const { sync, isUndo, isRedo } = action;
    const flags = { ...(sync && { sync }), ...(isUndo && { isUndo }), ...(isRedo && { isRedo }) };

    for (const { batched: _batched, ...member } of getBatchMembers(action)) {
      if (member.type === BATCH_ACTION_IGNORE_NEXT || ignoredTypes.includes(member.type)) continue;
      dispatch({ ...member, ...flags });
    }
  };
