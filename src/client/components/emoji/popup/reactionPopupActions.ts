/*
 * Turns a choice in the picker into changes of the store: the tone and the use counts go into the
 * current user's settings, the reaction to the elements and comments.
 */
import { updateReaction } from '#client/element/reactions/reactionActions.ts';
import type { AppThunk } from '#client/store/storeTypes.ts';
import { updateCurrentUser } from '#client/user/currentUserActions.ts';
import type { EmojiRecord } from '#common/reactions/emoji.ts';
import { getRecentlyUsed, getSkinTone } from './reactionPopupSelector.ts';
import { getCompleteEmojiCode, prepareRecentlyUsedEmojiCodes } from './reactionPopupUtil.ts';

export const setSkinTone = (reactionsSkinTone: string) =>
  updateCurrentUser({ changes: { settings: { reactionsSkinTone } } });

export const pickEmoji =
  (updateIds: string[], emoji: EmojiRecord): AppThunk =>
  (dispatch, getState) => {
    // Counts go by the plain code, so all tones of an emoji share one entry. On a first pick the
    // defaults are stored along with it: 1F44D goes from 4 to 5.
    const reactionsRecent = prepareRecentlyUsedEmojiCodes(emoji.unified, getRecentlyUsed(getState()));
    dispatch(updateCurrentUser({ changes: { settings: { reactionsRecent } } }));
    // Only the reaction itself carries the tone.
    dispatch(updateReaction({ updateIds, emojiCode: getCompleteEmojiCode(emoji, getSkinTone(getState())) }));
  };
