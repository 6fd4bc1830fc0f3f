import type { AppThunk } from '#client/store/storeTypes.ts';
import { getQuorvineUserId, isConnectedContact } from '#client/user/contacts/userContactsUtils.ts';
import { loadUsers } from '#client/user/userActions.ts';
import { asyncResource } from '#client/utils/services/http/asyncResource/asyncResource.ts';
import { AsyncResourceType } from '#client/utils/services/http/asyncResource/asyncResourceConstants.ts';
import { MAX_INVITES_PER_REQUEST } from '#common/api/mailApi.ts';
import { ValidationError } from '#common/error/ValidationError.ts';
import { getUserEmail, getUserId } from '#common/users/utils/userPropertyUtils.ts';
import { splitEmailAddresses } from '#common/utils/stringUtil.ts';
import { emailValidator, multiEmailValidator } from '#common/validation/validators/textValidators.ts';
import { fetchEditors, shareBoardWithUsers } from '../sharingService.ts';
import { loadBoardEditors } from './boardEditorsReducer.ts';

/** Always asks: the times move on with every visit and edit. */
export const fetchBoardEditorTimes =
  (boardId: string): AppThunk<Promise<void>> =>
  (dispatch) =>
    dispatch(
      asyncResource(
        AsyncResourceType.boardEditors,
        boardId,
        true,
      )(async (_ids, isAbandoned) => {
        const { editors, users } = await fetchEditors(boardId);
        if (isAbandoned()) return;
        dispatch(loadUsers(users));
        dispatch(loadBoardEditors(boardId, editors));
      }),
    );

/** An entry of an address book may have no account. */
const getUserIdFromAddedUser = (user: object) => (isConnectedContact(user) ? getUserId(user) : getQuorvineUserId(user));

/** Takes a user, or an entry of an address book. */
export function addUserAsEditor(boardId: string, user: object) {
  const userId = getUserIdFromAddedUser(user);
  const person = userId ? { addUserIds: [userId] } : { addNewUserEmails: [getUserEmail(user) ?? ''] };
  return shareBoardWithUsers({ boardId, ...person });
}

function findProblem(inputText: string, emails: readonly string[]) {
  // An input without any "@" is words, not several addresses.
  if (emails.length > 0 && !emails.some((email) => email.includes('@')))
    return `${inputText.trim()} is an invalid email`;
  if (emails.filter((email) => emailValidator(email)).length > 1) return 'Multiple emails are invalid';
  const isTooMany = emails.length > MAX_INVITES_PER_REQUEST;
  const limit = isTooMany ? `A maximum of ${MAX_INVITES_PER_REQUEST} users can be added at once` : undefined;
  return multiEmailValidator(inputText)?.message ?? limit;
}

export async function submitAddEditorInputText(boardId: string, inputText: string) {
  const emails = splitEmailAddresses(inputText);
  const message = findProblem(inputText, emails);
  if (message) throw new ValidationError({ field: 'email', message });
  if (emails.length > 0) await shareBoardWithUsers({ boardId, addNewUserEmails: emails });
}
