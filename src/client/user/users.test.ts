import { describe, expect, it } from 'vitest';
import { COMMENTS_LOAD } from '#common/comments/commentConstants.ts';
import { ELEMENTS_SELECTED } from '#common/elements/selectionConstants.ts';
import {
  refreshUser,
  updateUser,
  userConnect,
  userDisconnect,
  userEnableExperiment,
} from '#common/users/userActions.ts';
import type { UserRecord } from '#common/users/userModel.ts';
import { userNavigate } from '#common/users/userNavigationActions.ts';
import { createAppStore } from '../store/createAppStore.ts';
import type { RootState } from '../store/storeTypes.ts';
import { createThunkMiddleware } from '../store/thunkMiddleware.ts';
import { applyActions, stateAfter } from '../testing/stateAfter.ts';
import { getClientTickSelector } from './clientDataSelector.ts';
import { incrementClientTick, setCurrentUser, updateCurrentUser } from './currentUserActions.ts';
import { getCurrentUser, getIsFeatureEnabledForCurrentUser } from './currentUserSelector.ts';
import { loadUser, trackUsers, userActivityLoad } from './userActions.ts';
import { getUsers } from './usersSelector.ts';
import { getDisplayName, getInitials } from './userUtil.ts';

const ann: UserRecord = {
  _id: 'ann',
  name: { givenName: 'Ann', familyName: 'Ash' },
  settings: { showGrid: true, pushCards: false, reactionsRecent: { '1F44D': 1 } },
  lastViewedBoard: 'b',
  clientTick: 100,
};
const signedIn = stateAfter(setCurrentUser(ann));

const remote = <A>(action: A) => ({ ...action, remote: true });
const entry = (state: RootState, id: string) => getUsers(state).get(id)?.toJS();
const navigate = (userId: string, persist = true) =>
  userNavigate({ userId, newBoardId: 'c', previousBoardId: null, persist });

describe('the current user', () => {
  it('keeps the other settings and replaces the name whole, also for a change made on another device', () => {
    const changes = { settings: { pushCards: true, reactionsRecent: { '1F600': 1 } }, name: { givenName: 'Anna' } };
    const state = applyActions(signedIn, remote(updateUser({ userId: 'ann', changes })));
    const settings = { showGrid: true, pushCards: true, reactionsRecent: { '1F600': 1 } };

    expect(getCurrentUser(state).toJS()).toEqual(expect.objectContaining({ settings, name: { givenName: 'Anna' } }));
    expect(entry(state, 'ann')).toMatchObject({ settings, name: { givenName: 'Anna', familyName: 'Ash' } });
  });

  it.each([
    ['a change to somebody else', updateUser({ userId: 'bob', changes: { education: 1 } })],
    ["somebody else's experiment", userEnableExperiment({ userId: 'bob', experimentName: 'boardSearch' })],
    ['a navigation on another device', remote(navigate('ann'))],
    ['a look at a preview', navigate('ann', false)],
  ])('is left alone by %s', (_name, action) => {
    expect(getCurrentUser(applyActions(signedIn, action))).toBe(getCurrentUser(signedIn));
  });

  it('remembers the last board of the previous visit while moving on', () => {
    expect(getCurrentUser(applyActions(signedIn, navigate('ann'))).toJS()).toMatchObject({
      lastViewedBoard: 'c',
      initialisationLastViewedBoardId: 'b',
    });
  });

  it('goes on counting ticks when the record is read again', () => {
    const state = applyActions(signedIn, incrementClientTick(5), refreshUser({ userId: 'ann', user: ann }));
    expect(getClientTickSelector(state)).toBe(105);
  });

  it('cannot save a role of their own choosing', () => {
    const store = createAppStore([createThunkMiddleware()], signedIn);
    store.dispatch(updateCurrentUser({ changes: { role: 'ADMIN', education: 16 } }));

    expect(getCurrentUser(store.getState()).get('education')).toBe(16);
    expect(getCurrentUser(store.getState()).get('role')).toBeUndefined();
  });

  it.each<[Partial<UserRecord>, boolean, boolean]>([
    [{}, false, false],
    [{}, true, true],
    [{ experiments: ['boardSearch'] }, false, true],
    [{ flags: { boardSearch: true } }, false, true],
    [{ flags: { boardSearch: false }, experiments: ['boardSearch'] }, true, false],
  ])('with %j and the default %s has the experiment: %s', (fields, byDefault, expected) => {
    const state = stateAfter(setCurrentUser({ ...ann, ...fields }));
    expect(getIsFeatureEnabledForCurrentUser('boardSearch', byDefault)(state)).toBe(expected);
  });
});

describe('other users', () => {
  it('stay the very same when they are loaded or tracked again', () => {
    const again = applyActions(signedIn, loadUser(structuredClone(ann)), trackUsers(['ann']));
    expect(getUsers(again)).toBe(getUsers(signedIn));
  });

  it('are tracked as the authors of loaded comments', () => {
    const state = stateAfter({ type: COMMENTS_LOAD, comments: { c1: { userId: 'bob' } } });
    expect(entry(state, 'bob')).toEqual({ _id: 'bob' });
  });

  it('come online only by what the service says', () => {
    expect(entry(stateAfter(userConnect('bob')), 'bob')).toBeUndefined();

    const selected = remote({ type: ELEMENTS_SELECTED, ids: ['note'], user: { _id: 'bob' }, timestamp: 7 });
    expect(entry(stateAfter(selected), 'bob')).toMatchObject({ onlineStatus: 'CONNECTED', timestamp: 7 });
  });

  it.each([remote(userDisconnect('bob')), userActivityLoad({}, ['bob'])])(
    'keep board and time but lose their selection on $type',
    (action) => {
      const arrival = remote(navigate('bob'));
      const state = stateAfter(arrival, userActivityLoad({ bob: { _id: 'bob', selectedElementIds: 'x,y' } }), action);

      expect(entry(state, 'bob')).toEqual({
        _id: 'bob',
        onlineStatus: 'DISCONNECTED',
        currentBoardId: 'c',
        timestamp: arrival.timestamp,
        selectedElementIds: null,
      });
    },
  );

  it.each([
    [undefined, 'Someone', '•••'],
    [{ email: 'a@b.c', name: { givenName: 'Ann' } }, 'a@b.c', '•••'],
    [{ name: { displayName: '𠮷 li', givenName: '𠮷', familyName: 'li' } }, '𠮷 li', '𠮷l'],
    [{ name: { displayName: 'เอก ไพศาล', givenName: 'เอก', familyName: 'ไพศาล' } }, 'เอก ไพศาล', 'เอไพ'],
  ])('like %j are shown as %s and %s', (user, name, initials) => {
    expect([getDisplayName(user), getInitials(user)]).toEqual([name, initials]);
  });
});
