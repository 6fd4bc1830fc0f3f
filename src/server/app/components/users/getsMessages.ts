import type { StoredUser } from './userStore.ts';

/**
 * Who gets mails and pushes at all, whatever they have chosen. The mailer, its queue and the sender of pushes ask this, so
 * nobody who hands something to them has to. An address without an account is that of somebody who is invited.
 */
export const getsMessages = (user: StoredUser | undefined) => !user?.isLocked;
