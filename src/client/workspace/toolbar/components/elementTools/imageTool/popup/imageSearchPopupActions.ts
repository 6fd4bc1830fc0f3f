import type { AppThunk } from '#client/store/storeTypes.ts';
import { describeFailure } from '#client/utils/errorUtil.ts';
import { http } from '#client/utils/services/http/http.ts';
import {
  DEFAULT_IMAGE_SEARCH_QUERY,
  IMAGE_API_SEARCH_URL,
  type ImageSearchResponse,
} from '#common/api/imageSearchApi.ts';
import { SECOND } from '#common/utils/timeUtil.ts';
import {
  IMAGE_SEARCH_POPUP_ERROR,
  IMAGE_SEARCH_POPUP_RESULTS,
  IMAGE_SEARCH_POPUP_SET_MODE,
  IMAGE_SEARCH_POPUP_SUBMIT,
} from './imageSearchPopupReducer.ts';

export const imageSearchPopupSetMode = (mode: string) => ({ type: IMAGE_SEARCH_POPUP_SET_MODE, mode }) as const;

/** Never rejects: the list shows the failure. */
export const imageSearchPopupSubmit =
  (query: string, offset = 0): AppThunk<Promise<void>> =>
  async (dispatch) => {
    dispatch({ type: IMAGE_SEARCH_POPUP_SUBMIT, query });
    const params = { query, offset, queryMode: query === DEFAULT_IMAGE_SEARCH_QUERY ? 'reccomended' : 'search' };
    try {
      const { data } = await http<ImageSearchResponse>({ url: IMAGE_API_SEARCH_URL, params, timeout: 30 * SECOND });
      dispatch({ type: IMAGE_SEARCH_POPUP_RESULTS, query, ...data });
    } catch (failure) {
      const error = describeFailure(failure, 'Sorry, something went wrong.');
      dispatch({ type: IMAGE_SEARCH_POPUP_ERROR, query, error });
    }
  };
