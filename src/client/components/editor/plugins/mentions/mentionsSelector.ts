import { getCurrentBoardIdFromState } from '#client/currentBoard/currentBoardIdSelector.ts';
import { getElements } from '#client/element/selectors/elementSelector.ts';
import { getRegisteredContacts } from '#client/user/contacts/userContactsSelector.ts';
import { getCurrentUserIsGuest } from '#client/user/currentUserSelector.ts';
import type { StoredUser } from '#client/user/storedUser.ts';
import type { ContentKey, ImQVElementMap } from '#common/elements/elementModel.ts';
import { getContentField } from '#common/elements/utils/elementPropertyUtils.ts';
import { getUserPermissionsForElement } from '#common/permissions/permissionResolver.ts';
import { canRead, isBlocked } from '#common/permissions/permissionUtil.ts';
import { createShallowSelector } from '#common/utils/selectorFactories.ts';
import { getMentionName, getNameAbbreviations } from './mentionUtils.ts';

export type MentionRecord = {
  id: string;
  name: string;
  user: StoredUser;
  /** The person could not open the board. */
  disabled: boolean;
};

function createAccessTest(elements: ImQVElementMap, boardId: string | null) {
  const has = (key: ContentKey) => !!getContentField(elements.get(boardId ?? ''), key);
  const isOpenByLink = has('publicEditEnabled') || (has('published') && has('publishedFeedbackEnabled'));
  return (userId: string) => {
    const permissions = getUserPermissionsForElement(elements, boardId, { userId });
    return isOpenByLink ? !isBlocked(permissions) : canRead(permissions);
  };
}

/** Every registered contact, with what the current board allows. */
export const getUserMentionSuggestions = createShallowSelector(
  getCurrentUserIsGuest,
  getRegisteredContacts,
  getElements,
  getCurrentBoardIdFromState,
  (isGuest, contacts, elements, boardId): MentionRecord[] => {
    if (isGuest) return [];
    const possibleNames = [...contacts.values()].flatMap(getNameAbbreviations);
    const hasAccess = createAccessTest(elements, boardId);
    return Array.from(contacts, ([id, user]) => ({
      id,
      user,
      name: getMentionName(user, possibleNames),
      disabled: !hasAccess(id),
    }));
  },
);
