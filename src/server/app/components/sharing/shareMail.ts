import { AUTH_PAGES } from '#common/api/authApi.ts';
import { canGiveFeedback, canWrite } from '#common/permissions/permissionUtil.ts';
import { getBoardUrl } from '#common/permissions/urlPermissionUtils.ts';
import { COMMUNICATION_PREFERENCES } from '#common/users/userConstants.ts';
import { INITIAL_ONBOARDING_QUERY_KEY, INVITED_USER_ONBOARDING } from '#common/users/userEducationConstants.ts';
import { wantsCommunication } from '#common/users/utils/userPropertyUtils.ts';
import type { UserCall } from '../../http/route.ts';
import type { StoredElement } from '../elementStore/elementRows.ts';
import type { MailContent } from '../mail/renderMail.ts';
import { quoteTitle } from '../notifications/mentions.ts';
import type { StoredUser } from '../users/userStore.ts';

const { SHARED_BOARDS } = COMMUNICATION_PREFERENCES;

/** `linkPath` is for those who get the board's link and nothing else. */
type Share = { board: StoredElement; value: number; message: string; linkPath?: string };

export function describeAccess(value: number) {
  if (canWrite(value)) return 'edit';
  return canGiveFeedback(value) ? 'comment on' : 'view';
}

export function sendShareMail(call: UserCall, person: StoredUser, { board, value, message, linkPath }: Share) {
  const { user, codes, mailer, unsubscribeLinks } = call;
  const { email } = person;
  if (!email || person._id === user._id || !wantsCommunication(person, 'emailPreferences', SHARED_BOARDS)) return;

  const sender = user.name?.displayName || user.email;
  const heading = quoteTitle(board);
  const title = heading ?? 'a board';
  const paragraphs: MailContent['paragraphs'] = [
    `${sender} (${user.email}) invited you to ${describeAccess(value)} ${title}.`,
    { lines: [message] },
  ];
  let mailedCode: MailContent['code'];
  let button = { label: 'Open the board', path: linkPath ?? getBoardUrl({ boardId: board._id }) };

  if (person.isInvited && !linkPath) {
    const code = codes.issue('INVITATION', person._id, email, board._id);
    mailedCode = { kind: 'INVITATION', code };
    const query = new URLSearchParams({ inviteCode: code, [INITIAL_ONBOARDING_QUERY_KEY]: INVITED_USER_ONBOARDING });
    button = { label: 'Accept the invitation', path: `${AUTH_PAGES.REGISTER}?${query}` };
  }
  mailer.send(email, {
    subject: `${sender} shared ${title} with you`,
    heading,
    paragraphs,
    button,
    unsubscribePath: unsubscribeLinks.getPath(email, SHARED_BOARDS),
    code: mailedCode,
  });
}
