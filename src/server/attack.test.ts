/*
 * Sends each registered route and each socket action as callers with different rights, and
 * compares what they are answered with two tables. A row's key holds the expected answers,
 * separated by spaces, and its value the names that share them; toRows makes a test of each name.
 * All tests use one scene, and after each row what readBelongings reads must still equal what it
 * read before the first call. Another test compares the names in the tables with those that are
 * registered, so that neither side can grow alone.
 */
import { afterAll, expect, it, vi } from 'vitest';
import { MEDIA_ROUTES } from './app/components/media/serveMedia.ts';
import { ACTION_TYPES } from './app/components/socket/actionHandlers.ts';
import type { Route } from './app/http/route.ts';
import { ROUTES } from './app/routes.ts';
import { ATTACKERS, createAttackScene } from './testing/attackScene.ts';
import { connectSocket } from './testing/testSocket.ts';

// What each of ATTACKERS is answered, in their order. A new route or action needs a row: the answers that are right, not
// those that it gives. An exclamation mark stands where the secret comes along, a question mark where a visitor by a link
// learns who else may see the board.

const ROUTE_ANSWERS = {
  '200 200 200 200 200 200 200 200 200 200': [
    'GET api/auth/clear-session',
    'POST api/auth/login',
    'POST api/auth/password/reset',
    'GET api/cms/ai-assistant-shortcuts',
    'GET api/cms/ai/assistant-shortcuts',
    'GET api/cms/releases',
    'GET api/cms/segments',
    'GET api/cms/segments/most-relevent',
    'GET api/cms/templates',
    'POST api/content-reports',
    'GET api/elements/attachments/track-download',
    'GET api/icons',
    'GET api/images/search',
    'GET api/permissions/token/',
    'GET api/ping',
    'GET api/users',
    'GET api/version/status',
    'GET api/version/validate/:version',
    'GET media/preview/:boardId',
  ],
  '200 200 200 200 200 200 200 403 200 200': [
    'POST api/elements/:boardId/validate-password',
    'GET api/permissions/token/:permissionId',
  ],
  '200 200 200! 200! 200! 200 200 200 200! 200!': ['GET api/comments', 'GET api/elements', 'GET api/elements/boards'],
  '302 302 302 302 302 302 302 302 302 302': [
    'GET api/auth/email/verify',
    'GET api/auth/google/authorisation-redirect',
    'GET api/auth/social/:provider',
  ],
  '400 400 400 400 400 400 400 400 400 400': [
    'POST api/auth/email/verify',
    'PUT api/auth/password/change',
    'GET api/auth/password/code/:code',
    'POST api/auth/register',
    'GET api/media/safe',
    'PUT api/users/email/preferences',
  ],
  '401 200 200 401 200 200 200 200 200 200': [
    'GET api/ai/conversations',
    'GET api/ai/conversations/:id',
    'GET api/auth/email/request-verification',
    'GET api/elements/search',
    'POST api/invite/send',
    'GET api/notifications',
    'GET api/users/activity',
    'GET api/users/me',
    'DELETE api/users/me/element-cache',
    'GET api/users/me/google/contacts',
    'GET api/users/me/history',
    'DELETE api/users/me/trash',
    'GET api/users/me/trash',
    'GET api/users/me/trash/shortcut-targets',
    'DELETE api/uses/me/element-cache',
  ],
  '401 200 200! 401 200 200 200 200 200 200': ['GET api/elements/boards/search', 'GET api/users/me/app-init'],
  '401 400 400 401 400 400 400 400 400 400': [
    'POST api/ai/conversations/stream',
    'POST api/ai/conversations/title',
    'POST api/ai/feedback-reports',
    'POST api/auth/password/verify',
    'POST api/notifications/push/register',
    'POST api/notifications/push/unregister',
    'DELETE api/users/me',
    'PUT api/users/me/email',
    'POST media/image',
    'POST media/image/resize',
    'GET media/image/thumb',
    'POST media/link',
  ],
  '401 403 200 401 200 403 403 410 200 200': ['GET api/elements/:boardId/editors'],
  '401 403 400 401 400 403 403 404 400 400': ['POST media/export/:elementId/zip'],
  '401 403 403 401 403 403 403 200 403 200': ['POST api/elements/attachments/presign'],
  '401 403 403 401 403 403 403 400 403 200': ['POST api/elements/duplicate'],
  '401 403 403 401 403 403 403 403 403 403': [
    'GET api/admin/access-log',
    'GET api/admin/activity-digest',
    'GET api/admin/ai/feedback-reports',
    'PUT api/admin/ai/feedback-reports/:reportId',
    'DELETE api/admin/app-version-rules/rules',
    'GET api/admin/app-version-rules/rules',
    'POST api/admin/app-version-rules/rules',
    'GET api/admin/content-reports',
    'GET api/admin/content-reports/:reportId',
    'PUT api/admin/content-reports/:reportId',
    'PUT api/admin/elements/:elementId/fix-origin',
    'GET api/admin/elements/:elementId/graph',
    'PUT api/admin/elements/:elementId/move',
    'PUT api/admin/elements/:elementId/restore',
    'PUT api/admin/elements/:elementId/restore-locations',
    'PUT api/admin/elements/:elementId/shallow-restore',
    'GET api/admin/experiments',
    'POST api/admin/experiments',
    'DELETE api/admin/experiments/:experimentId',
    'PUT api/admin/experiments/:experimentId',
    'PUT api/admin/experiments/:experimentId/users',
    'GET api/admin/icons',
    'PUT api/admin/icons/:iconId',
    'GET api/admin/influencers/referrals',
    'POST api/admin/influencers/referrals',
    'PUT api/admin/influencers/referrals/visibility',
    'GET api/admin/influencers/utm-codes',
    'DELETE api/admin/ip-address/allowed',
    'GET api/admin/ip-address/allowed',
    'POST api/admin/ip-address/allowed',
    'DELETE api/admin/ip-address/banned',
    'GET api/admin/ip-address/banned',
    'POST api/admin/ip-address/banned',
    'GET api/admin/marketing-campaigns/:code',
    'GET api/admin/users',
    'GET api/admin/users/:userId',
    'GET api/admin/users/:userId/activity',
    'DELETE api/admin/users/:userId/elements',
    'PUT api/admin/users/:userId/email',
    'PUT api/admin/users/:userId/feature/:experimentId',
    'PUT api/admin/users/:userId/hand-over',
    'DELETE api/admin/users/:userId/lock',
    'PUT api/admin/users/:userId/lock',
    'GET api/admin/users/:userId/orphaned-content',
    'DELETE api/admin/users/:userId/orphaned-content/:groupId',
    'POST api/admin/users/:userId/orphaned-content/:groupId/recover',
    'GET api/admin/users/:userId/search-content',
    'GET api/admin/users/:userId/shared-boards',
    'DELETE api/admin/users/:userId/shared-boards/:boardId',
    'GET api/admin/users/staff',
    'PUT api/elements/:boardId/owner',
    'POST media/export/:boardId/bulk',
  ],
  '401 403 403 401 403 403 403 410 403 403': [
    'DELETE api/elements/:boardId/editors/:userId',
    'PUT api/elements/:boardId/editors/:userId',
    'DELETE api/elements/:boardId/public-edit',
    'POST api/elements/:boardId/public-edit',
    'DELETE api/elements/:boardId/publish',
    'POST api/elements/:boardId/publish',
    'DELETE api/elements/:boardId/publish/password',
    'PUT api/elements/:boardId/publish/password',
    'POST api/elements/:boardId/publish/reset',
    'POST api/elements/:boardId/validate-preview-password',
    'GET api/elements/:boardId/views',
  ],
  '401 403 403 401 403 403 403 410 403 200': ['GET api/elements/:boardId/permissions'],
  '401 403 403 401 403 403 403 410 403 404': ['POST api/elements/:boardId/share'],
  '403 403 200 200 200 403 403 404 200 200': ['POST media/export/:elementId'],
  '403 403 200! 200! 200! 403 403 200 200! 200!': ['GET api/elements/:id/clones'],
  '404 404 404 404 404 404 404 404 404 404': ['GET api/auth/invitation/:code'],
  '401 404 404 401 404 404 404 404 404 404': ['POST api/auth/invitation/:code'],
};

