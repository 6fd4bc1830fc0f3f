import { Map as ImMap } from 'immutable';
import {
  DEFAULT_IMAGE_SEARCH_QUERY,
  type ImageSearchResponse,
  type ImageSearchResult,
} from '#common/api/imageSearchApi.ts';

/** Every other mode is a query, and those are in lower case. */
export const IMAGE_SEARCH_MODE_UPLOAD = 'UPLOAD';

export const IMAGE_SEARCH_POPUP_SET_MODE = 'IMAGE_SEARCH_POPUP_SET_MODE';
export const IMAGE_SEARCH_POPUP_SUBMIT = 'IMAGE_SEARCH_POPUP_SUBMIT';
export const IMAGE_SEARCH_POPUP_RESULTS = 'IMAGE_SEARCH_POPUP_RESULTS';
export const IMAGE_SEARCH_POPUP_ERROR = 'IMAGE_SEARCH_POPUP_ERROR';

type ImageSearchAction =
  | { type: typeof IMAGE_SEARCH_POPUP_SET_MODE; mode: string }
  | { type: typeof IMAGE_SEARCH_POPUP_SUBMIT; query: string }
  | ({ type: typeof IMAGE_SEARCH_POPUP_RESULTS; query: string } & ImageSearchResponse)
  | { type: typeof IMAGE_SEARCH_POPUP_ERROR; query: string; error: string };

type ImageSearch = { results: ImageSearchResult[]; total: number; loading?: boolean; error?: string };
type ImageSearchState = { mode: string; recentSearchList: string[]; searches: ImMap<string, ImageSearch> };

const INITIAL_STATE: ImageSearchState = { mode: DEFAULT_IMAGE_SEARCH_QUERY, recentSearchList: [], searches: ImMap() };

export function imageSearchPopupReducer(state = INITIAL_STATE, action: ImageSearchAction): ImageSearchState {
  switch (action.type) {
    case IMAGE_SEARCH_POPUP_SET_MODE: {
      const { mode } = action;
      const isKnown = [DEFAULT_IMAGE_SEARCH_QUERY, IMAGE_SEARCH_MODE_UPLOAD, ...state.recentSearchList].includes(mode);
      return { ...state, mode, recentSearchList: isKnown ? state.recentSearchList : [...state.recentSearchList, mode] };
    }
    case IMAGE_SEARCH_POPUP_SUBMIT:
      return updateSearch(state, action.query, (held) => ({ ...held, loading: true }));
    case IMAGE_SEARCH_POPUP_RESULTS:
      return updateSearch(state, action.query, ({ results }) => ({
        results: [...results, ...action.results],
        total: action.total,
      }));
    case IMAGE_SEARCH_POPUP_ERROR:
      return updateSearch(state, action.query, (held) => ({ ...held, error: action.error }));
    default:
      return state;
  }
}

/** `update` starts from the results alone: each step ends the loading or the error before it. */
function updateSearch(state: ImageSearchState, query: string, update: (held: ImageSearch) => ImageSearch) {
  const { results = [], total = 0 } = state.searches.get(query) ?? {};
  return { ...state, searches: state.searches.set(query, update({ results, total })) };
}
