import type { GuestCall } from '../../http/route.ts';
import { isPasswordRight } from '../auth/passwords.ts';
import type { StoredPermission } from './permissionStore.ts';

/** Only wrong passwords count against the limit: a whole class may come in by one link within a minute. */
export async function isBoardPasswordRight(
  { boardPasswordLimit, caller }: GuestCall,
  { id, passwordHash }: StoredPermission,
  password: string,
) {
  const guess = { person: caller, requireTurn: () => boardPasswordLimit.requireTurn(id)() };
  const isRight = passwordHash === null || (await isPasswordRight(password, passwordHash, guess));
  // The turn is taken after the wait: guesses that are sent side by side would otherwise all get their answer.
  const giveBack = boardPasswordLimit.requireTurn(id);
  if (isRight) giveBack();
  return isRight;
}
