/*
 * Checks the root reducer as a whole: what a sign-out clears and keeps, which actions from the
 * service reach the `app` slices, and what a batch leaves behind. Most tests start from one shared
 * signed-in state and compare by reference where nothing may change. Two leave the usual setup:
 * one loads the reducer afresh with a stubbed global, the other imports it in a separate Node
 * process.
 */
import { execFileSync } from 'node:child_process';
import { describe, expect, it, vi } from 'vitest';
import { createBatchAction } from '#common/actions/batchActions.ts';
import { LOGOUT } from '#common/auth/authConstants.ts';
import { autoUpdateCheckComplete, autoUpdateComplete } from '#common/electron/electronActions.ts';
import { ELEMENT_CREATE, ELEMENT_DELETE, ELEMENT_DUPLICATION_COMPLETE } from '#common/elements/elementConstants.ts';
import { USER_UPDATE } from '#common/users/userConstants.ts';
import { initialiseElementTypes } from '#server/app/components/elements/initialiseElementTypes.ts';
import { CURRENT_BOARD_ID_SET } from '../currentBoard/currentBoardIdConstants.ts';
import { getElements } from '../element/selectors/elementSelector.ts';
import { loadTestElements } from '../testing/elementActions.ts';
import { applyActions, stateAfter } from '../testing/stateAfter.ts';
import { CURRENT_USER_SET } from '../user/currentUserConstants.ts';
import { getCurrentUser } from '../user/currentUserSelector.ts';
import { getIsAsyncResourceEntityFetched } from '../utils/services/http/asyncResource/asyncResourceSelector.ts';
import { getElementSummariesSelector } from './cache/cacheSelector.ts';
import { reachesAppSlices } from './remoteActionFilter.ts';

// Fixes the id with which a sign-out is compared, so that the cases below can name this device or
// another one.
vi.mock('../device/deviceService.ts', () => ({ getDeviceId: () => 'this-device' }));

/**
 * The tests can share this state because reducers return new states and leave it as it is.
 */
const signedIn = stateAfter({ type: CURRENT_USER_SET, user: { _id: 'me' } }, loadTestElements({ id: 'note' }));

it('returns the same state for an action that no slice handles', () => {
  // Identity and not equality: a new but equal root object would make subscribers run for nothing.
  expect(applyActions(signedIn, { type: 'UNKNOWN' })).toBe(signedIn);
});

describe('signing out', () => {
  it.each([
    ['on this device', { deviceId: 'this-device' }],
    ['by the service, for this device', { deviceId: 'this-device', remote: true }],
    ['before a reload', { force: true }],
    ['in the window, as the shell sees it', { deviceId: 'the-window', clientProcess: true }],
  ])('%s starts the store anew', (_, fields) => {
    const state = applyActions(signedIn, { type: LOGOUT, ...fields });
    expect(getElements(state).size).toBe(0);
    // Compared with a fresh store, so a cache slice that survives the reset fails here even if it
    // is added later.
    expect(state.get('cache')).toEqual(stateAfter().get('cache'));
    expect(getCurrentUser(state).toJS()).toMatchObject({ _id: 'guest', isGuest: true });
  });

  // The batch must not hide the sign-out from the layer that resets the store.
  it('starts the store anew in a batch too', () => {
    const state = applyActions(signedIn, createBatchAction({ actions: [{ type: LOGOUT, force: true }] }));
    expect(getElements(state).size).toBe(0);
    expect(getCurrentUser(state).get('isGuest')).toBe(true);
  });

  it('leaves a downloaded update on offer', async () => {
    // Modules already loaded were evaluated without the stubbed global. Dropping them makes the
    // import below evaluate the reducer again, this time with the global in place.
    vi.resetModules();
    vi.stubGlobal('qvSession', { sessionId: 'shell' });
    const { wrappedRootReducer } = await import('./index.ts');
    // The global is needed only while the modules load, and must not leak into other tests.
    vi.unstubAllGlobals();
    const actions = [autoUpdateComplete('4.0.0'), { type: LOGOUT, force: true }, autoUpdateCheckComplete()];
    // Built with the freshly imported reducer throughout, as `applyActions` belongs to the earlier
    // set of modules.
    const state = actions.reduce(wrappedRootReducer, wrappedRootReducer(undefined, { type: 'INIT' }));
    // The final check sets the status from the remembered one. A plain reset would have put that
    // back to its initial value, and the check would not give READY.
    expect(state.get('app').get('electron')?.get('autoUpdate')).toBe('READY');
  });

  // A remote sign-out counts only with this device's id. Being forced does not help, and having no
  // id is treated like another device.
  it.each([{ deviceId: 'other' }, { deviceId: 'other', force: true }, {}])(
    'elsewhere changes nothing: %j',
    (fields) => {
      expect(applyActions(signedIn, { type: LOGOUT, remote: true, ...fields })).toBe(signedIn);
    },
  );
});

describe('actions from the service', () => {
  // Only the batch carries `remote`, so its members must be treated as remote although they do not
  // say so.
  it('reach the elements but not what the user is doing, also when only their batch is marked', () => {
    const actions = [{ type: CURRENT_BOARD_ID_SET, boardId: 'theirs' }, loadTestElements({ id: 'new' })];
    const state = applyActions(signedIn, createBatchAction({ actions, remote: true }));
    // The board id in the batch is another person's current board and must not change what is open
    // here.
    expect(state.get('app')).toBe(signedIn.get('app'));
    expect(getElements(state).has('new')).toBe(true);
  });

  // An account change passes only with the user's own id, but that id alone does not open the way
  // for other types. Progress of a duplication needs no id.
  it.each([
    [{ type: USER_UPDATE, userId: 'me' }, true],
    [{ type: USER_UPDATE, userId: 'somebody' }, false],
    [{ type: CURRENT_BOARD_ID_SET, userId: 'me' }, false],
    [{ type: ELEMENT_DUPLICATION_COMPLETE }, true],
  ])('%j is let through to the app slices: %s', (action, expected) => {
    // The mark is added here because without it the filter lets everything through.
    expect(reachesAppSlices({ ...action, remote: true }, signedIn.get('app'))).toBe(expected);
  });
});

// A child process has none of the test runner's transforms, mocks or browser globals, so an import
// that relies on them fails here.
it('runs in plain Node, as the shell needs it to', () => {
  // `JSON.stringify` turns the URL into a quoted string that can stand in the script as a literal.
  const script = `
    const { wrappedRootReducer } = await import(${JSON.stringify(new URL('./index.ts', import.meta.url))});
    console.log(wrappedRootReducer(undefined, { type: 'INIT' }).has('app'));`;
  // A script that throws exits with an error code, which makes this call throw and the test fail.
  expect(execFileSync(process.execPath, ['--input-type=module', '-e', script], { encoding: 'utf8' })).toContain('true');
});

// The creations sit one level deeper than the deletion, and 'dropped' comes and goes within a
// single dispatch. Its summary must therefore follow the elements left at the end, not each
// creation seen on the way.
it('has summaries and fetch states for what a nested batch creates, and no summary for what it deletes', () => {
  initialiseElementTypes();
  const create = (id: string) => ({ type: ELEMENT_CREATE, id, elementType: 'CARD', location: { parentId: 'board' } });
  const inner = createBatchAction({ actions: [create('kept'), create('dropped')] });
  const state = stateAfter(createBatchAction({ actions: [inner, { type: ELEMENT_DELETE, id: 'dropped' }] }));

  expect([...getElementSummariesSelector(state).keys()]).toEqual(['kept']);
  expect(getIsAsyncResourceEntityFetched(state, 'elements', 'kept')).toBe(true);
});
