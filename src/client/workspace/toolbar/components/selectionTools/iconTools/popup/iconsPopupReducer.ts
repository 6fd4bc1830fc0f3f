import { Map as ImMap, type MapOf } from 'immutable';
import type { PopupAction } from '#client/components/popupPanel/popupActions.ts';
import { POPUP_OPEN, POPUP_TOGGLE, PopupId } from '#client/components/popupPanel/popupConstants.ts';
import type { BoardIcon } from '#common/icons/iconTypes.ts';
import {
  ICON_POPUP_SET_MODE,
  ICON_SEARCH_FAILURE,
  ICON_SEARCH_SUBMIT,
  ICON_SEARCH_SUCCESS,
} from '../iconToolConstants.ts';
import type { IconsPopupAction } from './iconsPopupActions.ts';

type IconsPopupFields = {
  /** Null until one has been chosen in this opening. */
  mode: string | null;
  /** By query. Null while the search runs, empty when it has failed. */
  searchResults: ImMap<string, readonly BoardIcon[] | null>;
  /** By element: the modes that were chosen for it, newest first. */
  elementSearches: ImMap<string, readonly string[]>;
};

export type IconsPopupState = MapOf<IconsPopupFields>;

const initialState = ImMap<IconsPopupFields>({ mode: null, searchResults: ImMap(), elementSearches: ImMap() });

function setPopupMode(state: IconsPopupState, mode: string, id?: string) {
  const searches = state.get('elementSearches');
  const withMode = (modes: readonly string[] = []) => [mode, ...modes.filter((other) => other !== mode)];
  return state.set('mode', mode).set('elementSearches', id ? searches.update(id, withMode) : searches);
}

const setResult = (state: IconsPopupState, query: string, icons: readonly BoardIcon[] | null) =>
  state.set('searchResults', state.get('searchResults').set(query, icons));

export function iconsPopupReducer(state = initialState, action: IconsPopupAction | PopupAction): IconsPopupState {
  switch (action.type) {
    case POPUP_OPEN:
    case POPUP_TOGGLE:
      return action.popupId === PopupId.ICON ? state.set('mode', null) : state;
    case ICON_POPUP_SET_MODE:
      return setPopupMode(state, action.mode, action.id);
    case ICON_SEARCH_SUBMIT:
      return setResult(state, action.query, null);
    case ICON_SEARCH_SUCCESS:
      return setResult(state, action.query, action.icons);
    case ICON_SEARCH_FAILURE:
      return setResult(state, action.query, []);
    default:
      return state;
  }
}
