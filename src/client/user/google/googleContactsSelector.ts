import { GOOGLE_SCOPES, hasScope } from '#common/auth/googleUtils.ts';
import { prop, toArray } from '#common/utils/immutableHelper.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { AsyncResourceType } from '../../utils/services/http/asyncResource/asyncResourceConstants.ts';
import { getAsyncResourceEntityState } from '../../utils/services/http/asyncResource/asyncResourceSelector.ts';
import {
  isAsyncEntityError,
  isAsyncEntityFetched,
  isAsyncEntityFetching,
} from '../../utils/services/http/asyncResource/asyncResourceUtils.ts';
import { CONTACT_TYPES } from '../contacts/userContactsConstants.ts';
import { getCurrentUser } from '../currentUserSelector.ts';

const getGoogleContactsResourceState = (state: RootState) =>
  getAsyncResourceEntityState(state, AsyncResourceType.contacts, CONTACT_TYPES.GOOGLE);

export const isGoogleContactsFetching = (state: RootState) =>
  isAsyncEntityFetching(getGoogleContactsResourceState(state));
export const isGoogleContactsFetched = (state: RootState) =>
  isAsyncEntityFetched(getGoogleContactsResourceState(state));
export const isGoogleContactsError = (state: RootState) => isAsyncEntityError(getGoogleContactsResourceState(state));

export const hasGoogleContactsScopeSelector = (state: RootState) =>
  hasScope(toArray<string>(prop('googleScopes', getCurrentUser(state))), GOOGLE_SCOPES.contacts_read_only);
