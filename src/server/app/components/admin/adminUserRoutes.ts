/*
 * Lets staff find users, read their activity, and lock, unlock or otherwise change their accounts.
 * Handlers that change something first make sure that the person has an account. The change then
 * shares a transaction with the activity entry that names the staff member, so that neither is
 * kept without the other. Boards can be handed over only once the account is locked.
 */
import { ACTIVITY_PAGE_SIZE, ADMIN_USERS_ROUTE, type AdminUser, type UserActivityEntry } from '#common/api/adminApi.ts';
import { readCount, readText } from '../../http/input.ts';
import { badRequest } from '../../http/refusals.ts';
import type { Route, UserCall } from '../../http/route.ts';
import { handOverBoards } from '../account/leftBoards.ts';
import { readNewEmail } from '../auth/registration.ts';
import { keepEmail, replaceEmail } from '../auth/verification.ts';
import { endSessions } from '../sessions/endSessions.ts';
import { tellOwnWindows } from '../users/tellOwnWindows.ts';
import type { StoredUser } from '../users/userStore.ts';
import { toOwnView } from '../users/userViews.ts';
import { logAccess } from './accessLog.ts';
import { requireNamedUser, staffRoute } from './staffRoute.ts';

const MAX_FOUND_USERS = 50;

/**
 * The last two fields come straight from the record and replace whatever the user's own view says
 * about them.
 */
const toAdminView = ({ experiments }: UserCall, user: StoredUser): AdminUser => ({
  ...toOwnView(user, experiments),
  flags: user.flags,
  isLocked: user.isLocked,
});

function findUsers(call: UserCall) {
  const query = readText(call.query, 'query')?.trim() ?? '';
  // A complete id finds just that user, and the search is skipped.
  const exact = call.users.get(query);
  const found = exact ? [exact] : call.users.search(query, MAX_FOUND_USERS);
  return { users: found.map((user) => toAdminView(call, user)) };
}

/**
 * People who were merely invited have a record, too, but no account to lock or change.
 */
function requireAccount(call: UserCall) {
  const user = requireNamedUser(call);
  if (!user.isRegistered) throw badRequest('This user has no account.');
  return user;
}

function lockAccount(call: UserCall) {
  const { db, users, sessions, origin, body, user: staff } = call;
  const { _id } = requireAccount(call);
  // Otherwise staff could end their own sessions and lose the way to unlock themselves.
  if (_id === staff._id) throw badRequest("You can't lock your own account.");

  db.transaction(() => {
    users.update(_id, { isLocked: true });
    // Logged before the sessions end, so the lock comes first in the activity.
    sessions.logActivity(_id, 'LOCK', null, origin, { staffId: staff._id, reason: readText(body, 'lockReason') });
    endSessions(call, sessions.getAllOfUser(_id), origin);
  });
  return {};
}

function unlockAccount(call: UserCall) {
  const { db, users, sessions, origin, user: staff } = call;
  const { _id, isLocked } = requireAccount(call);
  // Unlocking twice adds no second entry to the activity.
  if (!isLocked) return {};

  db.transaction(() => {
    users.update(_id, { isLocked: false });
    sessions.logActivity(_id, 'UNLOCK', null, origin, { staffId: staff._id });
  });
  return {};
}

function handOver(call: UserCall) {
  const { db, sessions, origin, user: staff } = call;
  const user = requireAccount(call);
  if (!user.isLocked) throw badRequest('Lock the account first. Until then, its owner can hand boards over.');

  db.transaction(() => {
    sessions.logActivity(user._id, 'HAND_OVER', null, origin, { staffId: staff._id });
    // The locked user takes the place of the staff member in the call, so that it is their boards
    // that are handed over.
    handOverBoards({ ...call, user });
  });
  return {};
}

function changeEmail(call: UserCall) {
  const { db, users, sessions, origin } = call;
  const user = requireAccount(call);
  const email = readNewEmail(call.body);
  // The user's own address is no conflict, but the check below would find this very account and
  // answer 409.
  if (email === user.email) {
    keepEmail(call, user);
    return {};
  }
  if (users.getByEmail(email)) throw badRequest('An account with this email already exists.', 409);

  const changes = db.transaction(() => {
    sessions.logActivity(user._id, 'EMAIL_CHANGE', null, origin, { staffId: call.user._id });
    // A link for a new password, mailed to that address, opens all boards.
    logAccess(call, user._id, 'Sign-in address changed');
    return replaceEmail(call, user, email);
  });
  // Sent after the transaction, so windows never hear of a change that was rolled back.
  tellOwnWindows(call, user._id, changes);
  return {};
}

/**
 * The rowid orders entries of the same millisecond, which a lock and the end of its sessions can
 * easily share. Details are stored as JSON text and parsed here.
 */
const getActivity = (call: UserCall): UserActivityEntry[] =>
  call.db
    .all<Omit<UserActivityEntry, 'details'> & { details: string }>(
      `SELECT id AS _id, activity_type AS activityType, timestamp, ip, user_agent AS userAgent, details
       FROM account_activity WHERE user_id = ? ORDER BY timestamp DESC, rowid DESC LIMIT ? OFFSET ?`,
      ...[requireNamedUser(call)._id, ACTIVITY_PAGE_SIZE, readCount(call.query, 'offset') ?? 0],
    )
    .map((entry) => ({ ...entry, details: JSON.parse(entry.details) }));

const USER_ROUTE = `${ADMIN_USERS_ROUTE}/:userId`;

export const adminUserRoutes: Route[] = [
  staffRoute('GET', ADMIN_USERS_ROUTE, findUsers),
  staffRoute('GET', `${ADMIN_USERS_ROUTE}/staff`, (call) => ({
    users: call.users.getStaff().map((user) => toAdminView(call, user)),
  })),
  staffRoute('GET', USER_ROUTE, (call) => ({ user: toAdminView(call, requireNamedUser(call)) })),
  staffRoute('PUT', `${USER_ROUTE}/lock`, lockAccount),
  staffRoute('DELETE', `${USER_ROUTE}/lock`, unlockAccount),
  staffRoute('PUT', `${USER_ROUTE}/hand-over`, handOver),
  staffRoute('PUT', `${USER_ROUTE}/email`, changeEmail),
  staffRoute('GET', `${USER_ROUTE}/activity`, getActivity),
];
