import { Map as ImMap, type MapOf } from 'immutable';
import { type PlatformAction, PWA_APP_INSTALLED } from '../platform/platformActions.ts';
import { isPwa } from '../platform/platformAppTypeUtils.ts';

type PwaAppState = MapOf<{ isPwa: boolean }>;

export const pwaAppReducer = (state: PwaAppState = ImMap({ isPwa: isPwa() }), action: PlatformAction): PwaAppState =>
  action.type === PWA_APP_INSTALLED ? state.set('isPwa', true) : state;
