import { difference } from 'es-toolkit';
import { isOwnLogoutAction } from '#client/auth/authUtils.ts';
import { getCurrentBoardId } from '#client/currentBoard/currentBoardIdSelector.ts';
import type { AppMiddleware, RootState } from '#client/store/storeTypes.ts';
import { getCurrentUserId } from '#client/user/currentUserSelector.ts';
import { getElementPermissions } from '#client/utils/permissions/permissionsSelector.ts';
import { flattenBatch } from '#common/actions/batchActions.ts';
import { isAction } from '#common/actionUtils.ts';
import { doesEditorJsonHaveText } from '#common/documentEditor/richContentQueries.ts';
import { ELEMENT_MOVE_MULTI } from '#common/elements/elementConstants.ts';
import { isElementInTrash } from '#common/elements/utils/elementBranchUtils.ts';
import { canRead } from '#common/permissions/permissionUtil.ts';
import { USER_NAVIGATE } from '#common/users/userConstants.ts';
import type { UserNavigateAction } from '#common/users/userNavigationActions.ts';
import { type KeptDraft, keepDraft } from '../../drafts/keepDraft.ts';
import { getElements } from '../../selectors/elementSelector.ts';
import { getParentBoardId } from '../../selectors/elementTraversalSelector.ts';
import { leaveAllCommentEdits } from './commentActions.ts';
import { getCommentDrafts, getCommentInputs, getLocalCommentInputText } from './commentsInputSelector.ts';
import { getComment } from './commentsSelector.ts';
import { preCommitComment } from './localCommentActions.ts';

const getTrashedDraftIds = (state: RootState) =>
  getCommentDrafts(state).flatMap(({ _id }) => (isElementInTrash(getElements(state), _id) ? _id : []));

/** The unsent comments whose threads were moved to another board meanwhile. */
const getMovedDrafts = (state: RootState, boardId: string | null) =>
  getCommentDrafts(state).filter(({ _id }) => ![undefined, boardId].includes(getParentBoardId(state, _id)));

/**
 * Keeps a draft of every comment that is being written, until it is sent or discarded. The service can end a session
 * meanwhile: then it waits until its author is back on the board, here or in another tab.
 */
export const commentDraftMiddleware: AppMiddleware = ({ dispatch, getState }) => {
  const drafts = new Map<string, KeptDraft>();

  function update(_id: string) {
    const state = getState();
    const text = getLocalCommentInputText(state, { _id });
    const draft = drafts.get(_id) ?? keepDraft();
    drafts.set(_id, draft);
    if (!text || !doesEditorJsonHaveText(text)) return draft.end();
    const owner = { userId: getCurrentUserId(state), boardId: getCurrentBoardId(state) ?? '' };
    draft.put(owner, { kind: 'comment', inputId: _id, text, before: getComment(state, { _id })?.text });
  }

  return (next) => (action) => {
    // A navigation drops all that is being written, but the edit of a posted comment is saved however it is left.
    const isNavigation = !action.remote && isAction<UserNavigateAction>(action, USER_NAVIGATE) && action.persist;
    if (isNavigation) dispatch(leaveAllCommentEdits());

    const before = getCommentInputs(getState());
    // Nobody has been asked whether to discard these.
    const movedDrafts = isNavigation ? getMovedDrafts(getState(), action.previousBoardId) : [];
    // An undo comes as a batch.
    const isOwnMove = !action.remote && flattenBatch(action).some(({ type }) => type === ELEMENT_MOVE_MULTI);
    const trashedIds = isOwnMove ? getTrashedDraftIds(getState()) : [];
    const result = next(action);
    for (const draft of movedDrafts) dispatch(preCommitComment(draft));
    if (isOwnMove) {
      // Who trashes a thread throws away what they were writing there, until they bring it back.
      const nowTrashedIds = getTrashedDraftIds(getState());
      for (const _id of difference(nowTrashedIds, trashedIds)) drafts.get(_id)?.end();
      for (const _id of difference(trashedIds, nowTrashedIds)) update(_id);
    }
    const after = getCommentInputs(getState());
    if (after === before) return result;

    // Whoever signs out or goes to another board has been asked whether to discard the drafts.
    const isLedAway =
      isNavigation && !canRead(getElementPermissions(getState(), { elementId: action.previousBoardId }));
    if (isLedAway || (isOwnLogoutAction(action) && (action.remote || !action.sync))) {
      for (const draft of drafts.values()) draft.release();
      drafts.clear();
    }
    for (const [_id, { text }] of before) if (after.get(_id)?.text !== text) update(_id);
    for (const _id of after.keys()) if (!before.has(_id)) update(_id);
    return result;
  };
};
