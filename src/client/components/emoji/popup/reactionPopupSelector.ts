/*
 * Reads from the store what the picker needs to know of the current user: how often each emoji was
 * used, the skin tone, and the reactions already given. The last may hold a code twice when
 * several elements carry it, which does no harm to a test for membership.
 */
import { getReactionsOf } from '#client/element/reactions/reactionSelector.ts';
import type { RootState } from '#client/store/storeTypes.ts';
import { getCurrentUser, getCurrentUserId } from '#client/user/currentUserSelector.ts';
import { getUserSetting } from '#common/users/utils/userPropertyUtils.ts';
import { RECENTLY_USED_DEFAULTS } from './reactionPopupConstants.ts';

/**
 * The defaults replace only a missing setting; they are not merged into stored counts.
 */
export const getRecentlyUsed = (state: RootState) =>
  getUserSetting(getCurrentUser(state), 'reactionsRecent') ?? RECENTLY_USED_DEFAULTS;

export const getSkinTone = (state: RootState) => getUserSetting(getCurrentUser(state), 'reactionsSkinTone') ?? '';

/** The codes with which the user has reacted to any of these elements and comments. */
export const getSelectedReactionIds = (state: RootState, ids: string[]) =>
  ids
    .flatMap((id) => getReactionsOf(state, id))
    .filter(({ userId }) => userId === getCurrentUserId(state))
    .map(({ emojiCode }) => emojiCode);
