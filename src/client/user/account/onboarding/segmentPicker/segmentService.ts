import { CmsEntityId } from '#client/cms/cmsConstants.ts';
import { getCmsData } from '#client/cms/cmsSelector.ts';
import { fetchCmsData } from '#client/cms/cmsService.ts';
import type { AppThunk, RootState } from '#client/store/storeTypes.ts';
import { getCurrentUser } from '#client/user/currentUserSelector.ts';
import type { RelevantSegmentData, SegmentPickerData } from '#common/api/cmsApi.ts';
import { toPlainValue } from '#common/utils/immutableHelper.ts';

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