/** The answers to all ATTACKERS but the first, who has no connection. */
const ACTION_ANSWERS = {
  '200 200 200 200 200 200 200 200 200': [
    'COMMENTS_TYPING_PING',
    'COMMENTS_TYPING_STOP',
    'ELEMENTS_DESELECTED',
    'ELEMENTS_DESELECT_ALL',
    'LOG',
    'LOGOUT',
    'NOTIFICATIONS_MARK_ALL_SEEN',
    'NOTIFICATIONS_MARK_ELEMENTS_SEEN',
    'NOTIFICATIONS_MARK_OBSERVED',
    'NOTIFICATIONS_MARK_SEEN',
    'NOTIFICATIONS_REMOVE',
    'USER_ACTIVITY_HEARTBEAT',
    'USER_NAVIGATE',
    'USER_NOTIFICATIONS_CHECKED',
    'USER_QUICK_NOTES_CHECKED',
    'USER_UPDATE',
  ],
  '403 200 200 200 403 403 200 200 200': [
    'BOARD_NOTIFICATION_PREFERENCES_SET',
    'ELEMENTS_FORCE_REMOTE_DESELECT',
    'ELEMENTS_SELECTED',
    'ELEMENT_EDIT_COMPLETE',
    'ELEMENT_EDIT_START',
  ],
  '403 200 200 200 403 403 400 200 200': ['ELEMENT_DUPLICATE_CONTENTS'],
  '403 403 403 403 403 403 200 200 200': ['COMMENTS_ADD'],
  '403 403 403 403 403 403 200 403 403': ['COMMENTS_DELETE', 'COMMENTS_UPDATE'],
  '403 403 403 403 403 403 200 403 200': [
    'ELEMENTS_RESET_SCORES',
    'ELEMENT_CONVERT_TO_CLONE_REVERT',
    'ELEMENT_DELETE',
    'ELEMENT_FORCE_LOAD',
    'ELEMENT_MOVE_AND_UPDATE',
    'ELEMENT_MOVE_MULTI',
    'ELEMENT_SET_TYPE',
    'ELEMENT_UPDATE',
  ],
  '403 403 403 403 403 403 200 403 400': ['ELEMENT_CONVERT_TO_CLONE'],
  '403 403 403 403 403 403 200 403 409': ['ELEMENT_DIFF_UPDATE'],
  '403 403 403 403 403 403 400 403 200': ['ELEMENT_CREATE'],
  '403 403 403 403 403 403 403 403 403': ['ELEMENT_UPDATE_ACL', 'USER_ENABLE_EXPERIMENT'],
};

