import { afterEach, expect, it, vi } from 'vitest';
import { GOOGLE_SCOPES } from '#common/auth/googleUtils.ts';
import { getUserEmail } from '#common/users/utils/userPropertyUtils.ts';
import { removeCurrentUserToken, setCurrentUserToken } from '../../auth/authService.ts';
import { getPossibleSuggestions } from '../../components/form/fields/userSelectionInput/filterUserSuggestions.ts';
import { getCandidateSources } from '../../components/form/fields/userSelectionInput/userSelectionInputSelector.ts';
import { navigateWindowToApi } from '../../routing/pageLoad.ts';
import { createAppStore } from '../../store/createAppStore.ts';
import { createThunkMiddleware } from '../../store/thunkMiddleware.ts';
import { http } from '../../utils/services/http/http.ts';
import { setCurrentUser } from '../currentUserActions.ts';
import { getCurrentUserGoogleContacts, navigateToGoogleAuthorisation } from '../google/googleActions.ts';
import { isGoogleContactsError } from '../google/googleContactsSelector.ts';
import { loadUsers } from '../userActions.ts';
import { userContactsTrackUserIds } from './userContactsActions.ts';
import { getRegisteredContacts, getUserContactsByEmail } from './userContactsSelector.ts';

vi.mock('../../utils/services/http/http.ts');
vi.mock('../../routing/pageLoad.ts');

afterEach(removeCurrentUserToken);

function createStore(googleScopes: string[]) {
  const store = createAppStore([createThunkMiddleware()]);
  store.dispatch(setCurrentUser({ _id: 'me', googleScopes }));
  return store;
}

it('offers the tracked users and then the address book, which a failed fetch leaves as it was', async () => {
  const { dispatch, getState } = createStore([GOOGLE_SCOPES.contacts_read_only]);
  dispatch(
    loadUsers({
      ann: { _id: 'ann', email: 'ann@x.org', isRegistered: true },
      bob: { _id: 'bob', email: 'bob@x.org' },
      visitor: { _id: 'visitor', shareCount: 0 },
    }),
  );
  dispatch(userContactsTrackUserIds(['ann', 'bob', 'visitor', 'unknown']));

  const data = [{ email: 'ann@x.org' }, { email: 'Cy@x.org' }, {}];
  const response = { data, status: 200, statusText: 'OK', headers: {}, config: undefined, request: undefined };
  vi.mocked(http, { partial: true }).mockResolvedValueOnce(response);
  await dispatch(getCurrentUserGoogleContacts());
  vi.mocked(http).mockRejectedValueOnce(new Error('Network Error'));
  await expect(dispatch(getCurrentUserGoogleContacts({ force: true }))).rejects.toThrow();

  const offered = getPossibleSuggestions({ ...getCandidateSources(getState()), filterUserIds: ['ann'] });
  expect(offered.map((person) => getUserEmail(person))).toEqual(['bob@x.org', 'Cy@x.org']);
  expect([...getRegisteredContacts(getState()).keys()]).toEqual(['ann']);
  expect(Object.keys(getUserContactsByEmail(getState()))).toEqual(['ann@x.org', 'cy@x.org']);
  expect(isGoogleContactsError(getState())).toBe(true);
});

it('asks for no address book without leave, and keeps the token out of the address that asks for leave', async () => {
  vi.mocked(http).mockClear();
  await createStore([]).dispatch(getCurrentUserGoogleContacts());
  expect(http).not.toHaveBeenCalled();

  setCurrentUserToken('secret');
  navigateToGoogleAuthorisation({ scope: 'contacts', originPath: '/a', redirectPath: '/b' });
  expect(navigateWindowToApi).toHaveBeenCalledExactlyOnceWith(expect.not.stringContaining('secret'));
});
