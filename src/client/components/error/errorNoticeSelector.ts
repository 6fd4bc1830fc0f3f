import type { RootState } from '../../store/storeTypes.ts';
import { getModalSlice } from '../modal/modalSelector.ts';

const getErrorNoticeSelector = (state: RootState) => getModalSlice(state).get('errorModal');

export const getActiveErrorNoticeId = (state: RootState) => getErrorNoticeSelector(state).activeErrorNoticeId;
export const getErrorNoticeData = (state: RootState) => getErrorNoticeSelector(state).data;
