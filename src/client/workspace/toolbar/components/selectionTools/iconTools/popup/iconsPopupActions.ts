import { searchForIcon } from '#client/components/elementIcon/elementIconService.ts';
import { updateMultipleElements } from '#client/element/actions/elementUpdateActions.ts';
import { cleanElementAttachment } from '#client/element/attachments/attachmentActions.ts';
import { getAttachments } from '#client/element/attachments/attachmentsSelector.ts';
import { UPLOAD_MARK } from '#client/element/attachments/uploadActions.ts';
import { getElements } from '#client/element/selectors/elementSelector.ts';
import { logger } from '#client/logger/logger.ts';
import type { AppThunk } from '#client/store/storeTypes.ts';
import type { ImQVElement } from '#common/elements/elementModel.ts';
import { getElementIds, getImage } from '#common/elements/utils/elementPropertyUtils.ts';
import { ICON_SEARCH_COUNT } from '#common/icons/iconConstants.ts';
import type { BoardIcon } from '#common/icons/iconTypes.ts';
import {
  ICON_POPUP_SET_MODE,
  ICON_SEARCH_FAILURE,
  ICON_SEARCH_SUBMIT,
  ICON_SEARCH_SUCCESS,
} from '../iconToolConstants.ts';

export const setIconPopupMode = ({ mode, id }: { mode: string; id?: string }) =>
  ({ type: ICON_POPUP_SET_MODE, mode, id }) as const;

const searchSubmitted = (query: string) => ({ type: ICON_SEARCH_SUBMIT, query }) as const;
const searchSucceeded = (query: string, icons: BoardIcon[]) => ({ type: ICON_SEARCH_SUCCESS, query, icons }) as const;
const searchFailed = (query: string) => ({ type: ICON_SEARCH_FAILURE, query }) as const;

export type IconsPopupAction = ReturnType<
  typeof setIconPopupMode | typeof searchSubmitted | typeof searchSucceeded | typeof searchFailed
>;

export const findIcons =
  ({ query }: { query: string }): AppThunk<Promise<void>> =>
  async (dispatch) => {
    dispatch(searchSubmitted(query));
    try {
      const { data } = await searchForIcon(query, ICON_SEARCH_COUNT);
      dispatch(searchSucceeded(query, data.icons));
    } catch (error) {
      logger.error('ERROR: Retrieving icons.', error);
      dispatch(searchFailed(query));
    }
  };

/** The icon takes the place of the elements' image, or of one on its way. What others put there, unseen, stays. */
export const updateElementsIcon =
  (icon: BoardIcon, selectedElements: Iterable<ImQVElement>): AppThunk =>
  (dispatch, getState) => {
    const ids = getElementIds(selectedElements);
    const updates = ids.map((id) => ({
      id,
      changes: { icon, image: null, ...(getAttachments(getState()).has(id) && { [UPLOAD_MARK]: null }) },
      expected: { changes: { image: getImage(getElements(getState()).get(id)) ?? null } },
    }));
    if (updates.length > 0) dispatch(updateMultipleElements({ updates }));
    dispatch(cleanElementAttachment(...ids));
  };
