import {
  APP_INIT_ROUTE,
  type AppInitResponse,
  CURRENT_USER_ROUTE,
  type CurrentUserResponse,
  DEFAULT_HISTORY_LIMIT,
  HISTORY_ROUTE,
  type HistoryResponse,
  USERS_ROUTE,
  type UsersById,
  type UsersResponse,
} from '#common/api/usersApi.ts';
import type { UserRecord } from '#common/users/userModel.ts';
import { isStaffUser } from '#common/users/utils/userPropertyUtils.ts';
import { readList, readNumber } from '../../http/input.ts';
import type { GuestCall, Route, UserCall } from '../../http/route.ts';
import { createElementAnswer } from '../boards/elementAnswer.ts';
import { addReachableBoards } from '../boards/reachableBoards.ts';
import type { StoredUser } from './userStore.ts';
import { makeToForeignView, toGuestView, toOwnView } from './userViews.ts';

function viewUsers({ users }: GuestCall, ids: string[], toView: (user: StoredUser) => UserRecord): UsersById {
  const found = ids.flatMap((id) => users.get(id) ?? []);
  return Object.fromEntries(found.map((user) => [user._id, toView(user)]));
}

function getCurrentUser({ user, users, ids, db, experiments, notifications }: UserCall): CurrentUserResponse {
  db.writeIfPossible(() => users.update(user._id, { lastAccessDate: Date.now() }));
  const ownView = { ...toOwnView(user, experiments), clientId: ids.nextClientId(), clientTick: 0 };
  return { user: ownView, boardNotificationPreferences: notifications.getPreferences(user._id) };
}

function initialiseApp(call: UserCall) {
  const { user, users, query, db } = call;
  const timezoneOffset = readNumber(query, 'timezoneOffset') ?? user.timezoneOffset;
  if (timezoneOffset !== user.timezoneOffset) db.writeIfPossible(() => users.update(user._id, { timezoneOffset }));

  const answer = createElementAnswer(call.elements, call.holder);
  addReachableBoards(answer, user._id);
  return answer.toBodyWith({
    initialised: { appInit: true, remoteUsers: true, aliases: true, boardHierarchies: true, customTemplates: true },
    users: viewUsers(call, [...users.getShareCounts(user._id).keys()], makeToForeignView(call)),
  } satisfies Omit<AppInitResponse, 'elements'>);
}

function getUsers(call: GuestCall): UsersResponse {
  const { user } = call;
  const ids = readList(call.query, 'ids');
  if (!user) return { users: viewUsers(call, ids, toGuestView) };

  const toForeignView = makeToForeignView({ ...call, user });
  const toStaffView = (other: StoredUser) => ({ ...toForeignView(other), ...toOwnView(other, call.experiments) });
  return { users: viewUsers(call, ids, isStaffUser(user) ? toStaffView : toForeignView) };
}

function getHistory({ user, query, history, elements, holder }: UserCall): HistoryResponse {
  const limit = readNumber(query, 'limit') ?? DEFAULT_HISTORY_LIMIT;
  const answer = createElementAnswer(elements, holder);
  const views: HistoryResponse['history'] = [];

  for (const view of history.getViews(user._id)) {
    if (views.length >= limit) break;
    const board = elements.getRow(view.elementId);
    if (!board || !answer.isAvailable(board)) continue;
    answer.add(board);
    views.push(view);
  }
  return { history: views, elements: answer.getRecords() };
}

export const userRoutes: Route[] = [
  { method: 'GET', path: CURRENT_USER_ROUTE, handle: getCurrentUser },
  { method: 'GET', path: APP_INIT_ROUTE, handle: initialiseApp },
  { method: 'GET', path: HISTORY_ROUTE, handle: getHistory },
  { method: 'GET', path: USERS_ROUTE, access: 'guest', handle: getUsers },
];
