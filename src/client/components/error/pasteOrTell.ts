import { ELEMENT_ERROR } from '#common/error/errorConstants.ts';
import { manuallyReportError } from '../../analytics/errorReporting.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { openErrorNotice } from './errorNoticeActions.ts';

/** A failed paste has nothing to show for itself, and so a notice tells of it. */
export const pasteOrTell =
  (paste: AppThunk<Promise<void>>): AppThunk<Promise<void>> =>
  async (dispatch) => {
    try {
      await dispatch(paste);
    } catch (error) {
      manuallyReportError({ errorMessage: 'Failed to paste', error });
      dispatch(openErrorNotice({ errorNoticeId: ELEMENT_ERROR.PASTE_FAILED }));
    }
  };
