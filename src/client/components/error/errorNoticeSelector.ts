import type { RootState } from '../../store/storeTypes.ts';
import { getModalSlice } from '../modal/modalSelector.ts';
import type { ErrorNoticeData } from './errorModalActions.ts';

const getErrorNoticeSelector = (state: RootState) => getModalSlice(state).get('errorModal');

export const getActiveErrorNoticeId = (state: RootState) => getErrorNoticeSelector(state).activeErrorNoticeId;
export const getErrorNoticeData = (state: RootState) => getErrorNoticeSelector(state).data;

/** Whether the notice offers what stands nowhere else. */
export const hasLostWork = (data: ErrorNoticeData | undefined) => Boolean(data?.lostTexts || data?.lostFiles);

/** Whether the notice tells of refused edits, which nothing else does. */
export const tellsOfRefusal = (data: ErrorNoticeData | undefined) =>
  hasLostWork(data) || Boolean(data?.areStrokesKept || data?.lostEdits);
