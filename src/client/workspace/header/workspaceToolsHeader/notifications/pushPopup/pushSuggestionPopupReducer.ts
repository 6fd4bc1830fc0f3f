import { Map as ImMap } from 'immutable';
import { PUSH_NOTIFICATIONS_SUGGESTION_SHOWN } from './pushSuggestionConstants.ts';

const initialState = ImMap({ alreadySuggestedThisSession: false });

export const pushSuggestionPopupReducer = (state = initialState, action: { type: string }) =>
  action.type === PUSH_NOTIFICATIONS_SUGGESTION_SHOWN ? state.set('alreadySuggestedThisSession', true) : state;
