import type { Stores } from '../../serviceContext.ts';
import type { StoredUser } from '../users/userStore.ts';
import type { CodeKind } from './codeStore.ts';

export type MailedCode = { kind: CodeKind; code: string };

/** The address that the user has yet to show to be theirs. */
export const getUnverifiedEmail = ({ email, newEmail, isEmailVerified }: StoredUser) =>
  newEmail ?? (isEmailVerified ? undefined : email);

/** Whether the code's link would still do something: it is not used, and its address not given up. */
export function isCodeOpen({ codes, users }: Pick<Stores, 'codes' | 'users'>, { kind, code }: MailedCode) {
  const issued = codes.find(kind, code);
  const user = issued && users.get(issued.userId);
  if (!user) return false;
  if (kind === 'VERIFICATION') return getUnverifiedEmail(user) === issued.email;
  // The codes of a password are removed when one is used.
  return user.email === issued.email && !(kind === 'INVITATION' && user.isRegistered);
}
