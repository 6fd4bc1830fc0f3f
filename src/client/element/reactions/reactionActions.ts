import { commentsUpdate } from '#common/comments/commentActions.ts';
import { isCommentId } from '#common/comments/commentModelUtil.ts';
import { ElementUpdateType } from '#common/elements/elementConstants.ts';
import type { AppThunk, RootState } from '../../store/storeTypes.ts';
import { getCurrentUserId } from '../../user/currentUserSelector.ts';
import { updateMultipleElements } from '../actions/elementUpdateActions.ts';
import { getComment } from '../comment/store/commentsSelector.ts';
import { getReactionsOf } from './reactionSelector.ts';
import { createReactionState } from './reactionUtil.ts';

const { REACTION, TOGGLE_REACTION } = ElementUpdateType;

/** The list is for this window. The service applies `reactionLatest` to its own, so that nobody's reaction is lost. */
function getToggle(state: RootState, id: string, emojiCode: string) {
  const userId = getCurrentUserId(state);
  const existingReactionState = getReactionsOf(state, id);
  const reactions = createReactionState({ existingReactionState, emojiCode, userId });
  return {
    changes: { reactions },
    reactionLatest: { emojiCode, userId },
    updateType: reactions.length < existingReactionState.length ? TOGGLE_REACTION : REACTION,
  };
}

/** Takes the emoji from all that have it from this user; when none has, gives it to all. */
const updateElementReaction =
  (elementIds: string[], emojiCode: string): AppThunk =>
  (dispatch, getState) => {
    const toggles = elementIds.map((id) => ({ id, ...getToggle(getState(), id, emojiCode) }));
    const removals = toggles.filter(({ updateType }) => updateType === TOGGLE_REACTION);
    dispatch(updateMultipleElements({ updates: removals.length > 0 ? removals : toggles, silent: true }));
  };

const updateCommentReaction =
  (_id: string, emojiCode: string): AppThunk =>
  (dispatch, getState) => {
    const threadId = getComment(getState(), { _id })?.threadId;
    if (threadId) dispatch(commentsUpdate({ _id, threadId, contentUpdate: getToggle(getState(), _id, emojiCode) }));
  };

export const updateReaction =
  ({ updateIds, emojiCode }: { updateIds: string[]; emojiCode: string }): AppThunk =>
  (dispatch) => {
    const elementIds = updateIds.filter((id) => !isCommentId(id));
    if (elementIds.length > 0) dispatch(updateElementReaction(elementIds, emojiCode));
    for (const id of updateIds.filter(isCommentId)) dispatch(updateCommentReaction(id, emojiCode));
  };
