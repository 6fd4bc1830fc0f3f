import { GOOGLE_AUTHORISATION_ROUTE } from '#common/api/authApi.ts';
import { GOOGLE_CONTACTS_ROUTE } from '#common/api/usersApi.ts';
import { SECOND } from '#common/utils/timeUtil.ts';
import { withQuery } from '../../routing/locationUtils.ts';
import { navigateWindowToApi } from '../../routing/pageLoad.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { getClientConfig } from '../../utils/getClientConfig.ts';
import { asyncResource } from '../../utils/services/http/asyncResource/asyncResource.ts';
import { AsyncResourceType } from '../../utils/services/http/asyncResource/asyncResourceConstants.ts';
import { http } from '../../utils/services/http/http.ts';
import { CONTACT_TYPES } from '../contacts/userContactsConstants.ts';
import { hasGoogleContactsScopeSelector } from './googleContactsSelector.ts';

type Authorisation = { scope: string; originPath: string; redirectPath: string };

/** The session token stays out of the address, which ends up in the history and in logs. */
export function navigateToGoogleAuthorisation({ scope, originPath, redirectPath }: Authorisation) {
  const { apiRoot = '' } = getClientConfig();
  const query = { scope, origin: apiRoot + originPath, redirect: apiRoot + redirectPath };
  navigateWindowToApi(withQuery(GOOGLE_AUTHORISATION_ROUTE, query));
}

const fetchGoogleContacts = () => http<object[]>({ url: GOOGLE_CONTACTS_ROUTE, timeout: 11 * SECOND });

/** Asks nothing until the user has allowed the service to read the address book. */
export const getCurrentUserGoogleContacts =
  ({ force = false } = {}): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    if (!hasGoogleContactsScopeSelector(getState())) return;
    await dispatch(asyncResource(AsyncResourceType.contacts, [CONTACT_TYPES.GOOGLE], force)(fetchGoogleContacts));
  };
