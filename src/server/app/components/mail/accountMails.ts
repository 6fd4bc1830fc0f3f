import { AUTH_PAGES, VERIFY_EMAIL_ROUTE } from '#common/api/authApi.ts';
import { APP_NAME } from '#common/config/clientConfig.ts';
import { RESET_CODE_LIFETIME } from '../auth/codeStore.ts';
import type { StoredUser } from '../users/userStore.ts';
import type { MailContent } from './renderMail.ts';

/** Goes to a new account, and to the new address of an old one. */
export const verificationMail = (code: string, isChange: boolean): MailContent => ({
  subject: 'Please verify your email',
  paragraphs: [
    isChange
      ? `This address was chosen for a ${APP_NAME} account. Until it is verified, log in with the former one.`
      : `This address now belongs to a ${APP_NAME} account. Once it is verified, you can invite people to your boards.`,
    'If the account is not yours, do not follow the link.',
  ],
  button: { label: 'Verify email', path: `/api/${VERIFY_EMAIL_ROUTE}?code=${code}` },
  code: { kind: 'VERIFICATION', code },
});

const CHOOSE_PASSWORD = { label: 'Choose a new password', path: AUTH_PAGES.FORGOTTEN_PASSWORD };

/** Goes to the present address of an account, which hears of it before the new one counts. */
export const emailChangeMail = (newEmail: string): MailContent => ({
  subject: `The email address of your ${APP_NAME} account is being changed`,
  paragraphs: [
    `Your account keeps this address until ${newEmail} is verified.`,
    'If you did not ask for the change, choose a new password. That stops it, and logs everybody out of your account.',
  ],
  button: CHOOSE_PASSWORD,
});

export const passwordChangedMail = (): MailContent => ({
  subject: `Your ${APP_NAME} password was changed`,
  paragraphs: [
    'Your account has a new password, and was logged out on all devices.',
    'If it was not you who changed it, choose another one.',
  ],
  button: CHOOSE_PASSWORD,
});

export const passwordResetMail = (code: string): MailContent => ({
  subject: `Reset your ${APP_NAME} password`,
  paragraphs: [
    'The link below lets you choose a new password. It will expire in one hour.',
    'If you did not ask for it, ignore this email: your password stays as it is.',
  ],
  button: { label: 'Choose a new password', path: `${AUTH_PAGES.CHANGE_PASSWORD}?code=${code}` },
  code: { kind: 'RESET', code },
  endsAt: Date.now() + RESET_CODE_LIFETIME,
});

export function invitationMail(code: string, { name, email }: StoredUser, message?: string): MailContent {
  const sender = name?.displayName || email;
  return {
    subject: `${sender} invited you to ${APP_NAME}`,
    paragraphs: [`${sender} (${email}) would like you to join ${APP_NAME}.`, { lines: [message] }],
    button: { label: 'Accept the invitation', path: `${AUTH_PAGES.REGISTER}?inviteCode=${code}` },
    code: { kind: 'INVITATION', code },
  };
}
