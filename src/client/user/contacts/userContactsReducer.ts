import { difference, uniq } from 'es-toolkit';
import { fromJS, List } from 'immutable';
import { combineSlices } from '../../store/combineSlices.ts';
import type { ResourcesFetchedAction } from '../../utils/services/http/asyncResource/asyncResourceActions.ts';
import {
  AsyncResourceType,
  RESOURCES_FETCHED,
} from '../../utils/services/http/asyncResource/asyncResourceConstants.ts';
import type { userContactsTrackUserIds } from './userContactsActions.ts';
import { USER_CONTACTS_TRACK_USER_IDS } from './userContactsConstants.ts';

/** The address book, as it was last fetched. */
function userContactsDataReducer(state = List<object>(), action: ResourcesFetchedAction): List<object> {
  if (action.type !== RESOURCES_FETCHED || action.resource !== AsyncResourceType.contacts) return state;
  if (!Array.isArray(action.data)) return state;
  return List(action.data.map((contact) => fromJS({ ...contact, contactType: action.ids?.[0] })));
}

/** A list with each id once: a set would come back from the shell's copy of the state as a list. */
const userContactsUserIdsReducer = (state = List<string>(), action: ReturnType<typeof userContactsTrackUserIds>) =>
  action.type === USER_CONTACTS_TRACK_USER_IDS
    ? state.concat(difference(uniq(action.userIds), state.toArray()))
    : state;

export const userContactsReducer = combineSlices({
  contacts: userContactsDataReducer,
  userIds: userContactsUserIdsReducer,
});
