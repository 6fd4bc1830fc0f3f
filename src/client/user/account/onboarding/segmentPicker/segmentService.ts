import type { RelevantSegmentData, SegmentPickerData } from '#common/api/cmsApi.ts';
import { toPlainValue } from '#common/utils/immutableHelper.ts';
import { CmsEntityId } from '../../../../cms/cmsConstants.ts';
import { getCmsData } from '../../../../cms/cmsSelector.ts';
import { fetchCmsData } from '../../../../cms/cmsService.ts';
import type { AppThunk, RootState } from '../../../../store/storeTypes.ts';
import { getCurrentUser } from '../../../currentUserSelector.ts';

export const selectSegmentPickerData = (state: RootState) =>
  getCmsData(CmsEntityId.SEGMENTS)(state) as SegmentPickerData | undefined;

export const getCurrentUserReleventSegmentData = (state: RootState) =>
  getCmsData(CmsEntityId.MOST_RELEVENT_SEGMENT)(state) as RelevantSegmentData | undefined;

// Both fetches are forced: a snapshot keeps the fetch state of an entry, but not its data.

export const fetchSegmentPickerData = () => fetchCmsData(CmsEntityId.SEGMENTS, true)();

export const fetchCurrentUserMostReleventSegment = (): AppThunk<Promise<void>> => async (dispatch, getState) => {
  if (getCurrentUserReleventSegmentData(getState())) return;
  const segments = toPlainValue(getCurrentUser(getState()).get('segments')) as string[] | undefined;
  await dispatch(fetchCmsData(CmsEntityId.MOST_RELEVENT_SEGMENT, true)({ segments }));
};
