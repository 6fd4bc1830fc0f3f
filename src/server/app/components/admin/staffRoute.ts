/*
 * Wraps the handlers of the admin routes so that they run for staff only, and offers them two
 * shared readers: one for the user whom a request names, one for the origin of a rule. The check
 * runs on each call, before the handler.
 */
import { AppError } from '#common/error/AppError.ts';
import { isStaffUser } from '#common/users/utils/userPropertyUtils.ts';
import { readText } from '../../http/input.ts';
import { noSuchUser } from '../../http/refusals.ts';
import type { Route, UserCall } from '../../http/route.ts';

export const staffRoute = (method: Route['method'], path: string, handle: (call: UserCall) => unknown): Route => ({
  method,
  path,
  handle(call: UserCall) {
    if (!isStaffUser(call.user))
      throw new AppError({ status: 403, code: 'NOT_ADMIN', message: 'Only staff can do that.' });
    return handle(call);
  },
});

/** The user whom the address names, not the caller. */
export function requireNamedUser({ users, params }: UserCall, id = params.userId ?? '') {
  // A caller that passes undefined gets the id from the path, because of the default value.
  const user = users.get(id);
  if (!user) throw noSuchUser();
  return user;
}

/** Who adds a rule, when and why. */
export const readRuleOrigin = ({ body, user }: UserCall) => ({
  reason: readText(body, 'reason') ?? '',
  addedBy: user.name?.displayName ?? user._id,
  addedAt: Date.now(),
});
