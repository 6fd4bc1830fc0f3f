import { selectIsMobileAppMode } from '../../platform/platformSelector.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { closeErrorModal, type ErrorNoticeData, openErrorModal } from './errorModalActions.ts';

/** Of several notices the last one is shown; on the phone the first, until it is closed. */
export const openErrorNotice =
  ({ errorNoticeId, data }: { errorNoticeId: string; data?: ErrorNoticeData }): AppThunk<unknown> =>
  (dispatch, getState) =>
    dispatch(openErrorModal(errorNoticeId, data, { keepsFirst: selectIsMobileAppMode(getState()) }));

export const closeErrorNotice = (): AppThunk<unknown> => (dispatch) => dispatch(closeErrorModal());
