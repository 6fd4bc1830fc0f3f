import { useEffect } from 'react';
import { isViewingPublicTemplateSelector } from '../../currentBoard/currentBoardIdSelector.ts';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import { getTrackedUserIds } from '../../utils/collaboration/remoteUsersSelector.ts';
import { userContactsTrackUserIds } from './userContactsActions.ts';

/** The people whom this client meets become its contacts, but not those of a public template. */
export function useUserContactsTracker() {
  const dispatch = useAppDispatch();
  const userIds = useAppSelector(getTrackedUserIds);
  const isTemplateShown = useAppSelector(isViewingPublicTemplateSelector);

  useEffect(() => {
    if (!isTemplateShown && userIds.length > 0) dispatch(userContactsTrackUserIds(userIds));
  }, [dispatch, userIds, isTemplateShown]);
}