/** Staff routes, and those that change or show who has a board. A new route that readers may call is left out here. */
const isGuarded = (name: string) =>
  /^\w+ api\/(admin\/|elements\/:boardId)/.test(name) && !/(validate-password|editors)$/.test(name);

/**
 * Turns the table around: a key with three names, such as the one of ten times 302, becomes three
 * pairs of a name and the same expected answers. `as const` keeps each pair a tuple, so that the
 * tests can take it apart with its types.
 */
const toRows = (answers: Record<string, string[]>) =>
  Object.entries(answers).flatMap(([expected, names]) => names.map((name) => [name, expected] as const));

/**
 * The keys are built just as the names in ROUTE_ANSWERS are written: the method GET and the path
 * `ping` give `GET api/ping`. The prefix is also kept apart, since callRoute takes it as an
 * argument of its own. Of two routes with the same method, prefix and path, only the later one
 * would stay in the map.
 */
const routes = new Map<string, { route: Route; prefix: string }>([
  ...ROUTES.map((route) => [`${route.method} api/${route.path}`, { route, prefix: 'api' }] as const),
  ...MEDIA_ROUTES.map((route) => [`${route.method} media/${route.path}`, { route, prefix: 'media' }] as const),
]);

// Set before the scene is created, so that warnings from its start are dropped as well. What goes
// to `console.error` is still shown.
vi.spyOn(console, 'warn').mockImplementation(() => {});
/**
 * Created once for the whole file, and awaited here because the next steps need it before any test
 * runs. What one test changes in it, the later ones find.
 */
