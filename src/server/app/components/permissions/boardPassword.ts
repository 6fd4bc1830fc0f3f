import { getNetwork } from '../../http/callerAddress.ts';
import type { GuestCall } from '../../http/route.ts';
import { isPasswordRight } from '../auth/passwords.ts';
import type { StoredPermission } from './permissionStore.ts';

/**
 * Only wrong passwords count against the limits: a whole class may come in by one link within a minute. They count for
 * their address, and more slowly for the link alone, so that nobody who guesses keeps all others out.
 */
export async function isBoardPasswordRight(
  { boardPasswordLimit, boardPasswordLimitInAll, origin, caller }: GuestCall,
  { id, passwordHash }: StoredPermission,
  password: string,
) {
  const network = getNetwork(origin.ip);
  function takeTurn() {
    const giveBack = boardPasswordLimit.requireTurn(`${id} ${network}`);
    const giveBackInAll = boardPasswordLimitInAll.requireTurn(id);
    return () => {
      giveBack();
      giveBackInAll();
    };
  }
  const guess = { network, account: caller, requireTurn: () => takeTurn()() };
  const isRight = passwordHash === null || (await isPasswordRight(password, passwordHash, guess));
  // The turn is taken after the wait: guesses that are sent side by side would otherwise all get their answer.
  const giveBack = takeTurn();
  if (isRight) giveBack();
  return isRight;
}
