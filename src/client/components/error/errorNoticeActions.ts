import type { AppThunk } from '../../store/storeTypes.ts';
import { closeErrorModal, type ErrorNoticeData, openErrorModal } from './errorModalActions.ts';

export const openErrorNotice =
  ({ errorNoticeId, data }: { errorNoticeId: string; data?: ErrorNoticeData }): AppThunk<unknown> =>
  (dispatch) =>
    dispatch(openErrorModal(errorNoticeId, data));

export const closeErrorNotice = (): AppThunk<unknown> => (dispatch) => dispatch(closeErrorModal());
