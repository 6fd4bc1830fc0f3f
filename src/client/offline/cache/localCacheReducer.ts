import { Map as ImMap, type MapOf } from 'immutable';
import type { Action } from '#common/actions/actionTypes.ts';
import { LOGIN_SUCCESS, REGISTER_SUCCESS } from '../../auth/authConstants.ts';
import { combineSlices } from '../../store/combineSlices.ts';

export type Hydration = {
  hydrated: boolean;
  hydrationTimestamp: number;
  cacheTimestamp: number;
  cacheVersion: string | null;
};

const initialState = ImMap<Hydration>({
  hydrated: false,
  hydrationTimestamp: 0,
  cacheTimestamp: 0,
  cacheVersion: null,
});

/** Only a restored state starts with another value. A sign-out resets it with the rest of the store. */
const hydrationReducer = (state: MapOf<Hydration> = initialState, { type }: Action): MapOf<Hydration> =>
  type === LOGIN_SUCCESS || type === REGISTER_SUCCESS ? initialState : state;

export const localCacheReducer = combineSlices({ hydration: hydrationReducer });
