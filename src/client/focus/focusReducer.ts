import { Map, type MapOf } from 'immutable';
import { type FocusAction, type FocusSection, SET_FOCUS_SECTION } from './focusConstants.ts';

type FocusState = MapOf<{ section: FocusSection }>;

const initialState = Map<{ section: FocusSection }>({ section: 'CANVAS' });

export const focusReducer = (state: FocusState = initialState, action: FocusAction): FocusState =>
  action.type === SET_FOCUS_SECTION ? state.set('section', action.section) : state;