const scene = await createAttackScene();
afterAll(scene.close);
/**
 * Must be read before the first call: every row is compared with this state, not with the one that
 * the row before has left. If a call changes something for good, the rows after it fail too, so
 * the first failure is the one to look at.
 */
const belongings = scene.readBelongings();

it('has a row for every route and every action', () => {
  const getNames = (answers: Record<string, string[]>) => toRows(answers).map(([name]) => name);
  // Both sides are sorted, as the tables are grouped by answers. Comparing whole lists finds a
  // route without a row, a row whose route is gone, and a name that stands in two rows, since the
  // keys of the map are unique.
  expect(getNames(ROUTE_ANSWERS).sort()).toEqual([...routes.keys()].sort());
  // The copy keeps `sort`, which works in place, from reordering the ACTION_TYPES that the
  // handlers export.
  expect(getNames(ACTION_ANSWERS).sort()).toEqual([...ACTION_TYPES].sort());
});

// `it.for` hands over the pair as one argument, which is why it is taken apart here, while the
// title still gets both of its parts.
it.for(toRows(ROUTE_ANSWERS))('%s answers %s', async ([name, expected]) => {
  const found = routes.get(name);
  // A row without a route gets empty answers, and so fails at the comparison with a plain
  // difference instead of an exception.
  const call = async (attacker: Parameters<typeof scene.callRoute>[2]) =>
    found ? scene.callRoute(found.route, found.prefix, attacker) : '';
  const answers: string[] = [];
  // One after the other, so that the answers stand in the order of the list, and each call finds
  // the scene as the one before has left it.
  for (const attacker of ATTACKERS) answers.push(await call(attacker));
  // The marks are part of the text that is compared: `200` where `200!` is expected fails just as
  // another status would.
  expect(answers.join(' ')).toBe(expected);
  // Not in the table, since the exact status is left open. The pattern still rules out a status
  // from 500 on, and any mark behind the status, so that `200!` fails.
  expect(await call('passerBy'), 'to a passer-by').toMatch(/^[1-4]\d\d$/);
  // On an open route this account is answered like the first in the list, and anywhere else it
  // gets 401, whatever it could do before it was locked.
  expect(await call('lockedEditor'), 'to a locked editor').toBe(found?.route.access === 'open' ? answers[0] : '401');
  // This also tests the table itself. Somebody who writes 200 for the second caller of such a
  // route satisfies the comparison above, but not this pattern. Only the eighth and the tenth
  // answer are free, so `401 403 403 401 403 403 403 410 403 200` passes, provided that the
  // commenter, who comes last, gets 403.
  if (isGuarded(name))
    expect(`${expected} ${await call('commenter')}`).toMatch(/^401 403 403 401 403 403 403 \d+ 403 \d+ 403$/);
  // A refusal alone would not show that nothing has happened, for a handler could write first and
  // answer 403 afterwards. Calls that are answered 200 must leave these things as they were too.
  expect(scene.readBelongings()).toEqual(belongings);
});

it.for(toRows(ACTION_ANSWERS))('%s is answered %s', async ([type, expected]) => {
  // Without the first, each row has nine answers instead of ten, and each column stands one
  // further left than in ROUTE_ANSWERS. The seventh answer here, the only 200 for
  // `COMMENTS_DELETE`, belongs to whoever has the eighth there.
  const [, ...connected] = ATTACKERS;
  const answers: string[] = [];
  for (const attacker of connected) answers.push(await scene.sendAction(type, attacker));
  expect(answers.join(' ')).toBe(expected);
  // The same state from before the first call as for the routes, so this also covers what the
  // actions do together.
  expect(scene.readBelongings()).toEqual(belongings);
});

// Three ways to fail: no token, the token of one account with the id of another, and the matching
// pair of a locked account. Only the first must name its reason; for the others any error will do,
// as long as no connection comes about.
it('gives nobody a connection without a token, or under another name', async () => {
  const { origin, stranger, owner, lockedEditor } = scene;
  await expect(connectSocket(origin, { userId: stranger.userId, token: '' })).rejects.toThrow('credentials_required');
  await expect(connectSocket(origin, { userId: owner.userId, token: stranger.token })).rejects.toThrow();
  await expect(connectSocket(origin, lockedEditor)).rejects.toThrow();
});
