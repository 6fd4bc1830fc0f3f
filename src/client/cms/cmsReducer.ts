/*
 * Stores the fetched data of each CMS entry under its name, wrapped in a small map, and replaces
 * what was there. Other actions and resources leave the state untouched.
 */
import { fromJS, Map as ImMap, type MapOf } from 'immutable';
import type { ResourcesFetchedAction } from '../utils/services/http/asyncResource/asyncResourceActions.ts';
import { AsyncResourceType, RESOURCES_FETCHED } from '../utils/services/http/asyncResource/asyncResourceConstants.ts';
import { RAW_DATA_ENTITIES } from './cmsConstants.ts';

type CmsState = ImMap<string, MapOf<{ data: unknown }>>;

export function cmsReducer(state: CmsState = ImMap(), action: ResourcesFetchedAction): CmsState {
  if (action.type !== RESOURCES_FETCHED || action.resource !== AsyncResourceType.cms) return state;

  const name = action.ids?.[0];
  if (!name) return state;
  // Raw entities stay plain objects without Immutable's methods; the others are converted deeply.
  const data: unknown = RAW_DATA_ENTITIES.includes(name) ? action.data : fromJS(action.data);
  return state.set(name, ImMap({ data }));
}
