import { difference, uniq } from 'es-toolkit';
import { Map, type MapOf } from 'immutable';
import {
  COMPOSE_EMAIL_SET_EDITOR_STATE,
  COMPOSE_MODAL_ADD_AND_REMOVE_RECIPIENTS,
  COMPOSE_MODAL_CLOSED,
  type ComposeAction,
} from './composeModalActions.ts';

type Draft = { recipients: readonly string[]; editorState: string };

const initialState = Map<Draft>({ recipients: [], editorState: '' });

export function composeModalReducer(state = initialState, action: ComposeAction): MapOf<Draft> {
  switch (action.type) {
    case COMPOSE_MODAL_ADD_AND_REMOVE_RECIPIENTS: {
      const { addedRecipients = [], removedRecipients = [] } = action;
      const former = state.get('recipients');
      const newcomers = uniq(difference(addedRecipients, former));
      return state.set('recipients', [...difference(former, removedRecipients), ...newcomers]);
    }
    case COMPOSE_EMAIL_SET_EDITOR_STATE:
      return state.set('editorState', action.editorState);
    case COMPOSE_MODAL_CLOSED:
      return initialState;
    default:
      return state;
  }
}
