import type { Stores } from '../../serviceContext.ts';
import type { CodeKind } from './codeStore.ts';

export type MailedCode = { kind: CodeKind; code: string };

/** Whether the code's link would still do something: it is not used, and its address not given up. */
export function isCodeOpen({ codes, users }: Pick<Stores, 'codes' | 'users'>, { kind, code }: MailedCode) {
  const issued = codes.find(kind, code);
  const user = issued && users.get(issued.userId);
  if (!user || user.email !== issued.email) return false;
  // The codes of a password are removed when one is used.
  return kind === 'RESET' || !(kind === 'INVITATION' ? user.isRegistered : user.isEmailVerified);
}
