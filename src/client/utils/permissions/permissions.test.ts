/*
 * Checks which rights a visitor gets from a share link, and which token goes with a request for
 * elements. Real actions build a store state through `applyActions` and `stateAfter`, and the
 * selectors or the grouping thunk then read it. Most cases start from `onInnerBoard` and add a
 * user, a token or a changed board; it is shared as a constant because applying actions gives a
 * new state.
 */
import { UnsecuredJWT } from 'jose';
import { expect, it, vi } from 'vitest';
import { ElementType } from '#common/elements/elementTypes.ts';
import { buildElement, onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { currentBoardIdSet } from '../../currentBoard/currentBoardIdActions.ts';
import { loadElements } from '../../element/actions/elementLoadActions.ts';
import type { AppThunk, RootState } from '../../store/storeTypes.ts';
import { applyActions, stateAfter } from '../../testing/stateAfter.ts';
import { setCurrentUser } from '../../user/currentUserActions.ts';
import { associatePermissionIdToBoard, loadBoardPermissions, setPermissionToken } from './permissionsActions.ts';
import {
  getAclIds,
  getBestUrlPermissionId,
  getClosestPermissionId,
  getCurrentBoardPermissions,
  getElementPermissionId,
  getPermissionTokens,
  getUnconstrainedPermissions,
  getUsablePermissions,
} from './permissionsSelector.ts';
import { groupElementIdsByPermissionToken } from './permissionTokenActions.ts';

/**
 * These claims are the three strings without which `readPermissionToken` rejects a token. No
 * signature is needed, since the client only decodes.
 */
const link = { permissionId: 'link', aclId: 'p_link', boardId: 'shared' };
const token = new UnsecuredJWT(link).encode();
/**
 * Version 0 is falsy but still counts as a given password, because the reducer compares with
 * `undefined`.
 */
const unlockedToken = new UnsecuredJWT({ ...link, passwordVersion: 0 }).encode();

const board = (id: string, parentId: string, acl = {}) =>
  buildElement({ id, elementType: ElementType.BOARD_TYPE, location: onCanvas(parentId), acl });

/**
 * The board in view has no entries of its own: its rights and its link come from `shared`, one
 * level up. `other` lies outside that branch.
 */
const onInnerBoard = stateAfter(
  loadElements({
    shared: board('shared', 'home', { ann: 31, bob: 1, p_link: 9 }),
    inner: board('inner', 'shared'),
    other: board('other', 'home'),
  }),
  currentBoardIdSet({ boardId: 'inner' }),
);

/**
 * Fails on a dispatch, so a thunk passes only if the tokens it needs are already held.
 */
const run = <Result>(state: RootState, thunk: AppThunk<Result>) =>
  thunk(
    () => expect.unreachable(),
    () => state,
    {} as never,
  );

it.each([
  // Without an account a visitor only reads, whatever the link allows.
  [null, 1, 'link'],
  ['bob', 9, 'link'],
  ['ann', 31, undefined],
])('gives %s, who came by link, the value %s and the address id %s', (userId, value, urlPermissionId) => {
  // Bob's own 1 is raised to 9 by the link. Ann's 31 is full access, so her address needs no link.
  const signIn = userId ? [setCurrentUser({ _id: userId })] : [];
  const state = applyActions(onInnerBoard, ...signIn, setPermissionToken({ token }));
  expect(getCurrentBoardPermissions(state)).toBe(value);
  expect(getBestUrlPermissionId(state)).toBe(urlPermissionId);
});

it('lets even the owner only read what lies in the trash', () => {
  const location = { parentId: 'home-trash', section: 'TRASH' } as const;
  // Loading `shared` again moves it to the trash, and `inner` follows as its child. Ann has no
  // rights on `other`, whose 0 must not be raised to 1.
  const trashed = loadElements({ shared: { ...board('shared', 'home', { ann: 31 }), location } });
  const state = applyActions(onInnerBoard, setCurrentUser({ _id: 'ann' }), trashed);
  const values = ['inner', 'other'].map((elementId) => getUsablePermissions(state, { elementId }));
  expect([getCurrentBoardPermissions(state), ...values]).toEqual([1, 1, 0]);
});

it('counts a protected link after its password, and keeps it when the link is followed again', () => {
  const follow = setPermissionToken({ token, passwordProtected: true });
  const locked = applyActions(onInnerBoard, follow);
  expect(getCurrentBoardPermissions(locked)).toBe(0);
  expect(getAclIds(locked)).toEqual([]);

  // The last `follow` brings the locked token again; the reducer drops it because one is held
  // under the same id.
  const unlocked = applyActions(locked, setPermissionToken({ token: unlockedToken }), follow);
  // The unconstrained value is read here, as a guest's value on the current board would be cut
  // from 9 to 1.
  expect(getUnconstrainedPermissions(unlocked)).toBe(9);
  expect(getPermissionTokens(unlocked).toArray()).toEqual([unlockedToken]);
});

it.each([
  ['locked, whose password may have been taken away since', true, 1],
  ['open', false, 0],
])('asks with a board also for its link, if that was %s', async (_name, passwordProtected, requestCount) => {
  const state = applyActions(onInnerBoard, setPermissionToken({ token, passwordProtected }));
  // The mock does not run the thunks it receives, so the count is that of the exchanges started,
  // and the state stays as it was.
  const dispatch = vi.fn();
  await groupElementIdsByPermissionToken({ elementIds: ['inner'] })(dispatch, () => state, {} as never);
  expect(dispatch).toHaveBeenCalledTimes(requestCount);
});

it.each(['nonsense', new UnsecuredJWT({ aclId: 'p_link' }).encode()])('ignores the unusable token %s', (text) => {
  expect(getPermissionTokens(stateAfter(setPermissionToken({ token: text }))).size).toBe(0);
});

it('knows the link of a board that is not loaded yet', () => {
  const state = stateAfter(associatePermissionIdToBoard({ permissionId: 'link', boardId: 'shared' }));
  expect(getClosestPermissionId(state, { elementId: 'shared' })).toBe('link');
});

it("forgets a board's link once it is revoked", () => {
  // Both loads use the same id. The revoked record replaces the active one and stays in the state,
  // but the selector looks for `ACTIVE`.
  const record = { id: 'link', aclId: 'p_link', boardId: 'shared', value: 1, status: 'ACTIVE' } as const;
  const published = stateAfter(loadBoardPermissions({ permissions: [record] }));
  const revoked = applyActions(published, loadBoardPermissions({ permissions: [{ ...record, status: 'REVOKED' }] }));
  expect(getElementPermissionId(published, { elementId: 'shared' })).toBe('link');
  expect(getElementPermissionId(revoked, { elementId: 'shared' })).toBeUndefined();
});

// `unknown` is not loaded, so it takes the link of the board in view and joins `inner`. `other`
// has no token, and `toEqual` overlooks its undefined `token`. An override puts all three into one
// group.
it.each([
  [[undefined], [{ token, elementIds: ['inner', 'unknown'] }, { elementIds: ['other'] }]],
  [['link'], [{ token, elementIds: ['inner', 'other', 'unknown'] }]],
])('groups ids by token with the override %j', async (permissionIdsOverride, groups) => {
  const state = applyActions(onInnerBoard, setPermissionToken({ token }));
  const thunk = groupElementIdsByPermissionToken({ elementIds: ['inner', 'other', 'unknown'], permissionIdsOverride });
  expect(await run(state, thunk)).toEqual(groups);
});
